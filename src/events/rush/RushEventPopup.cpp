/*
 * Shows the race record in one of three forms and turns the player's clicks into signals for the
 * manager. ArrangeRushEventUIItems picks the form from the race state, before the popup opens and
 * again at each RushEventDataUpdated, which the manager's timer sends every second. The running
 * and the finished form share one artwork and one set of rows, which move between them. Buttons
 * that leave the popup go through Close, which also records what the player has seen; claiming is
 * the exception. The order of closing and signalling matters, because a signal can change the race
 * at once.
 */
#include "analytics/TallymetricEventHelper.h"
#include "app/game/GameManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/particles/ParticleGraphic.h"
#include "engine/skeleton/SkeletonGraphic.h"
#include "events/framework/ClockIconAnimator.h"
#include "events/framework/RewardMiniPopupProperties.h"
#include "events/rush/RushEventManager.h"
#include "events/rush/RushEventRemoteSettings.h"
#include "events/rush/RushEventUIItem.h"
#include "events/widgets/EventTutorialPanel.h"
#include "foundation/signals/EventSignals.h"
#include "foundation/signals/LevelStartSignals.h"
#include "foundation/signals/RewardSignals.h"
#include "foundation/utils/DisplayTexts.h"
#include "foundation/utils/RewardKinds.h"
#include "ui/framework/AWindowController.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/popups/BasePopupController.h"

namespace {

// The popup of the rush event. It has a form for each state: the invitation, the running race and the result.
class RushEventPopup : public AWindowController<RushEventPopupProperties> {
 public:
  Ref<BasePopupController> basePopupController;
  Engine::LocalisedText blasterRushTitleLocalizedString, levelLocalizedString;
  Ref<Object> joinAndFinishedVisualContainer;  // the artwork above the rows
  // The invitation has its own height; the running race and the result share the second one.
  float availableContainerHeight = 0, jointContainerHeight = 0;

  Ref<Object> rushEventAvailableContainer, joinButtonContainer, lockedButtonContainer;
  Ref<Engine::Label> totalTime, levelLockedText;
  Ref<GenericButton> joinButton, rushEventTutorialButtonInAvailableState;

  Ref<Object> rushEventJointContainer, rushEventPlayerUIItemParentInJointContainer;
  Ref<Engine::Label> remainingTimeText;
  Ref<ClockIconAnimator> clockIconAnimator;
  Ref<GenericButton> playButton, rushEventTutorialButtonInJointState;

  Ref<Object> rushEventFinishedContainer, rushEventPlayerUIItemParentInFinishedContainer;
  Ref<Object> claimRewardsButtonParent, closeFinishedPanelButtonParent;
  Ref<GenericButton> claimRewardsButton, closeFinishedPanelButton;

  Ref<Object> rushEventPlayerUIItemParent;  // Its first five children mark the places of the rows.
  Ref<RushEventUIItem> rowTemplate;
  Engine::Sprite firstRankBadge, secondRankBadge, thirdRankBadge;

  Ref<Engine::SkeletonGraphic> joinSkeleton, raceSkeleton;
  Ref<Engine::ParticleGraphic> joinParticle, raceParticle;
  std::string initialAnimation, idleAnimation;
  Ref<EventTutorialPanel> rushEventTutorialPanel;
  // Test buttons, shown only to admins by On_UIOpen.
  Ref<GenericButton> tempGetScoreButton, tempDecreaseRemainingTimeButton, tempFinishRushEventFirstButton;

  void On_BackgroundClickClose() override {
    // While the tutorial is open, a background click closes just the tutorial and leaves the
    // popup.
    if (rushEventTutorialPanel->CloseIfShown()) return;
    SendClick(ClickButtonNames::ExitButtonBackground);
    CloseButtonClicked();
  }

