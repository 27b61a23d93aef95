/*
 * Drives the climb as a state machine whose state, dates and counts live in SevenStreakSave. Level
 * results and game state changes arrive as signals or overrides, while a one-second timer and the
 * return of focus compare the saved deadlines with the UTC clock. A win moves the climb one step
 * up and thins out the players; a loss, a killed app or a passed deadline all end in GameIsLost.
 * The private flags are not saved: they carry what happened around the last level to the menu,
 * where the popup and button queries read them. Fields are set before DataUpdated is called, since
 * listeners read the save directly.
 */
#include "events/seven_streak/SevenStreakEventManager.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "analytics/TallymetricEventHelper.h"
#include "analytics/service/SessionHelperSave.h"
#include "board/level/CurrentDifficulty.h"
#include "board/level/Level.h"
#include "board/level/LevelManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/base/Random.h"
#include "engine/data/DateText.h"
#include "engine/tween/Tweens.h"
#include "events/seven_streak/SevenStreakEventConstants.h"
#include "events/seven_streak/SevenStreakEventRemoteConfigs.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/ProfileFrameConstants.h"
#include "foundation/profiles/BotManager.h"
#include "foundation/signals/EventSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "foundation/utils/Extensions.h"
#include "meta/rewards/RewardGrants.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/util/TimeManager.h"
#include "social/teams/TeamManager.h"

ENGINE_COMPONENT(SevenStreakEventManager);

namespace {

constexpr int NamedPlayerCount = 30, TeamPercent = 80, PremiumPercent = 10;
constexpr std::chrono::seconds FinishedButtonTime(10);  // A shorter absence does not hide the button of a won climb.

bool IsClimbIn(SevenStreakEventState state) { return SevenStreakSave::state == state; }

std::int64_t SecondsUntil(DateTime utc) {
  // The added second keeps a started second in the count: 4.3 s left is cut to 4 and logged as 5.
  return std::chrono::duration_cast<std::chrono::seconds>(utc - TimeManager::GetUtcTime()).count() + 1;
}

// The list is taken by value, so the shuffle leaves the caller's list in its order. An empty list
// gives a default value, such as 0 for a key.
template <class T>
T DrawOneOf(std::vector<T> list) {
  Brivanta::Utility::GenericUtilities::Extensions::Shuffle(list);
  return list.empty() ? T() : list.front();
}

int DrawBorderKey() {
  std::vector<int> keys;
  for (const auto& [key, sprite] : ConstantsManager::ProfileFrameConstants().profileFrameBorderSpritesDictionary)
    keys.push_back(key);
  return DrawOneOf(std::move(keys));
}

int DrawInnerColorIndex() {
  const auto& colors = ConstantsManager::ProfileFrameConstants().profileFrameNoTeamInnerSpriteColors;
  return Engine::Random().Range(0, static_cast<int>(colors.size()));
}

float DrawSurvivingShare(LevelDifficulty difficulty) {
  using Settings = SevenStreakSettings;
  using enum LevelDifficulty;
  switch (difficulty) {
    case H: return Engine::Random().Range(Settings::ssBotHardWinMin, Settings::ssBotHardWinMax);
    case VH: return Engine::Random().Range(Settings::ssBotVHardWinMin, Settings::ssBotVHardWinMax);
    case B: return Engine::Random().Range(Settings::ssBotBonusWinMin, Settings::ssBotBonusWinMax);
    default: return Engine::Random().Range(Settings::ssBotNormalWinMin, Settings::ssBotNormalWinMax);
  }
}

}  // namespace

void SevenStreakEventManager::OnCreated() {
  OfflineBaseEventManager::OnCreated();
  // A component that is not the instance must not listen, or one level win would be counted twice.
  if (!IsInstance()) return;
  Signals::Get<LevelChanged>().AddListener(this, &SevenStreakEventManager::DoActionForLevelCompleted);
  Signals::Get<GameStateChanged>().AddListener(this, &SevenStreakEventManager::OnGameStateChanged);
  Signals::Get<RequestResetSevenStreakEventData>().AddListener(this, &SevenStreakEventManager::OnResetRequested);
  MarketingSDK::OnApplicationPreFocus.Add(this, &SevenStreakEventManager::OnApplicationPreFocus);
}

