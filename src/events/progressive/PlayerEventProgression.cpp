/*
 * Follows one occurrence of the event at a time and turns the items counted in a level into saved
 * progress and reward records. FollowCurrentEvent fixes the event and its saved run first, then
 * checks for the end, and only then joins or continues. During a level the counter adds to
 * VirtualProgress, which reaches the save only when OnLevelFinished passes a win on to
 * CalculateProgress. The bar and the reward flow depend on the static members and signals set
 * here, so the order of clearing, saving and dispatching matters.
 */
#include "events/progressive/PlayerEventProgression.h"

#include "analytics/TallymetricEventHelper.h"
#include "board/effects/flights/ProgressiveEventInGameAnimController.h"
#include "board/items/MetaManager.h"
#include "board/play/BoardManager.h"
#include "board/pool/PoolManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/data/EnumWords.h"
#include "engine/device/DebugOption.h"
#include "events/progressive/PlayerEventSaveData.h"
#include "events/progressive/ProgressiveEventManager.h"
#include "events/rush/RushEventManager.h"
#include "foundation/enums/AnalyticsWords.h"
#include "foundation/enums/EconomyWords.h"
#include "foundation/managers/StaticReset.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/CurrencyHudSignals.h"
#include "foundation/signals/EventSignals.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/RewardSignals.h"
#include "meta/rewards/DoubleRewardsManager.h"
#include "meta/rewards/MenuRewardsHook.h"
#include "meta/rewards/RewardGrants.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/save/SaveTransaction.h"

ENGINE_COMPONENT(PlayerEventProgression);

namespace {

void SendGameEventForMissionEvent(const EventItem& event, int step, MissionStatus status) {
  // Steps count from 0 here but from 1 in the report, so step 0 is sent as 1. Subtracting the
  // local offset turns a local start date into UTC.
  TallymetricEventHelper::SendGameEventEvent(
      event.eventId, GameEventType::progressive_event, PlayerEventSaveData::GetEventIdJoinCount(event.eventId),
      GameEventJoinType::auto_, static_cast<int>(event.missionType), status, Engine::EnumName(event.missionType),
      event.StepCount(), step + 1, event.startDate - Time::LocalOffset());
}

// Reads CurrentEvent without a check, so an event must be set when this is called.
std::shared_ptr<MenuRewardsData> ProgressRecord(int amount, bool playsFlight) {
  return std::make_shared<ProgressiveEventData>(MenuRewardsType::LevelEndProgressiveEvent, amount,
                                                PlayerEventProgression::CurrentEvent->missionType, playsFlight);
}

// The lambda reads the static records at the time of the call, and gives an empty list when the
// last level added no items.
const MenuRewardsHook ProgressiveRewardsHook({.ProgressiveRecords = [] {
  return PlayerEventProgression::HasVirtualProgress ? PlayerEventProgression::CurrentRewardDatas : MenuRewardsDatas();
}});

const StaticReset ProgressionReset(&PlayerEventProgression::ResetStaticVariables);

const auto ProgressiveItemsOption = Engine::DebugOption::Number(
    "Events", "progressive-items", 0, 1'000'000, [] { return PlayerEventProgression::VirtualProgress; },
    [](int items) { PlayerEventProgression::VirtualProgress = items; }, 50);

}  // namespace