 protected:
  void AddListeners() override {
    basePopupController->DeclineButtonClicked.Add(this, &RushEventPopup::CloseButtonClicked);
    closeFinishedPanelButton->Clicked.Add(this, &RushEventPopup::CloseButtonClicked);
    joinButton->Clicked.Add(this, &RushEventPopup::JoinButtonClicked);
    playButton->Clicked.Add(this, &RushEventPopup::PlayButtonClicked);
    // Closes before the claim is sent, because the claim may reset the race and send an update at
    // once. Close is not needed here: it marks a result as seen only when there is no prize to
    // collect.
    claimRewardsButton->Clicked.Add(this, [this] {
      UI_Close();
      Signals::Get<RushEventClaimRewards>().Dispatch();
    });
    rushEventTutorialButtonInAvailableState->Clicked.Add(this, &RushEventPopup::ShowTutorial);
    rushEventTutorialButtonInJointState->Clicked.Add(this, &RushEventPopup::ShowTutorial);
    // A popup that fades out keeps its form, although closing it may open the next race.
    Signals::Get<RushEventDataUpdated>().AddListener(this, [this] {
      if (IsVisible()) ArrangeRushEventUIItems();
    });

    tempGetScoreButton->Clicked.Add(this, [] { RushEventManager::DebugMethod_IncreaseMyPlayerScore(100); });
    tempDecreaseRemainingTimeButton->Clicked.Add(
        this, [] { RushEventManager::DebugMethod_ShortenRace(std::chrono::minutes(1)); });
    tempFinishRushEventFirstButton->Clicked.Add(this, [] {
      // The points are meant to put the player first; taking away exactly the remaining time then
      // ends the race, and the timer finishes it within about a second.
      RushEventManager::DebugMethod_IncreaseMyPlayerScore(7500);
      RushEventManager::DebugMethod_ShortenRace(RushRace().GetRemainingTimeForRushEvent());
    });
  }

  // The rows must exist before the opening transition starts.
  void OnPropertiesSet() override { ArrangeRushEventUIItems(); }

  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    basePopupController->Show(true, "", true);
    basePopupController->UpdateTitleText(blasterRushTitleLocalizedString);
    rushEventTutorialPanel->GetObject().SetActive(false);
    // Chooses _skeleton, which the first-time branch below pauses, so it must run before it.
    PlayAnimation();
    const bool isAdmin = GameManager::IsUserGrantedAdminFromRemoteOrBackend();
    for (const auto& button : {tempGetScoreButton, tempDecreaseRemainingTimeButton, tempFinishRushEventFirstButton})
      button->GetObject().SetActive(isAdmin);

    const bool isLocked = Properties().RushEventInfoPopupType == RushEventInfoPopupType::Foreshadow;
    joinButtonContainer->SetActive(!isLocked);
    lockedButtonContainer->SetActive(isLocked);
    levelLockedText->text =
        Format("{0} {1}", levelLocalizedString.Text(), RushEventRemoteSettings::RushEventUnlockLevel);
    // A locked preview stops here, so looking at it does not use up the tutorial or count as a
    // first opening.
    if (isLocked) return;

    // Opening the popup by hand counts as well, so a later automatic invitation opens the popup
    // and not the tutorial.
    RushEventSaveData::isAutoPopupTutorialShownBefore = true;
    RushEventSaveData::FollowCurrentEventID();
    RushEventSaveData::Save();
    // The exchange is true from the second opening on, so the tutorial opens by itself only once.
    // The mark also lets the join banner join without showing the popup first.
    if (std::exchange(RushEventSaveData::isPopupOpenedBefore, true)) return;
    // The animation stands still behind the tutorial until the callback in ShowTutorial sets the
    // speed back to 1.
    _skeleton->timeScale = 0;
    ShowTutorial();
  }

  void On_UIClose() override {
    AWindowController::On_UIClose();
    // Both effects are stopped, since the state may have changed after PlayAnimation chose one of
    // them.
    joinParticle->StopAndClear();
    raceParticle->StopAndClear();
    // The member becomes null together with the cleanup, so a tutorial callback that comes later
    // finds nothing to resume. The tracks and the pose are reset so that the next opening does not
    // start from the last frame.
    if (const Ref<Engine::SkeletonGraphic> skeleton = std::exchange(_skeleton, nullptr)) {
      skeleton->ClearTracks();
      skeleton->SetupPose();
    }
    // The return to the level start popup holds for one opening only.
    RushEventManager::Instance()->ShouldOpenLevelStartPopupAfter = false;
  }

 private:
  static void SendClick(const char* button, const char* screen = GameScreenNames::RushEventPopup) {
    TallymetricEventHelper::SendClickEvent(screen, button);
  }