void SevenStreakEventManager::OnLoadingCompleted() {
  // The unlock comes first, so that a newly opened event passes through the full check at once.
  // CheckForState also starts the timer, which OnApplicationPreFocus takes as the sign that
  // loading is done.
  CheckForUnlock();
  CheckForState();
}

void SevenStreakEventManager::OnLevelFinished(bool isSuccess) {
  if (!isSuccess) DoActionForLevelLost();  // A win arrives as LevelChanged.
}

// Takes a snapshot when a level is entered from the menu. By the time the loss popup is asked for,
// the state has already left Joined, so _isInEventBeforeGamePlay has to remember it. The saved
// entry time lets GameIsLost count the wait from here if the app is killed.
void SevenStreakEventManager::OnGameStateChanged(GameState oldState, GameState newState) {
  if (oldState != GameState::Menu || newState != GameState::Gameplay) return;
  _hasEarnProgressInLastGamePlay = false;
  _isInEventBeforeGamePlay = IsClimbIn(SevenStreakEventState::Joined);
  if (_isInEventBeforeGamePlay) SevenStreakSave::lastGamePlayEnterUTCDateTime = TimeManager::GetUtcTime();
  if (IsClimbIn(SevenStreakEventState::FinishedSuccess)) _hasEnteredGameplayAfterSuccess = true;
  SevenStreakSave::Save();
}

void SevenStreakEventManager::OnApplicationPreFocus(bool hasFocus) {
  if (!hasFocus || !_timer) return;  // Before the first check, the save may not have been loaded yet.
  CheckForState();
  // The time runs from the win to the return of focus, not over the absence itself. After a win at
  // 12:00:00, a return at 12:00:04 keeps the button and one at 12:00:12 hides it.
  if (IsClimbIn(SevenStreakEventState::FinishedSuccess) &&
      TimeManager::GetUtcTime() - SevenStreakSave::successDateTime >= FinishedButtonTime)
    _hasFocusChangedAfterSuccess = true;
}

void SevenStreakEventManager::OnResetRequested() {
  // The extreme dates stand for "not yet": a level entry in the far future gives a negative
  // elapsed time in GameIsLost, and a popup date in the far past differs from today, so the
  // automatic popup may show.
  SevenStreakSave::lastGamePlayEnterUTCDateTime = SevenStreakSave::MaximumDate;
  SevenStreakSave::eventAutoPopupDisplayedDateUTCTime = SevenStreakSave::MinimumDate;
  SevenStreakSave::IsTutorialShown = false;
  SevenStreakSave::state = SevenStreakEventState::Locked;
  SevenStreakSave::lastJointEventId = 0;
  _hasEnteredGameplayAfterSuccess = _hasFocusChangedAfterSuccess = false;
  CheckForUnlock();
  CheckForState();
}

bool SevenStreakEventManager::IsEventDay(DateTime utc) {
  return EventUtils::CheckForDaySuitabilityForEvent(utc,
                                                    _activeDays.Of(SevenStreakSettings::SevenStreakEventActiveDays));
}

// Finds the next daily boundary strictly after now. With a start time of 10:00, a join at 09:00
// ends today at 10:00, while a join at exactly 10:00 ends tomorrow at 10:00. The end is therefore
// at most one day ahead, which CatchUpWithClock relies on.
DateTime SevenStreakEventManager::GetEndDateTimeForCurrentJointEvent() {
  const DateTime now = TimeManager::GetUtcTime();
  const DateTime today = std::chrono::floor<std::chrono::days>(now) +
                         EventUtils::ParseHoursAndMinutes(SevenStreakSettings::SevenStreakEventStartTime,
                                                          SevenStreakSettings::DefaultStartTime);
  return now < today ? today : today + std::chrono::days(1);
}

