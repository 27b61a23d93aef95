/*
 * Draws one of two events in the same window: the previous one while its rewards wait, otherwise
 * the current one, as the manager's HasRewardFromPreviousEvent tells. Opening shows the data that
 * the manager already holds and then asks for newer data. The answer and the state signal both
 * lead to ArrangeUI, which redraws the team, the members, the chests and the buttons. Claims go to
 * the manager with a callback, and the buttons stay locked until it answers. The ways of closing
 * differ in what they tell the manager about the queue of automatic popups, so they can't be
 * swapped freely.
 */
#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/skeleton/SkeletonGraphic.h"
#include "events/framework/RewardMiniPopupProperties.h"
#include "events/team_progressive/TeamProgressiveChestUIItem.h"
#include "events/team_progressive/TeamProgressiveEventManager.h"
#include "events/widgets/ATeamEventInfoPopup.h"
#include "foundation/signals/OnlineEventSignals.h"
#include "foundation/signals/RewardSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "player/PlayerUtils.h"
#include "sdk/core/util/UserUtils.h"
#include "social/leaderboards/widgets/RankingList.h"
#include "social/teams/TeamManager.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/popups/BasePopupController.h"
#include "ui/popups/ExplanationMiniPopup.h"
#include "ui/widgets/images/SlicedFilledImage.h"

namespace {

using Utils = TeamProgressiveEventUtils;

// The team's pins, the chests that open at rising team scores, and the members by their pins. After an event it
// collects everything that the player is owed.
class TeamProgressiveEventPopup : public AWindowController<> {
 public:
  Ref<BasePopupController> basePopupController;
  Ref<GenericButton> closeButton, infoButton, claimButton;
  Ref<GenericButton> scoreFieldButton, trophyButton;  // explain what the pins are for
  Ref<Object> bottomPanel;                            // with the claim button
  Ref<TimerWidget> timerWidget;
  Ref<Object> waitingForResults, finishedHeader;  // stand in the place of the timer
  Ref<Engine::Label> teamNameText, teamNameShadowText, scoreText;
  Ref<AdvancedImage> teamIcon;
  Ref<SlicedFilledImage> scoreFillImage;
  // Index i shows step i + 1, because the manager counts chests from 1. There may be more widgets
  // here than the event has chests, and ArrangeChests hides the rest.
  std::vector<Ref<TeamProgressiveChestUIItem>> chests;
  Ref<RankingList> rankingList;
  Ref<Object> nonContributorsHeader, nonParticipantsHeader;
  Ref<Object> aloneHint;  // for a team of one
  Ref<Engine::SkeletonGraphic> skeletonGraphic;
  std::string initialAnimation, idleAnimation;
  // collectMorePinsString holds the mark {[PINS]}, which ShowChestContent replaces with the number
  // of missing pins.
  Engine::LocalisedText errorString, notClaimableString, collectMorePinsString, alreadyCompletedString, infoString;
  Engine::LocalisedText openString, nextTimeString, otherTeamString;  // the last two: after a change of the team

  void On_BackgroundClickClose() override {
    SendClick(ClickButtonNames::ExitButtonBackground);
    CloseAndEndTurn();
  }