  // Runs every second during a race, so it must be cheap to repeat and must not assume that the
  // state is the same as last time.
  void ArrangeRushEventUIItems() {
    using enum RushEventState;
    using Game::Common::ToDisplayTimeWithDay;
    const RushEventInformationData& race = RushRace();
    const RushEventState state = race.rushEventState;
    rushEventAvailableContainer->SetActive(state == AvailableForJoining);
    rushEventJointContainer->SetActive(state == Joined);
    rushEventFinishedContainer->SetActive(state == Finished);
    basePopupController->UpdateContainerHeight(state == AvailableForJoining ? availableContainerHeight
                                                                            : jointContainerHeight);
    if (state == AvailableForJoining) {
      totalTime->text = ToDisplayTimeWithDay(std::chrono::seconds(RushEventRemoteSettings::RushEventDurationSeconds));
      // The invitation has no rows, and before the join there is no ranking to show.
      return;
    }
    if (state == Joined) {
      remainingTimeText->text = ToDisplayTimeWithDay(race.GetRemainingTimeForRushEvent());
      clockIconAnimator->TriggerChange();
      MoveSharedPartsInto(*rushEventJointContainer, *rushEventPlayerUIItemParentInJointContainer);
    } else {
      // Exactly one of the two buttons is shown: claim for a prize that can be collected, close
      // for a lost or already claimed race.
      claimRewardsButtonParent->SetActive(race.CanPlayerGetRewards());
      closeFinishedPanelButtonParent->SetActive(!race.CanPlayerGetRewards());
      MoveSharedPartsInto(*rushEventFinishedContainer, *rushEventPlayerUIItemParentInFinishedContainer);
    }
    UpdateRushEventPlayerUIItems();
  }

  void MoveSharedPartsInto(Object& form, Object& rowsParent) {
    // The artwork's parent tells which form owns the shared parts. Both are moved together, so
    // testing one is enough, and the updates of each second change nothing.
    if (joinAndFinishedVisualContainer->Parent() == &form) return;
    joinAndFinishedVisualContainer->SetParent(&form, false);
    joinAndFinishedVisualContainer->SetFirstSibling();
    rushEventPlayerUIItemParent->SetParent(&rowsParent, false);
  }

  // Rows belong to places and not to players: when the order changes, each row is filled with the
  // entry that now holds its place.
  void UpdateRushEventPlayerUIItems() {
    const RushEventInformationData& race = RushRace();
    const Engine::Sprite badges[] = {firstRankBadge, secondRankBadge, thirdRankBadge};
    // Once the race is over the real scores explain the result.
    const bool hidesScores = Properties().DisplayZeroScore && race.rushEventState == RushEventState::Joined;
    int index = 0;
    for (const RushEventPlayerInformation* player : race.GetAllPlayers()) {
      // Rows are made on demand. The first call with a player and four bots adds five, and later
      // calls reuse them.
      if (index == std::ssize(_rushEventPlayerUIItems)) AddRow(index);
      RushEventUIItem& row = *_rushEventPlayerUIItems[index];
      std::optional<Game::MenuRewards::EventTypeAmount> prize;
      // Only the first row shows a chest, matching the rule that only the first place wins.
      if (index == 0) prize = {Game::Common::EventRewardType::Chest, 1};
      row.UpdateView(index + 1, race.GetShownName(*player), hidesScores ? 0 : player->GetPlayerPoint(),
                     race.IsMyPlayer(*player), prize);
      // There are three badges, so the rows with index 3 and 4 are left without one.
      if (index < std::ssize(badges)) row.ShowRankBadge(badges[index]);
      ++index;
    }
  }

  void AddRow(int index) {
    Object& row = rowTemplate->GetObject().Copy(rushEventPlayerUIItemParent.Get());
    row.SetName(Format("row{}", index + 1));
    row.SetLayer(GetObject().Layer(), true);
    // The copies go under the same parent as the place marks, behind them, so Child(index) still
    // finds the mark for indexes 0 to 4.
    row.GetTransform().SetLocalPosition(rushEventPlayerUIItemParent->Child(index).GetTransform().LocalPosition());
    // The caller passes the current size as the index, so the new row lands at the position it
    // looks up next.
    _rushEventPlayerUIItems.push_back(row.Get<RushEventUIItem>());
    _rushEventPlayerUIItems.back()->RewardButtonClicked.Add(this, &RushEventPopup::ShowPrize);
  }

  void ShowPrize(GenericButton& button) {
    auto rewards = RushEventRemoteSettings::Rewards();
    // Changes a local copy, so the settings keep their minutes: a timed reward of 30 becomes 1800
    // seconds here, while plain amounts stay as they are.
    for (auto& reward : rewards)
      if (Game::Common::IsTimedReward(reward.EventRewardType)) reward.Amount *= 60;  // the tooltip takes seconds
    const Vec3 position = button.GetTransform().Position();
    Signals::Get<RequestShowRewardMiniPopup>().Dispatch(
        std::make_shared<RewardMiniPopupProperties>(button, position.x, position.y, rewards, false, "", 0.8f));
  }

  // The invitation has its own skeleton and effect; the running race and the result use the other
  // pair.
  void PlayAnimation() {
    const bool canJoin = RushRace().rushEventState == RushEventState::AvailableForJoining;
    (canJoin ? joinParticle : raceParticle)->Play();
    _skeleton = canJoin ? joinSkeleton : raceSkeleton;
    // The speed is set again because an earlier opening may have paused this skeleton for the
    // tutorial.
    _skeleton->timeScale = 1;
    _skeleton->Play(initialAnimation);
    // Advances by no time at all, so the initial animation sets the pose now and not at the next
    // frame.
    _skeleton->Advance(0);
    _skeleton->Play(idleAnimation, true, 1);
  }