void PlayerEventProgression::OnCreated() {
  Singleton::OnCreated();
  // An object that is not the singleton's instance gets neither a counter nor listeners, or items
  // would be counted twice.
  if (!IsInstance()) return;
  _counter = std::make_unique<MissionItemCounter>();
  _counter->OnCounted.Add(this, &PlayerEventProgression::ProgressAndPlayAnimation);
  Signals::Get<MissionCompleted>().AddListener(this, &PlayerEventProgression::AddFinishingBonus);

  // A switch to the next occurrence configures the events too.
  Signals::Get<ProgressiveEventsAreConfigured>().AddListener(this, [this] { FollowCurrentEvent(true); });
  Signals::Get<UserDataUpdatedByBackend>().AddListener(this, [this] {
    if (!HasWaitingProgress) FollowCurrentEvent(true);  // or the bar would skip the step that is still to be shown
  });
  // The bar learns of the end from its own fill animation.
  Signals::Get<RewardVisuallyFinished>().AddListener(this, [this] { CheckEventCompletion(false); });
  // Once the rewards have been shown or dropped, updates from the backend may refresh the event
  // again.
  const Action<> stopWaiting(this, [] { HasWaitingProgress = false; });
  Signals::Get<MenuRewardsDataAnimationFinished>().AddListener(stopWaiting);
  Signals::Get<OnMenuRewardsAreInterrupted>().AddListener(stopWaiting);
}

void PlayerEventProgression::ResetStaticVariables() {
  CurrentEvent.reset();
  CurrentMission.reset();
  JoinedCurrentEvent = FinishedCurrentEvent = false;
  ClearVirtualProgress();
  ClearRewardRecords();
}

// Finished, not eligible, joined and new are told apart in this order. A finished event returns
// early because CheckEventCompletion has already stopped the counter.
void PlayerEventProgression::FollowCurrentEvent(bool fireFinishSignal) {
  CurrentEvent = ProgressiveEventManager::CurrentEvent();
  // Gives a player who cannot join yet the first mission. ContinueEvent replaces it with the one
  // for the saved step.
  if (CurrentEvent && !CurrentMission) CurrentMission = CurrentEvent->Step(0);
  CheckEventEligibility();
  CheckEventCompletion(fireFinishSignal);
  if (FinishedCurrentEvent) return;
  if (!_canJoinCurrentEvent) {
    _counter->Mission.reset();
    Signals::Get<NoEventFound>().Dispatch();
  } else if (JoinedCurrentEvent) {
    ContinueEvent();
  } else {
    JoinEvent();
  }
}

// Must run before any saved step is read: Enter also selects the run that PlayerEventSaveData
// answers for. It is not called for a player who cannot join.
void PlayerEventProgression::CheckEventEligibility() {
  _canJoinCurrentEvent = CurrentEvent && GlobalSaveData::Level() >= ProgressiveEventManager::EventStartLevel;
  JoinedCurrentEvent = _canJoinCurrentEvent && PlayerEventSaveData::Enter(CurrentEvent->Run(), CurrentEvent->eventId);
}

// The saved step equals the number of steps once all are complete: with 5 steps, numbered 0 to 4,
// a saved 5 means finished. JoinedCurrentEvent is tested first, as it implies that CurrentEvent is
// set.
void PlayerEventProgression::CheckEventCompletion(bool fireFinishSignal) {
  FinishedCurrentEvent = JoinedCurrentEvent && PlayerEventSaveData::CurrentMissionStep() >= CurrentEvent->StepCount();
  if (!FinishedCurrentEvent) return;
  ClearVirtualProgress();
  _counter->Mission.reset();
  if (fireFinishSignal) Signals::Get<FinishedEventSignal>().Dispatch();
}

void PlayerEventProgression::JoinEvent() {
  // The new run has no entry yet, so these reads still give the event that was joined last. They
  // must come before the writes below. Only an event with steps left is reported here.
  const EventItem* previous = ProgressiveEventManager::GetEventItemFromId(PlayerEventSaveData::EventID());
  if (const int step = PlayerEventSaveData::CurrentMissionStep(); previous && step < previous->StepCount())
    SendGameEventForMissionEvent(*previous, step, MissionStatus::finished);

  const int id = CurrentEvent->eventId;
  PlayerEventSaveData::SetEventID(id);
  // Both calls are needed. If the last event stopped at step 3, this one creates the entry "3/0",
  // because the step still comes from the old values, and SetStep then makes it "0/0".
  PlayerEventSaveData::SetProgress(0);
  PlayerEventSaveData::SetStep(0);
  // Raised after the report on the previous event, which may have the same id and must go out with
  // its own count.
  PlayerEventSaveData::IncrementEventIdJoinCount(id);
  SaveManager::SaveClassAtFrameEnd<PlayerEventSaveData>();  // or it would be joined twice after a crash
  ClearVirtualProgress();
  ClearRewardRecords();  // Progress in the ended event must not fly into the bar of this one.
  ContinueEvent();
  TallymetricEventHelper::SendEventJoinEvent(id, GameEventJoinType::auto_, GameEventType::progressive_event);
}