 protected:
  void AddListeners() override {
    closeButton->Clicked.Add(this, [this] {
      SendClick(ClickButtonNames::ExitButton);
      CloseAndEndTurn();
    });
    infoButton->Clicked.Add(this, [this] {
      SendClick(ClickButtonNames::Information);
      // A plain close without OnAutoUIDismissed, because the info popup follows at once and the
      // turn of this event isn't over yet.
      UI_Close();
      Signals::Get<RequestShowTeamProgressiveEventInfoPopup>().Dispatch(
          std::make_shared<TeamEventInfoPopupProperties>());
    });
    claimButton->Clicked.Add(this, &TeamProgressiveEventPopup::ClaimEverything);
    scoreFieldButton->Clicked.Add(this, [this] { ExplainPins(*scoreFieldButton, 0); });
    trophyButton->Clicked.Add(this, [this] { ExplainPins(*trophyButton, 1); });  // it is close to the right edge
    for (int i = 0; i < std::ssize(chests); ++i) {
      // The index is captured by value, since the loop variable is gone when the click comes.
      chests[i]->claimButton->Clicked.Add(this, [this, i] { OpenChest(i + 1); });
      chests[i]->RewardButtonClicked.Add(this, &TeamProgressiveEventPopup::ShowChestContent);
    }
    // Nothing is redrawn here. The flag makes the next request go to the backend even if it isn't
    // forced and the stored data still counts as fresh.
    timerWidget->OnTimerEnd.Add(this, [] { Manager().DataIsDirtyAndRequiresUpdate = true; });
    Signals::Get<TeamProgressiveEventStateUpdated>().AddListener(this, &TeamProgressiveEventPopup::OnStateUpdated);
    // Must be read before ArrangeForState first moves the bottom edge, or the height of the claim
    // panel would be counted into the base value.
    _listBottom = rankingList->GetObject().GetRect().Bottom();
  }

  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    basePopupController->Show(true, "", true);
    TeamManager::ReadTeamIfUnknown();
    ArrangeUI(&Manager().EventData());  // known data first, since the fetch takes its time
    // Not forced, so fresh data is enough. If the fetch fails, ArrangeUI gets null and leaves the
    // picture drawn above as it is.
    Manager().GetDataFromBackend(false, {this, &TeamProgressiveEventPopup::ArrangeUI});
    rankingList->ScrollToTop();
    skeletonGraphic->Play(initialAnimation);
    skeletonGraphic->Queue(idleAnimation, true);
    skeletonGraphic->Advance(0);
  }
  void On_UIClose() override {
    AWindowController::On_UIClose();
    // Leaves no track behind, so the next opening starts again with the initial animation.
    skeletonGraphic->ClearTracks();
  }

 private:
  using State = TeamProgressiveEventState;

  static TeamProgressiveEventManager& Manager() { return *TeamProgressiveEventManager::Instance(); }
  static void SendClick(const char* button) {
    TallymetricEventHelper::SendClickEvent(GameScreenNames::TeamProgressivePopup, button);
  }

  // For leaving without a reward: the manager learns that its automatic popup was dismissed. The
  // claim callbacks call UI_Close alone and settle the sequence themselves.
  void CloseAndEndTurn() {
    UI_Close();
    Manager().OnAutoUIDismissed();
  }

  // A hidden window can skip the signal, because On_UIOPen draws everything anew. States without
  // an event to show close the window, while the others, such as WaitingForResults, redraw it.
  void OnStateUpdated(State state) {
    if (!IsVisible()) return;
    if (state == State::Unavailable || state == State::NotStarted || state == State::Ended) return CloseAndEndTurn();
    ArrangeUI(&Manager().EventData());
  }

  // Without usable data it returns before the first change, so the window keeps what it shows.
  // Which member list must be filled depends on the event shown: a full current list doesn't help
  // while the previous event is due and `prev` is null.
  void ArrangeUI(const TeamProgressiveEventLeaderboardLocalData* view) {
    const bool isPrevious = Manager().HasRewardFromPreviousEvent();
    if (!view || view->eventID.empty()) return;
    if (isPrevious ? !view->prev || view->prev->leaderboardUsers.empty() : view->leaderboardUsers.empty()) return;
    // The cast gives both branches of the conditional the same type, so ArrangeTeam can take
    // either event.
    ArrangeTeam(isPrevious ? static_cast<const TeamProgressiveEventResult&>(*view->prev) : *view);
    // This is the end of the current event even when the previous one is shown.
    timerWidget->SetWaitUntil(view->endDate);
    ArrangeMembers(*view, isPrevious);
    ArrangeChests();
    ArrangeForState();
  }

  // The name stored with the event comes first, so a later change of team doesn't alter it. Only
  // if it is empty do the name and logo of the present team step in, both together. With neither,
  // the labels are blank and the icon is hidden.
  void ArrangeTeam(const TeamProgressiveEventResult& event) {
    std::string name = event.teamName, logo = event.teamLogo;
    if (const auto team = TeamManager::MyPlayerTeamData(); team && name.empty())
      name = team->teamName, logo = team->teamLogoSpriteIndex;
    teamNameText->text = teamNameShadowText->text = name;
    teamIcon->GetObject().SetActive(!name.empty());
    if (!name.empty()) TeamManager::ShowTeamLogo(*teamIcon, logo);
  }