  void ShowTutorial() {
    rushEventTutorialPanel->Show({this, [this] {
                                    // The popup may have closed while the tutorial was open, in
                                    // which case there is no skeleton to resume.
                                    if (_skeleton) _skeleton->timeScale = 1;
                                    SendClick(ClickButtonNames::ExitButton, GameScreenNames::RushEventInfoPopup);
                                  }});
    SendClick(ClickButtonNames::Information);
  }

  void JoinButtonClicked() {
    // Closes while the state is still AvailableForJoining. After the signal it would be Joined,
    // and Close would report the popup of the joined race as closed before it has been shown.
    Close();
    Signals::Get<RushEventJoinRequested>().Dispatch();
    SendClick(ClickButtonNames::Join, GameScreenNames::RushEventInfoPopup);
  }

  void PlayButtonClicked() {
    Close();
    // The player goes on to a level, so the automatic menu sequence is ended, whereas
    // CloseButtonClicked lets it continue.
    RushEventManager::Instance()->DisableCurrentAutoUISequence();
    Signals::Get<ShowLevelStartPopup>().Dispatch();
    SendClick(ClickButtonNames::Play);
  }

  void CloseButtonClicked() {
    RushEventManager& manager = *RushEventManager::Instance();
    // Copied before Close, because closing the popup clears the flag.
    const bool returnsToLevelStart = manager.ShouldOpenLevelStartPopupAfter;
    Close();
    if (returnsToLevelStart)
      Signals::Get<ShowLevelStartPopup>().Dispatch();
    else
      manager.OnAutoUIDismissed();
    SendClick(returnsToLevelStart ? ClickButtonNames::Play : ClickButtonNames::ExitButton);
  }

  void Close() {
    UI_Close();
    RushEventInformationData& race = RushRace();
    // The manager sets and saves the mark that the popup was closed after the join.
    if (race.rushEventState == RushEventState::Joined) Signals::Get<RushEventJoinPopupClosedAfterJoin>().Dispatch();
    // A result without a prize is reported as seen once, as the exchange sets the mark and later
    // closings find it set. The signal may open the next race straight away. With a prize still to
    // collect nothing is marked, so the result stays reachable from the menu.
    if (race.rushEventState == RushEventState::Finished && !race.CanPlayerGetRewards() &&
        !std::exchange(race.isFinishedStateObservedFromUser, true))
      Signals::Get<RushEventFinishedObserved>().Dispatch();
  }

  // In order of rank, and kept for later openings; rows are added but not removed.
  std::vector<Ref<RushEventUIItem>> _rushEventPlayerUIItems;
  Ref<Engine::SkeletonGraphic> _skeleton;  // the one that plays

  using Base = AWindowController<RushEventPopupProperties>;
  BOOST_DESCRIBE_CLASS(RushEventPopup, (Base),
                       (basePopupController, blasterRushTitleLocalizedString, levelLocalizedString,
                        joinAndFinishedVisualContainer, availableContainerHeight, jointContainerHeight,
                        rushEventAvailableContainer, joinButtonContainer, lockedButtonContainer, totalTime,
                        levelLockedText, joinButton, rushEventTutorialButtonInAvailableState, rushEventJointContainer,
                        rushEventPlayerUIItemParentInJointContainer, remainingTimeText, clockIconAnimator, playButton,
                        rushEventTutorialButtonInJointState, rushEventFinishedContainer,
                        rushEventPlayerUIItemParentInFinishedContainer, claimRewardsButtonParent,
                        closeFinishedPanelButtonParent, claimRewardsButton, closeFinishedPanelButton,
                        rushEventPlayerUIItemParent, rowTemplate, firstRankBadge, secondRankBadge, thirdRankBadge,
                        joinSkeleton, raceSkeleton, joinParticle, raceParticle, initialAnimation, idleAnimation,
                        rushEventTutorialPanel, tempGetScoreButton, tempDecreaseRemainingTimeButton,
                        tempFinishRushEventFirstButton),
                       (), ())
};
ENGINE_COMPONENT(RushEventPopup);

// The manager's ShowPopup only dispatches RequestShowRushEventPopup. This route connects that
// signal to the popup, so the manager does not need to know the class.
const ScreenRoute RushEventRoute = ScreenRoute::Open<RequestShowRushEventPopup>("RushEventPopup");

}  // namespace