// Searches from the end of the joined period, that date included, so endDateUTCTime must be set
// first. If the climb ends on Tuesday at 10:00 and only Friday is active, the result is Friday at
// 10:00. With no active day at all, the date a week later is used.
DateTime SevenStreakEventManager::GetNextSuitableEventDateUTCTime() {
  for (int days = 0; days <= 7; ++days)
    if (const DateTime date = SevenStreakSave::endDateUTCTime + std::chrono::days(days); IsEventDay(date)) return date;
  Log::Error("No Suitable Day found within next 7 days. Possible calculation error !");
  return SevenStreakSave::endDateUTCTime + std::chrono::days(7);
}

// Does nothing unless the event is still Locked, so it can be called after each won level. A
// player who reaches the unlock level on a day without the event stays Locked until a later call
// falls on an event day.
void SevenStreakEventManager::CheckForUnlock() {
  if (!SevenStreakSettings::SevenStreakEventActive || !IsClimbIn(SevenStreakEventState::Locked) ||
      GlobalSaveData::Level() < SevenStreakSettings::SevenStreakEventUnlockLevel ||
      !IsEventDay(TimeManager::GetUtcTime()))
    return;
  ChangeState(SevenStreakEventState::AvailableForJoining);
  SevenStreakSave::Save();
}

// Sets the state and tells the listeners but does not save; that is left to the caller.
void SevenStreakEventManager::ChangeState(SevenStreakEventState state) {
  SevenStreakSave::state = state;
  DataUpdated();
}

// The clock may have been ahead when the player joined, won or lost.
void SevenStreakEventManager::CatchUpWithClock() {
  const DateTime now = TimeManager::GetUtcTime();
  const bool hasWonLater = IsClimbIn(SevenStreakEventState::FinishedSuccess) && SevenStreakSave::successDateTime > now;
  // A fresh join never ends more than a day ahead, so a later end means that the clock has gone
  // back since. This correction must come before the next start is derived from the end date
  // below.
  if (SevenStreakSave::endDateUTCTime > now + std::chrono::days(1))
    SevenStreakSave::endDateUTCTime = GetEndDateTimeForCurrentJointEvent();
  DateTime& next = SevenStreakSave::nextEventStartDateUTCTime;
  if (hasWonLater) {
    SevenStreakSave::successDateTime = now;
    next = GetNextSuitableEventDateUTCTime();
  } else if (IsClimbIn(SevenStreakEventState::FinishedFail)) {
    // Caps the wait at its full length from now. With a wait of 3600 s and a clock at 12:00, a
    // stored start of 15:00 becomes 13:00, while 12:20 stays.
    next = std::min(next, now + std::chrono::seconds(SevenStreakSettings::SevenStreakEventNextEventWaitSeconds));
  }
}

// The day is tested as well as the date, so a finished climb whose wait has passed stays finished
// until an event day comes.
bool SevenStreakEventManager::IsWaitOver(DateTime now) {
  using enum SevenStreakEventState;
  return (IsClimbIn(FinishedFail) || IsClimbIn(FinishedSuccess)) && now >= SevenStreakSave::nextEventStartDateUTCTime &&
         IsEventDay(now);
}

// Brings the state in line with the clock. The timer is restarted first because a timed-out climb
// returns early, and the dates are corrected before they are compared. A Locked event passes
// through unchanged, as only CheckForUnlock opens it.
void SevenStreakEventManager::CheckForState() {
  using enum SevenStreakEventState;
  RestartTimer();
  CatchUpWithClock();
  const DateTime now = TimeManager::GetUtcTime();
  if (IsClimbIn(Joined)) {
    if (now > SevenStreakSave::endDateUTCTime) return GameIsLost(false, true);
    Log::Info("remainingSecondToEventEndDateTime : {}", SecondsUntil(SevenStreakSave::endDateUTCTime));
  }
  if (IsWaitOver(now) || (IsClimbIn(NotAvailable) && IsEventDay(now))) {
    Log::Info("Seven Streak is available now !");
    ChangeState(AvailableForJoining);
  } else if (IsClimbIn(AvailableForJoining) && !IsEventDay(now)) {
    Log::Info("Seven Streak is not available now !");
    ChangeState(NotAvailable);
  }
  if (IsClimbIn(FinishedFail))
    Log::Info("remainingSecondToNextEvent : {}", SecondsUntil(SevenStreakSave::nextEventStartDateUTCTime));
  SevenStreakSave::Save();
}