// Expects a step below the step count: FollowCurrentEvent has returned for a finished event, and
// JoinEvent has just saved step 0. Setting the counter's mission starts the counting. The signal
// goes last, because the bar reads the event and the saved progress when it arrives.
void PlayerEventProgression::ContinueEvent() {
  const int step = PlayerEventSaveData::CurrentMissionStep();
  JoinedCurrentEvent = true;
  CurrentMission = CurrentEvent->Step(step);
  _counter->Mission = CurrentEvent->missionType;
  Signals::Get<MissionStartedSignal>().Dispatch(step);
}

void PlayerEventProgression::ProgressAndPlayAnimation(Vec3 position, int spriteItemId, int amount, bool shouldRotate) {
  // The amount is added before the returns below, so a rush event or a missing sprite costs only
  // the animation, not the items.
  VirtualProgress += amount;
  if (BoardManager::Instance()->BoardState == BoardState::BoosterDistribution) GivenProgress += amount;
  if (RushEventManager::IsRushEventActive()) return;  // The rush race shows its own counters on the board.
  const auto& sprites = MetaManager::ItemIdsToSpritesDict();
  if (const auto sprite = sprites.find(spriteItemId); sprite != sprites.end())
    PoolManager::Get<ProgressiveEventInGameAnimController>().InitAnim(position, sprite->second, amount, shouldRotate);
}

void PlayerEventProgression::AddFinishingBonus() {
  if (!_counter->Mission) return;
  ProgressiveEventManager::GetRemainingTime();  // When the event ended during the level, the next one gets the bonus.
  // Added after the call above, because joining the next event sets VirtualProgress to 0 and would
  // wipe out a bonus added earlier.
  VirtualProgress += _counter->FinishingBonus();
}

void PlayerEventProgression::OnLevelFinished(bool success, const std::string& playedLevelId, int level) {
  if (!Instance()) return;
  ClearRewardRecords();
  ProgressiveEventManager::GetRemainingTime();  // No countdown has run during the level.
  // A join or a finished event sets VirtualProgress to 0 in this call. So items of an ended event
  // are not added to the next one, and CalculateProgress does not run for an event without steps
  // left.
  Instance()->FollowCurrentEvent(false);
  if (success && VirtualProgress != 0 && JoinedCurrentEvent) Instance()->CalculateProgress(playedLevelId, level);
  // Also clears after a lost level, so that the next attempt starts from 0.
  ClearVirtualProgress();
}

void PlayerEventProgression::ClearRewardRecords() {
  CurrentRewardDatas.clear();
  HasWaitingProgress = HasVirtualProgress = false;
}