  void ArrangeMembers(const TeamProgressiveEventLeaderboardLocalData& view, bool isPrevious) {
    int rank = 1;
    // The counter is shared by reference and goes on through all three calls. With three
    // contributors, one non-contributor and two non-participants the ranks are 1 to 3, 4, and 5 to
    // 6, and the counter ends at 7.
    const auto entries = [&rank](const Utils::Participants& members) {
      std::vector<RankingEntry> rows;
      for (const TeamProgressiveEventParticipants& member : members) rows.push_back(EntryOf(member, rank++));
      return rows;
    };
    std::vector<RankingList::Group> groups;  // in this order, because the ranks go on from group to group
    groups.push_back({entries(Utils::GetContributors(view, isPrevious))});
    groups.push_back({entries(Utils::GetNonContributors(view, isPrevious)), nonContributorsHeader});
    groups.push_back({entries(Utils::GetNonParticipants(view, isPrevious)), nonParticipantsHeader});
    rankingList->Show(groups);
    // The counter is one past the last rank, so 2 means exactly one row.
    aloneHint->SetActive(rank == 2);
  }

  static RankingEntry EntryOf(const TeamProgressiveEventParticipants& member, int rank) {
    RankingEntry entry{.userID = member.userID, .username = member.username, .rank = rank, .score = member.pin};
    entry.isPlayer = member.userID == UserUtils::UserId();
    // The player's own row takes the name that the game shows locally, not the one in the member
    // list.
    if (entry.isPlayer) entry.username = Game::Common::Utils::ShownUsername();
    entry.lFID = member.logoFrameID;
    entry.uEID = member.usernameEffectID;
    entry.fbID = member.fbID;
    const EventTypeAmount reward = Manager().GetRewardTypeAndCount(rank);
    // A rank alone earns nothing: a member without pins gets a row with no reward, even if the
    // rank has one.
    if (member.pin > 0 && reward.Amount > 0) entry.rewards = {reward};
    return entry;
  }

  void ArrangeChests() {
    const TeamProgressiveEventManager& manager = Manager();
    const auto rewards = manager.StepRewards();
    const std::vector<int> targets = manager.StepProgresses();
    // The last target is the full length of the bar. With targets 100, 300 and 600 and 150 pins
    // the text is "150/600" and the fill 0.25. Without targets it is 0, which selects the bare
    // number and an empty bar and avoids a division by zero.
    const int progress = manager.Progress(), last = targets.empty() ? 0 : targets.back();
    scoreText->text = last > 0 ? Format("{0}/{1}", progress, last) : Engine::ToText(progress);
    scoreFillImage->fillAmount = last > 0 ? static_cast<float>(progress) / static_cast<float>(last) : 0;
    for (int i = 0; i < std::ssize(chests); ++i) {
      chests[i]->GetObject().SetActive(i < std::ssize(targets));
      if (i >= std::ssize(targets)) continue;
      const bool isOpened = manager.IsStepClaimed(i + 1);
      // StepRewards must have an entry for each target, because both are read with the same index.
      // The last argument covers the player's side: the chest is still closed, he has pins of his
      // own and he is taking part. The team's progress is passed separately.
      chests[i]->UpdateView(rewards[i], targets[i], progress, isOpened,
                            !isOpened && manager.IndividualProgress() > 0 && IsTakingPart());
      chests[i]->claimText->text = IsTakingPart() ? openString : nextTimeString;
    }
  }

  // Whoever has pins in the previous event may open its chests, whatever team he is in now.
  static bool IsTakingPart() { return Manager().JoinedCurrentEvent() || Manager().HasRewardFromPreviousEvent(); }

  void ArrangeForState() {
    const bool hasReward = Manager().HasReward();
    const bool isWaiting = Manager().EventState() == State::WaitingForResults;
    // The timer shows only if neither of the two headers takes its place.
    timerWidget->GetObject().SetActive(!hasReward && !isWaiting);
    waitingForResults->SetActive(isWaiting);
    finishedHeader->SetActive(hasReward);
    closeButton->GetObject().SetActive(!hasReward);
    infoButton->GetObject().SetActive(!hasReward);
    bottomPanel->SetActive(hasReward);
    // Counted from the stored edge, not from the present one, so repeated redraws don't add up.
    // With an edge of 40 and a panel of 200 it is 240 after each call, and 40 again once the
    // reward is gone.
    rankingList->GetObject().GetRect().SetBottom(_listBottom + (hasReward ? bottomPanel->GetRect().Height() : 0));
  }