// Each call is good for one tick. The pending one is killed first, so callers may restart the
// timer freely without two ticks running side by side.
void SevenStreakEventManager::RestartTimer() {
  _timer.Kill();
  _timer = Engine::Tweens::Call(1, this, &SevenStreakEventManager::OnSecondPassed);
}

// The two deadlines are compared with the date, because delayed calls follow the time scale and end with a level.
void SevenStreakEventManager::OnSecondPassed() {
  RestartTimer();
  const DateTime now = TimeManager::GetUtcTime();
  const bool hasClimbEnded = IsClimbIn(SevenStreakEventState::Joined) && now > SevenStreakSave::endDateUTCTime;
  // The full check, which also writes the save, runs only when a deadline has passed. Other ticks
  // just notify the listeners.
  if (hasClimbEnded || IsWaitOver(now)) CheckForState();
  DataUpdated();
}

// Starts a climb from step 0 without looking at the old state; the caller has to make sure that
// joining is allowed.
void SevenStreakEventManager::JoinEvent() {
  SevenStreakSave::state = SevenStreakEventState::Joined;
  SevenStreakSave::currentIndex = 0;
  SevenStreakSave::remainingTotalUserCount = SevenStreakEventConstants::TotalStartPlayerCount;
  SevenStreakSave::endDateUTCTime = GetEndDateTimeForCurrentJointEvent();
  SevenStreakSave::eventAutoPopupDisplayedDateUTCTime = TimeManager::GetUtcTime();
  SevenStreakSave::lastGamePlayEnterUTCDateTime = SevenStreakSave::MaximumDate;
  // -1 marks the player's own avatar as not drawn yet. The getters draw it on first use and keep
  // it until the next join.
  SevenStreakSave::ProfileFrameOuterSpriteIndex = SevenStreakSave::ProfileFrameNoTeamInnerSpriteIndex = -1;
  _hasEnteredGameplayAfterSuccess = _hasFocusChangedAfterSuccess = _isFailedEventUIDisplayed = false;

  // The id is midnight of the end day in seconds, so all joins within one period share it. The
  // exchange stores the new id and compares the old: a first join counts 1, a second after a loss
  // counts 2, and the first of the next period counts 1 again.
  const std::chrono::sys_seconds endDay = std::chrono::floor<std::chrono::days>(SevenStreakSave::endDateUTCTime);
  const std::int64_t eventId = endDay.time_since_epoch().count();
  if (std::exchange(SevenStreakSave::lastJointEventId, eventId) != eventId) SevenStreakSave::eventJoinCount = 0;
  ++SevenStreakSave::eventJoinCount;

  PopulateRandomOtherPlayerInfos();
  DataUpdated();
  RestartTimer();
  Log::Info("SevenStreakEventSaveData.lastJointEventId : {}", eventId);
  // Must follow the id, the join count and the end date, because SendMissionEvent reads all three
  // from the save.
  SendMissionEvent(1, MissionStatus::start, 0);
  SevenStreakSave::Save();
}

void SevenStreakEventManager::DoActionForLevelCompleted() {
  // Unlocking leads to AvailableForJoining, not Joined, so the win that opens the event does not
  // count as a step.
  CheckForUnlock();
  _hasEarnProgressInLastGamePlay = IsClimbIn(SevenStreakEventState::Joined);
  if (!_hasEarnProgressInLastGamePlay) return;
  ++SevenStreakSave::currentIndex;
  // The count has to be updated before WinClimb, which divides the pot by it.
  UpdateRemainingUserCount(true);
  if (SevenStreakSave::currentIndex >= SevenStreakEventConstants::TotalStageCount) WinClimb();
}

