/*
 * Presents one stage of the streak voyage, with its target, texts and reward read from the race's
 * data. ArrangePlayers first fits the lanes and the artwork to the stage, then orders the group,
 * gives out the ranks and reports the player's own to the floating button. The leader's ID is kept
 * from one arrangement to the next, so that a tie does not take the lead from whoever held it.
 */
#include "engine/assets/RegisterComponent.h"
#include "events/races/WinstreakEventManager.h"
#include "events/races/screens/ARaceEventPopup.h"
#include "events/races/screens/WinstreakEventPlayerUIItem.h"

namespace {

// The balloons of a stage rise with the streaks, and the first one at the target wins the chest. Each stage has fewer
// balloons and a higher target.
class WinstreakEventPopup : public ARaceEventPopup<WinstreakEventManager, WinstreakEventPlayerUIItem> {
 public:
  std::vector<Ref<Object>> lines;  // between the lanes
  Ref<Engine::Label> stageText;
  Engine::LocalisedText stage1String, stage2String, stage3String;
  Ref<GenericButton> chestButton;
  Ref<Engine::Image> chestImage;
  std::vector<Engine::Sprite> chestSprites;  // by stage
  Vec2 chestPadding;                         // like badgePadding
  Ref<Object> artworkRectTransform;          // rises with the stages
  float artworkMinAnchoredPosY = 0, artworkMaxAnchoredPosY = 0;

 protected:
  void AddListeners() override {
    ARaceEventPopup::AddListeners();
    chestButton->Clicked.Add(this, [this] { ShowRewards(*chestButton, RewardsOfRank(1), chestPadding); });
  }

  int Target() const override { return Race().GetCurrentStageTarget(); }
  std::string Description() const override {
    return Engine::Replace(descriptionString.Text(), "{{stageTarget}}", Engine::ToText(Target()));
  }
  int RankAtFinish() const override { return Race().GetUserRankAtFinish(); }
  // The rank is ignored, since only the winner's chest exists; the chest button passes 1 for form.
  std::vector<EventTypeAmount> RewardsOfRank(int) const override { return Race().GetRewardTypeAndAmountForRank(); }
  std::string Title() const override {
    return Engine::Replace(titleString.Text(), "{{step}}", Race().GetStageNumeral());
  }

  void ResetItems() override {
    ARaceEventPopup::ResetItems();
    // A leader remembered from before the reset must not be preferred in a tie of the group that
    // comes next.
    _userIdWithHighestScore.clear();
  }

  void ArrangePlayers(const std::vector<User>& group) override {
    ArrangeStage();
    int rank = 0, scoreBefore = 0;
    for (const User& user : InOrder(group)) {
      // Scores of 5, 5, 5 and 3 get the ranks 1, 2, 2 and 3: those level with the leader share the
      // second rank, and later ranks grow only when the score changes.
      if (rank < 2 || user.score != scoreBefore) ++rank;  // only the leader is first
      scoreBefore = user.score;
      const WinstreakEventPlayerUIItem* item = ShowPlayer(user, rank);
      if (item && item->IsPlayer) Signals::Get<RequestWinstreakEventFloatingButtonRankUpdate>().Dispatch(rank);
    }
  }

 private:
  void ArrangeStage() {
    const int stage = Race().GetCurrentStep();
    // Arranging also writes to the race itself, which keeps the filled title as its stage name.
    Race().StageName = Title();
    stageText->text = stage == 3 ? stage3String : stage == 2 ? stage2String : stage1String;
    // Stage 1 uses the first sprite. A stage without a sprite leaves the image as it is.
    if (stage >= 1 && stage <= std::ssize(chestSprites)) chestImage->sprite = chestSprites[stage - 1];
    // Stages 1, 2 and 3 give 0, 0.5 and 1, so the artwork stands at its lowest, middle and highest
    // position. The clamp holds it within these for other values.
    const float height = std::clamp(static_cast<float>(stage - 1) / 2, 0.0f, 1.0f);
    artworkRectTransform->GetRect().SetAnchoredY(std::lerp(artworkMinAnchoredPosY, artworkMaxAnchoredPosY, height));
    const int lanes = stage == 1 ? 5 : stage == 2 ? 4 : 3;
    for (int i = 0; i < std::ssize(playerItems); ++i) playerItems[i]->GetObject().SetActive(i < lanes);
    // Lines stand between lanes, so four lanes need three of them.
    for (int i = 0; i < std::ssize(lines); ++i) lines[i]->SetActive(i < lanes - 1);
  }

  // By streak. Among equal ones the member leads who was there first, and in the end it is the winner.
  std::vector<User> InOrder(std::vector<User> group) {
    // The stable sort leaves equal scores in the order in which they came.
    std::stable_sort(group.begin(), group.end(), [](const User& a, const User& b) { return a.score > b.score; });
    const auto find = [&](const std::string& id) {
      return std::find_if(group.begin(), group.end(), [&](const User& user) { return user.userID == id; });
    };
    const bool isOver = Race().UserStatus() != Status::joined;
    // While the race runs, the remembered leader is the candidate; afterwards it is the winner
    // named by the event.
    auto leader = find(isOver ? Race().CurrentEventInfo().winnerUser : _userIdWithHighestScore);
    // A remembered leader on 4 yields to a member on 5 but stays ahead of another on 4. A winner
    // leads whatever the scores say. If the candidate is not in the group, the first by score
    // leads. The group must not be empty, since its front is read.
    if (leader == group.end() || (!isOver && leader->score < group.front().score)) leader = group.begin();
    // Between equal scores the swap does not disturb the descending order.
    std::swap(*leader, group.front());
    _userIdWithHighestScore = group.front().userID;
    return group;
  }

  std::string _userIdWithHighestScore;

  using Base = ARaceEventPopup<WinstreakEventManager, WinstreakEventPlayerUIItem>;
  BOOST_DESCRIBE_CLASS(WinstreakEventPopup, (Base),
                       (lines, stageText, stage1String, stage2String, stage3String, chestButton, chestImage,
                        chestSprites, chestPadding, artworkRectTransform, artworkMinAnchoredPosY,
                        artworkMaxAnchoredPosY),
                       (), ())
};
ENGINE_COMPONENT(WinstreakEventPopup);

const ScreenRoute StreakVoyagePopupRoute = ScreenRoute::Open<RequestShowWinstreakEventPopup>(
    "WinstreakEvent_Popup", &MakeRaceProperties<WinstreakEventManager>);

}  // namespace