// Adds the gained items to the saved amount and pays for as many steps as that covers. With 15
// saved, 40 gained and steps of 20, 30 and 50 items, 55 pays for the first two (55 - 20 = 35, 35 -
// 30 = 5), which leaves the player at the third step with 5.
void PlayerEventProgression::CalculateProgress(const std::string& playedLevelId, int level) {
  const EventItem& event = *CurrentEvent;
  const int gained = DoubleRewardsManager::Doubled(VirtualProgress);
  const int firstStep = PlayerEventSaveData::CurrentMissionStep();
  int step = firstStep, amount = PlayerEventSaveData::ProgressAmount() + gained;
  // The step count is tested first, because there is no mission to read behind the last step.
  for (; step < event.StepCount() && amount >= event.Step(step).missionCount; ++step) {
    const int count = event.Step(step).missionCount;
    amount = step == event.StepCount() - 1 && amount > count ? count : amount - count;
    SendGameEventForMissionEvent(event, step, MissionStatus::claimed);
  }
  const int completed = step - firstStep;

  // The bar works out its starting point from these values: a new step of 3 with 2 completed means
  // that it still shows step 1.
  Signals::Get<PlayerProgressed>().Dispatch(amount, step, gained, completed);
  HasWaitingProgress = completed >= 1;
  HasVirtualProgress = gained >= 1;
  // After the last step, `step` equals the step count and has no mission, so the last mission
  // stays current.
  CurrentMission = event.Step(std::min(step, event.StepCount() - 1));
  PlayerEventSaveData::SetProgress(amount);
  PlayerEventSaveData::SetStep(step);

  // The records are queued in the order of showing: first the gained items, then what they earned.
  CurrentRewardDatas.push_back(ProgressRecord(gained, true));
  if (completed == 1) GrantOneStep(firstStep, amount, playedLevelId);
  if (completed > 1) GrantSeveralSteps(firstStep, completed, playedLevelId, level);
}

// The claim is the same on all devices of the player.
DiffInfo PlayerEventProgression::StepReason(int step, const std::string& playedLevelId, int level) {
  // The last part names the run and the step: step 3 of run "203/2026-03-09" gives
  // "progressive/203/2026-03-09/3". Steps granted together thus still have separate claims.
  return {DiffReason::progression_event, DiffReasonAction::event_earn, playedLevelId, level,
          Format("progressive/{}/{}", CurrentEvent->Run(), step)};
}

void PlayerEventProgression::GrantOneStep(int step, int carriedProgress, const std::string& playedLevelId) {
  const EventTypeAmount reward = CurrentEvent->Step(step).Reward();
  // Stays empty when the completed step was the last one.
  std::optional<EventTypeAmount> next;
  if (step + 1 < CurrentEvent->StepCount()) next = CurrentEvent->Step(step + 1).Reward();

  if (reward.EventRewardType == EventRewardType::UnlimitedHealthBooster)
    Signals::Get<RequestHealthWidgetUseHistory>().Dispatch();
  if (reward.EventRewardType == EventRewardType::Gold) Signals::Get<RequestGoldWidgetUseHistory>().Dispatch();
  Game::Common::Utils::SaveEventRewardType(reward.EventRewardType, reward.Amount,
                                           StepReason(step, playedLevelId, GlobalSaveData::Level()), true);

  CurrentRewardDatas.push_back(
      std::make_shared<ProgressiveEventEarnData>(MenuRewardsType::ProgressiveEventEarn, reward.Amount, reward, next));
  // A second progress record lets the bar go on with what is left for the next step. It has no
  // flight, since the first record already stands for the gained items.
  CurrentRewardDatas.push_back(ProgressRecord(carriedProgress, false));
}

void PlayerEventProgression::GrantSeveralSteps(int firstStep, int count, const std::string& playedLevelId,
                                               int level) const {
  using namespace Game::Common::Utils;
  std::vector<EventTypeAmount> rewards;
  {
    // One transaction spans the rewards of all completed steps, and its scope ends before the
    // popup is put together. With a first step of 1 and a count of 2, the loop grants steps 1 and
    // 2.
    const SaveTransaction allOrNothing;
    for (int step = firstStep; step < firstStep + count; ++step) {
      rewards.push_back(CurrentEvent->Step(step).Reward());
      SaveRewards(GetMenuRewardsDatas({rewards.back()}, false), true, StepReason(step, playedLevelId, level), true);
    }
  }
  const std::string title = CurrentEvent->GetEventName() + " " + rewardsTermText.Text();
  // The player gets a single bundle for all the steps, while the saving above went step by step.
  CurrentRewardDatas.push_back(
      MakeBundle(GetMenuRewardsDatas(rewards, false), {.Title = title, .AnimateTitle = true, .ShouldSkewText = true}));
}