void SevenStreakEventManager::DoActionForLevelLost() {
  _hasEarnProgressInLastGamePlay = false;
  GameIsLost(false, false);
}

void SevenStreakEventManager::UpdateRemainingUserCount(bool isUserWonLastLevel) {
  // A win arrives together with the level change, so the difficulty is that of the last won level.
  // A loss is still on the current one.
  const float share =
      DrawSurvivingShare(isUserWonLastLevel ? LevelManager::LastWonLevelDifficulty() : CurrentDifficulty());
  int& remaining = SevenStreakSave::remainingTotalUserCount;
  PreviousStepRemainingUserCount = remaining;
  // The player is taken out before the share is applied and added back only after a win. From 100
  // players with a share of 0.5, ceil(49.5) = 50 others remain: 51 after a win, 50 after a loss. A
  // win thus leaves at least 1, while a loss of the last player leaves 0.
  remaining = static_cast<int>(std::ceil(share * static_cast<float>(remaining - 1))) + (isUserWonLastLevel ? 1 : 0);
  SevenStreakSave::Save();
}

int SevenStreakEventManager::GoldEarnAmount() {
  const int winners = SevenStreakSave::remainingTotalUserCount;
  // Whole gold only: a pot of 10000 for 7 winners gives 1428 each and the rest is not paid out.
  // The zero case covers a lost climb in which nobody is left.
  return winners == 0 ? 0 : SevenStreakSettings::SevenStreakEventRewardCoin / winners;
}

// The gold is granted here; the claim button of the popup only plays its flight.
void SevenStreakEventManager::WinClimb() {
  // The finished state is saved before the gold is granted. Wins count only while Joined, so the
  // same climb does not reach the grant again.
  SevenStreakSave::state = SevenStreakEventState::FinishedSuccess;
  SevenStreakSave::nextEventStartDateUTCTime = GetNextSuitableEventDateUTCTime();
  SevenStreakSave::successSessionId = SessionHelperSave::SessionCount;
  SevenStreakSave::successDateTime = TimeManager::GetUtcTime();
  SevenStreakSave::Save();
  Log::Info("SevenStreakEventSaveData.nextEventStartDateUTCTime : {}",
            Engine::ToText(SevenStreakSave::nextEventStartDateUTCTime));

  const int step = SevenStreakSave::currentIndex, winners = SevenStreakSave::remainingTotalUserCount;
  const std::string eventId = std::to_string(SevenStreakSave::lastJointEventId);
  const DiffInfo diffInfo{DiffReason::seven_streak_event, DiffReasonAction::seven_streak_collect, eventId, winners,
                          Format("seven_streak/{}/{}", eventId, SevenStreakSave::eventJoinCount)};
  Game::Common::Utils::SaveRewards({std::make_shared<HudRewardData>(MenuRewardsType::Gold, GoldEarnAmount())}, true,
                                   diffInfo, true);
  // Both events carry the top step as their mission, but the last number differs: steps climbed
  // for finished, winners for claimed.
  SendMissionEvent(step, MissionStatus::finished, step);
  SendMissionEvent(step, MissionStatus::claimed, winners);
}

