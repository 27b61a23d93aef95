/*
 * Opens a leaderboard popup with fixed rows in the whole game and checks its two states, its
 * buttons and the rewards behind a chest. TestRacePopup fills the parts of the copied template in
 * ArrangeUI() and notes each click; the test switches IsFinished and arranges again to get from
 * the running race to the collecting state.
 */
#include "engine/assets/RegisterComponent.h"
#include "engine/assets/Templates.h"
#include "events/framework/RewardMiniPopupProperties.h"
#include "foundation/signals/RewardSignals.h"
#include "social/leaderboards/ui/ALeaderboardPopup.h"
#include "support/WholeGameTest.h"
#include "ui/framework/UIFrame.h"
#include "ui/framework/UIFrameHelper.h"

using Game::EventSystem::ProgressiveEvent::EventRewardType;
using testing::ElementsAre;

namespace {

class TestRacePopup : public ALeaderboardPopup {
 public:
  // Can be called again at any time: it sets the state, the time and the rows afresh. IsFinished
  // is read here alone, so changing it shows nothing until the next call.
  void ArrangeUI(bool) override {
    parts->ShowState(IsFinished ? State::Collect : State::Running);
    parts->ShowRemainingTime(std::chrono::hours(5));
    parts->rankingList->Show(
        {{.userID = "a",
          .username = "Ann",
          .rank = 1,
          .rewards = {{EventRewardType::Gold, 500}, {EventRewardType::RocketBooster, 2}}},
         {.userID = "b", .username = "Bob", .rank = 2, .isPlayer = true, .rewards = {{EventRewardType::Gold, 5}}}});
  }
  bool IsFinished = false;
  // In the order of the clicks, so the test also notices a button that fires twice or calls the
  // wrong handler.
  std::vector<std::string> Clicks;

 protected:
  void OnInfoButtonClicked() override { Clicks.push_back("info"); }
  void OnCloseButtonClicked() override { Clicks.push_back("close"); }
  void OnCollectButtonClicked() override { Clicks.push_back("collect"); }
  void OnContinueButtonClicked() override { Clicks.push_back("continue"); }

 private:
  BOOST_DESCRIBE_CLASS(TestRacePopup, (ALeaderboardPopup), (), (), ())
};
ENGINE_COMPONENT(TestRacePopup);

class LeaderboardPopupTest : public WholeGameTest {};

TEST_F(LeaderboardPopupTest, ShowsTheStateAndTheRewardsOfATappedChest) {
  ASSERT_TRUE(Begin());
  ASSERT_TRUE(WaitFor("MenuPanel"));
  // The template has the parts but no popup logic. The callback adds it to the copy and connects
  // the two; without `parts`, ArrangeUI() would have nothing to fill.
  Object& made = Engine::Templates::Find("leaderboards/Popup")
                     ->CopyWith(&UIFrameHelper::UIFrame->MainCanvas().GetObject(), [](Object& copy) {
                       auto& popup = copy.Add<TestRacePopup>();
                       popup.parts = copy.Get<LeaderboardPopupParts>();
                     });
  auto& popup = *made.Get<TestRacePopup>();
  made.SetActive(false);  // as the frame keeps a closed screen
  popup.Open(nullptr);
  World->Run(1);
  LeaderboardPopupParts& parts = *popup.parts;
  // Measured while the race runs, as a plain number, because the list changes its size with the
  // state.
  const float runningBottom = parts.rankingList->GetObject().GetRect().Bottom();
  EXPECT_EQ(parts.timerText->text, "05:00:00");
  Do("tap LeaderboardPopup/popup/content/info");
  Do("tap LeaderboardPopup/popup/close");

  std::vector<std::size_t> listed;
  // Notes how many rewards each request lists. Listening to the signal makes the test independent
  // of the small popup that would show them.
  Signals::Get<RequestShowRewardMiniPopup>().AddListener(this,
                                                         [&](const std::shared_ptr<RewardMiniPopupProperties>& shown) {
                                                           listed.push_back(shown->eventTypeAmounts.size());
                                                         });
  // Both buttons are clicked, but the second row has nothing except gold and must stay silent. The
  // single entry of 2 stands for Ann's gold and rockets.
  for (int row = 0; row < 2; ++row)  // only the first one has a chest
    parts.rankingList->rowsParent->Child(row).Get<LeaderboardUIItemPlayerWithTeamAndReward>()->rewardButton->Click();
  EXPECT_THAT(listed, ElementsAre(2));

  popup.IsFinished = true;
  popup.ArrangeUI(false);
  World->Run(0.5);
  // The list ends higher up than before, and the close button is gone: a finished race can be left
  // through its collect button.
  EXPECT_GT(parts.rankingList->GetObject().GetRect().Bottom(), runningBottom);
  EXPECT_FALSE(parts.closeButton->GetObject().IsActive());
  parts.collectButton->Click();
  EXPECT_THAT(popup.Clicks, ElementsAre("info", "close", "collect"));
}

}  // namespace