  void OpenChest(int step) {
    const Ref<TeamProgressiveChestUIItem> chest = chests[step - 1];
    // A chest that can't be opened still reacts to the click and says why: the player isn't taking
    // part, or the chest isn't ready for him.
    if (!chest->IsClaimable()) return ShowInfoDialog(IsTakingPart() ? notClaimableString : otherTeamString);
    // Locked until the answer comes, so a second tap can't send the same claim again. The callback
    // unlocks it first, whatever the result.
    chest->claimButton->interactable = false;
    Manager().ClaimReward(step, {this, [this, chest](bool isOpened) {
                                   chest->claimButton->interactable = true;
                                   // After a failure the window stays open and the chest unmarked,
                                   // so the player can try again.
                                   if (!isOpened) return ShowInfoDialog(errorString);
                                   // The other automatic popups wait until the reward was shown.
                                   Manager().HasAutoUIAnimationMenuRewardSequence = true;
                                   chest->SetClaimed(true);
                                   UI_Close();
                                 }});
  }

  // Unlike OpenChest, this closes the window after a failure too. The sequence flag must be
  // settled before UI_Close: success makes the other automatic popups wait for the reward, failure
  // ends the present sequence.
  void ClaimEverything() {
    SendClick(ClickButtonNames::Claim);
    claimButton->interactable = false;
    Manager().ClaimIndividualReward({this, [this](bool isGranted) {
                                       claimButton->interactable = true;
                                       if (isGranted) {
                                         Manager().HasAutoUIAnimationMenuRewardSequence = true;
                                       } else {
                                         Manager().DisableCurrentAutoUISequence();
                                         ShowInfoDialog(errorString);
                                       }
                                       UI_Close();
                                     }});
  }

  void ShowChestContent(const std::vector<EventTypeAmount>& rewards, Object& place, GenericButton& button, int target,
                        bool isCompleted) {
    // With a target of 300 and 120 pins the text asks for 180 more. For a completed chest the
    // number would be zero or negative, but then the other text is used.
    const std::string missing = Engine::ToText(target - Manager().Progress());
    const std::string explanation = isCompleted ? alreadyCompletedString.Text()
                                                : Engine::Replace(collectMorePinsString.Text(), "{[PINS]}", missing);
    const Vec3 position = place.GetTransform().Position();
    Signals::Get<RequestShowRewardMiniPopup>().Dispatch(
        std::make_shared<RewardMiniPopupProperties>(button, position.x, position.y, rewards, false, explanation, 0.9f));
  }

  void ExplainPins(GenericButton& button, int pointerSide) {
    Signals::Get<RequestShowExplanationMiniPopup>().Dispatch(std::make_shared<ExplanationMiniPopupProperties>(
        button, infoString.Text(), Action<>(), Action<>(), true, pointerSide, true, button.GetTransform().Position(),
        true, false));
  }

  float _listBottom = 0;  // while there is no bottom panel
  // Boost.Describe knows only the members that are named here, so a new field that reflection
  // should find must be added to the list.
  BOOST_DESCRIBE_CLASS(TeamProgressiveEventPopup, (AWindowController<>),
                       (basePopupController, closeButton, infoButton, claimButton, scoreFieldButton, trophyButton,
                        bottomPanel, timerWidget, waitingForResults, finishedHeader, teamNameText, teamNameShadowText,
                        scoreText, teamIcon, scoreFillImage, chests, rankingList, nonContributorsHeader,
                        nonParticipantsHeader, aloneHint, skeletonGraphic, initialAnimation, idleAnimation, errorString,
                        notClaimableString, collectMorePinsString, alreadyCompletedString, infoString, openString,
                        nextTimeString, otherTeamString),
                       (), ())
};
ENGINE_COMPONENT(TeamProgressiveEventPopup);

// The class can't be named outside this file, so other code reaches the window through this
// request signal.
const ScreenRoute TeamProgressivePopupRoute =
    ScreenRoute::Open<RequestShowTeamProgressiveEventPopup>("TeamProgressiveEventPopup");

}  // namespace