void SevenStreakEventManager::GameIsLost(bool isUserKilledApp, bool isTimedOut) {
  using enum SevenStreakEventState;
  // Losses are also reported for levels played outside a climb. They stop here, as does a second
  // report for a climb that has already ended.
  if (!IsClimbIn(Joined)) return;
  UpdateRemainingUserCount(false);
  SevenStreakSave::state = FinishedFail;
  // Steps are reported from 1. A player with 2 steps behind them fails mission 3 with 2 missions
  // completed.
  SendMissionEvent(SevenStreakSave::currentIndex + 1, MissionStatus::fail, SevenStreakSave::currentIndex);

  const DateTime now = TimeManager::GetUtcTime();
  // A climb that ran out of time has no wait: its next start becomes now, so on an event day it
  // stays FinishedFail only until the next timer tick makes it joinable.
  std::chrono::seconds wait(isTimedOut ? 0 : SevenStreakSettings::SevenStreakEventNextEventWaitSeconds);
  // After a kill, the wait counts from the start of the level that was left.
  if (const auto elapsed = now - SevenStreakSave::lastGamePlayEnterUTCDateTime;
      isUserKilledApp && elapsed.count() > 0) {
    Log::Info("Play has killed the app and {} seconds has passed for Seven Streak event !",
              std::chrono::duration_cast<std::chrono::seconds>(elapsed).count());
    // With a wait of 3600 s, a level entered 600 s ago leaves 3000 s. One entered 4000 s ago gives
    // -400, and on an event day the next climb can be joined at once.
    wait = std::chrono::duration_cast<std::chrono::seconds>(wait - elapsed);
  }

  if (wait.count() < 0 && IsEventDay(now))
    SevenStreakSave::state = AvailableForJoining;
  else if (IsEventDay(now + wait))
    SevenStreakSave::nextEventStartDateUTCTime = now + wait;
  else
    SevenStreakSave::state = NotAvailable;
  DataUpdated();
  SevenStreakSave::Save();
}

void SevenStreakEventManager::SendMissionEvent(int missionId, MissionStatus status, int claimedMissions) {
  // The period's start is not stored; it is taken as one day before its end.
  TallymetricEventHelper::SendGameEventEvent(SevenStreakSave::lastJointEventId, GameEventType::seven_streak_event,
                                             SevenStreakSave::eventJoinCount, GameEventJoinType::free, missionId,
                                             status, "win_streak", SevenStreakEventConstants::TotalStageCount,
                                             claimedMissions, SevenStreakSave::endDateUTCTime - std::chrono::days(1));
}

void SevenStreakEventManager::PopulateRandomOtherPlayerInfos() {
  Log::Info("PopulateRandomOtherPlayerInfos are called !");
  // The named players are only a part of the crowd. They are saved, so the same names and avatars
  // return each time the popup opens during a climb. Those who draw no team keep the default
  // TeamLogo.
  SevenStreakSave::otherPlayerInfos.assign(NamedPlayerCount, {});
  for (SevenStreakPlayerInfo& player : SevenStreakSave::otherPlayerInfos) {
    if (Engine::Random().Range(0, 100) < TeamPercent) player.TeamLogo = DrawOneOf(TeamManager::GetTeamLogoKeys());
    player.HasPremium = Engine::Random().Range(0, 100) < PremiumPercent;
    player.PlayerName = Brivanta::Utility::GenericUtilities::BotManager::GetRandomBotName();
    player.ProfileFrameBorderSpriteIndex = DrawBorderKey();
    player.ProfileFrameNoTeamInnerSpriteIndex = DrawInnerColorIndex();
  }
  SevenStreakSave::Save();
}

// A list without any colour comes from a save that was written before the avatars had colours.
const std::vector<SevenStreakPlayerInfo>& SevenStreakEventManager::GetOtherPlayerInfos() {
  // all_of is also true for an empty list, so a save without players is filled here too. One
  // colour index other than 0 is enough to keep the list.
  if (std::ranges::all_of(SevenStreakSave::otherPlayerInfos,
                          [](const auto& player) { return player.ProfileFrameNoTeamInnerSpriteIndex == 0; }))
    PopulateRandomOtherPlayerInfos();
  return SevenStreakSave::otherPlayerInfos;
}

int SevenStreakEventManager::GetMyPlayerProfileFrameOuterSpriteIndex() {
  int& index = SevenStreakSave::ProfileFrameOuterSpriteIndex;
  if (index == -1) index = DrawBorderKey();
  SevenStreakSave::Save();
  return index;
}

int SevenStreakEventManager::GetMyPlayerProfileFrameNoTeamInnerSpriteIndex() {
  int& index = SevenStreakSave::ProfileFrameNoTeamInnerSpriteIndex;
  if (index == -1) index = DrawInnerColorIndex();
  SevenStreakSave::Save();
  return index;
}

// The preview depends only on the event being active. After a won climb the button stays for the
// rest of that session, until another level is entered or focus returns late enough. Otherwise it
// is hidden while there is nothing to join, play or wait for.
bool SevenStreakEventManager::CanShowInMainMenu(EventButtonShowType eventButtonShowType) {
  using enum SevenStreakEventState;
  if (!SevenStreakSettings::SevenStreakEventActive) return false;
  if (eventButtonShowType == EventButtonShowType::Foreshadow) return true;
  if (IsClimbIn(FinishedSuccess))
    return SessionHelperSave::SessionCount == SevenStreakSave::successSessionId && !_hasEnteredGameplayAfterSuccess &&
           !_hasFocusChangedAfterSuccess;
  return !IsClimbIn(Locked) && !IsClimbIn(NotAvailable);
}

bool SevenStreakEventManager::WillMakeActionAfterMenuRewards() {
  return EventSystemController::EventSystemState() != EventSystemState::LevelEndLose && CanShowAutoPopup();
}

// Offers the popup once per UTC date, not once per 24 hours: shown at 23:50, it may come again at
// 00:10. JoinEvent stores the same date, so a join also uses up that day's popup.
bool SevenStreakEventManager::CanShowAutoPopup() const {
  const auto dayOf = [](DateTime date) { return std::chrono::floor<std::chrono::days>(date); };
  return SevenStreakSettings::SevenStreakEventActive && SevenStreakSettings::SevenStreakEventAutoPopup &&
         IsClimbIn(SevenStreakEventState::AvailableForJoining) &&
         dayOf(TimeManager::GetUtcTime()) != dayOf(SevenStreakSave::eventAutoPopupDisplayedDateUTCTime);
}

void SevenStreakEventManager::ShowAutoPopup() {
  SevenStreakSave::eventAutoPopupDisplayedDateUTCTime = TimeManager::GetUtcTime();
  ShowJoinPopup(SevenStreakEventInfoPopupType::Default);
  SevenStreakSave::Save();
}

std::optional<EventPopup> SevenStreakEventManager::GetPopupNameIfWillShowUIAfterLevelCompleteAndBeforeMenuRewards() {
  // Skipping a connect-items level from its start popup returns to the menu without a level in between.
  if (!std::exchange(_hasEarnProgressInLastGamePlay, false)) return {};
  return EventPopup(EventPopupName,
                    std::make_shared<SevenStreakEventPopupProperties>(SevenStreakEventPopupAnimationState::Progress));
}

std::optional<EventPopup> SevenStreakEventManager::WillShowUIAfterGameFailAndBeforeMenuShown() {
  // The order matters: the exchange runs only if the level began in a climb, so a loss outside one
  // does not use up the single showing. JoinEvent clears the flag for the next climb.
  if (!_isInEventBeforeGamePlay || std::exchange(_isFailedEventUIDisplayed, true)) return {};
  return EventPopup(EventPopupName,
                    std::make_shared<SevenStreakEventPopupProperties>(SevenStreakEventPopupAnimationState::Lose));
}

void SevenStreakEventManager::ShowPopup(SevenStreakEventPopupAnimationState animation) {
  Signals::Get<RequestShowPopup>().Dispatch(EventPopupName,
                                            std::make_shared<SevenStreakEventPopupProperties>(animation));
}

void SevenStreakEventManager::ShowJoinPopup(SevenStreakEventInfoPopupType type) {
  Signals::Get<RequestShowPopup>().Dispatch(JoinPopupName, std::make_shared<SevenStreakEventInfoPopupProperties>(type));
}
