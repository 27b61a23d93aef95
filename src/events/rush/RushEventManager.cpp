/*
 * Moves the saved race through AvailableForJoining, Joined and Finished, and back to the first
 * when tries and event days allow. Loading brings a stored race up to date, a join creates the
 * bots and starts a one-second timer, won levels add points, and FinishRace ends the run. Claims
 * and automatic popups then lead to the prize and to CheckForNextRushEvent. The state lives in
 * RushRace() and RushSave, which the popup reads too, while its requests arrive here mostly as
 * signals. The handlers for joining, claiming and the next race therefore test the state
 * themselves and do nothing when it does not fit.
 */
#include "events/rush/RushEventManager.h"

#include <algorithm>

#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/data/EnumWords.h"
#include "engine/device/DebugOption.h"
#include "events/framework/EventSystemRemoteConfigs.h"
#include "events/rush/RushEventRemoteSettings.h"
#include "foundation/economy/CappedSum.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/profiles/BotName.h"
#include "foundation/signals/EventSignals.h"
#include "foundation/signals/MainMenuSignals.h"
#include "meta/rewards/EventLives.h"
#include "meta/rewards/RewardGrants.h"
#include "meta/rewards/floating/FloatingRewardSource.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/util/TimeManager.h"
#include "sdk/core/util/UserUtils.h"
#include "social/teams/TeamManager.h"
#include "ui/menu/pager/MenuBlock.h"

ENGINE_COMPONENT(RushEventManager);

namespace {

using RushSave = RushEventSaveData;
using RushSettings = RushEventRemoteSettings;

// A locked event is in no state at all: the record starts as AvailableForJoining by default, so
// the state alone would let a player join before the unlock.
bool IsRushIn(RushEventState state) { return RushSave::isRushEventUnlocked && RushRace().rushEventState == state; }

// The first daily reset after the player joined.
DateTime RushTriesResetTime() {
  // With a reset at 12:00, a join on the 10th at 15:00 first gives the 10th at 12:00, which is
  // before the join, so a day is added and the result is the 11th at 12:00. A join at 09:00 gives
  // 12:00 of the same day.
  const DateTime joined = RushRace().rushEventJointDateTime;
  const DateTime reset =
      std::chrono::floor<std::chrono::days>(joined) +
      EventUtils::ParseHoursAndMinutes(RushSettings::RushEventResetTime, RushSettings::DefaultResetTime);
  return reset < joined ? reset + std::chrono::days(1) : reset;
}

// The key passed to Once joins the claim id and the action, so the lives and the prize of one race
// have different keys, and the same action in another race has its own.
DiffInfo RushReason(const std::string& race, DiffReasonAction action) {
  return DiffInfo{DiffReason::rush_event, action}.Once(Format("{}/{}", race, Engine::EnumName(action)));
}

// The rewards are saved before the bundle is shown, so the grant does not depend on onShown being
// reached.
void GrantRushRewards(const std::string& race, const MenuRewardsDatas& rewards, DiffReasonAction action,
                      MenuRewardsAcquireType presentation, const std::string& title, const Action<>& onShown) {
  Game::Common::Utils::SaveRewards(rewards, true, RushReason(race, action), true);
  ShowBundle(rewards, {presentation, title, "", true, true}, onShown);
}

// A race without an entry for the player counts as a gain of 0.
int LastRushGain() {
  const auto& player = RushRace().rushEventMyPlayerInformation;
  return player ? player->GetLastGain() : 0;
}

const FloatingRewardSource RushRewardSource(
    MenuRewardsType::RushEventProgress,
    {.CanPlayEarnAnimationAfterLevelFinished = &RushEventManager::HasEarnAnimation, .LastLevelGain = &LastRushGain});

// Text that is not a whole number throws. A valid number goes through the same scoring call as a
// won level and has no effect unless a race is running.
const auto RushScoreOption =
    Engine::DebugOption::Command("Events", "rush-score", "POINTS", [](const std::string& text) {
      const std::optional<int> points = EventUtils::ParseWholeNumber(text);
      if (!points) throw std::runtime_error("rush-score needs a number");
      RushEventManager::DebugMethod_IncreaseMyPlayerScore(*points);
    });

}  // namespace

void RushEventManager::OnCreated() {
  OfflineBaseEventManager::OnCreated();
  // Only the object accepted by IsInstance registers itself, otherwise a second copy would handle
  // each signal again.
  if (!IsInstance()) return;
  BannerEvents::RegisterJoinEvent(KnotwellEventType::RushEvent, *this);
  BannerEvents::RegisterLeaderboard(*this);
  Signals::Get<LevelChanged>().AddListener(this, &RushEventManager::CheckForRushEventUnlock);
  Signals::Get<LevelLoaded>().AddListener(this, &RushEventManager::OnLevelLoaded);
  Signals::Get<RushEventJoinRequested>().AddListener(this, &RushEventManager::OnJoinRequested);
  Signals::Get<RushEventClaimRewards>().AddListener(this, &RushEventManager::OnClaimRewards);
  Signals::Get<RushEventFinishedObserved>().AddListener(this, &RushEventManager::CheckForNextRushEvent);
  Signals::Get<RushEventJoinPopupClosedAfterJoin>().AddListener(this, [] {
    RushRace().isRushEventJoinPopupClosed = true;
    RushSave::Save();
  });
}

// The unlock check runs first because IsRushIn is false for a locked event. The clock is corrected
// before the branches, since they compare the end of the race with the current time.
void RushEventManager::OnLoadingCompleted() {
  CheckForRushEventUnlock();
  RushEventInformationData& race = RushRace();
  race.CatchUpWithClock();
  if (IsRushIn(RushEventState::Finished)) {
    CheckForSendingRushEventDataEvent();
    if (!race.CanPlayerGetRewards() && race.isFinishedStateObservedFromUser) CheckForNextRushEvent();
  } else if (IsRushIn(RushEventState::Joined)) {
    race.isRushEventJoinPopupClosed = true;
    // This can move the end into the past, so it has to come before the test that chooses between
    // finishing the race and starting its timer.
    LimitDuration();
    race.IsRushEventEndDateTimePassed() ? FinishRace() : StartTimer();
  } else if (IsRushIn(RushEventState::AvailableForJoining) && !CheckForDaySuitabilityForRushEvent()) {
    // The event days ended before the player joined.
    race.rushEventState = RushEventState::Finished;
    // A race that was never joined ranks the player first, so it is marked as claimed to keep it
    // from offering a prize.
    race.SetRewardClaimed();
    // With no tries left, CheckForNextRushEvent has to pass the daily reset before it opens
    // another race, and it fills the tries again at that point.
    RushSave::remainingTryCount = 0;
    // Nobody took part, so the finished report is marked as sent and is skipped.
    RushSave::isRushEventFinishedDataEventSent = true;
  }
  RushSave::Save();
}

// The setting may have been mistyped when the player joined. The race and its lives end no later than it allows now.
void RushEventManager::LimitDuration() {
  using std::chrono::minutes, std::chrono::seconds;
  RushEventInformationData& race = RushRace();
  // Both times are copied before the record changes, because the lives are described by the old
  // length. With a setting of 3600 seconds, a race saved as two hours long now ends one hour after
  // its start, the lives are built with 120 minutes and Limit receives 60. A shorter race keeps
  // its end.
  const DateTime start = race.rushEventJointDateTime, end = race.rushEventEndDateTime;
  race.rushEventEndDateTime = std::min(end, start + seconds(RushSettings::RushEventDurationSeconds));
  EventLives lives{start, CappedSum(0, std::chrono::duration_cast<minutes>(end - start).count())};
  lives.Limit(RushSettings::RushEventDurationSeconds / 60,
              RushReason(race.claimId, DiffReasonAction::rush_event_start));
}

// Runs at loading and on each level change. The day check stands last because it may write the
// save, so here it is reached only by a locked player whose level is high enough.
void RushEventManager::CheckForRushEventUnlock() {
  if (RushSave::isRushEventUnlocked || GlobalSaveData::Level() < RushSettings::RushEventUnlockLevel ||
      !CheckForDaySuitabilityForRushEvent())
    return;
  RushSave::isRushEventUnlocked = true;
  RushSave::remainingTryCount = RushSettings::RushEventTryCount;
  RushSave::Save();
  Signals::Get<RushEventUnlocked>().Dispatch();
}

// The id is built from the finish date of the period, so it stays the same through all its days.
// The exchange stores the new id and returns the old one, and the save is written only when they
// differ. Without a finish date the last id stays.
bool RushEventManager::CheckForDaySuitabilityForRushEvent() {
  const EventDays& days = _activeDays.Of(RushSettings::RushEventActiveDays);
  if (const auto finish = EventUtils::GetEventFinishDate(days))
    if (const int id = CreateUniqueIDFromDateTime(*finish); std::exchange(RushSave::currentEventID, id) != id)
      RushSave::Save();
  return EventUtils::CheckForDaySuitabilityForEvent(days);
}

int RushEventManager::CreateUniqueIDFromDateTime(DateTime date) {
  const std::chrono::year_month_day day(std::chrono::floor<std::chrono::days>(date));
  return static_cast<int>(day.year()) * 10 +
         static_cast<int>(static_cast<unsigned>(day.month()) * 100 + static_cast<unsigned>(day.day()));
}

// Opens the next race only when the last one is finished and holds no prize to collect, so
// resetting the record cannot discard a win.
void RushEventManager::CheckForNextRushEvent() {
  if (!IsRushIn(RushEventState::Finished) || RushRace().CanPlayerGetRewards()) return;
  // Saved even if no race opens below: the popup sets isFinishedStateObservedFromUser just before
  // its signal leads here and does not save it itself.
  RushSave::Save();
  if (!CheckForDaySuitabilityForRushEvent()) return;
  // Each join takes one try. With a count of 2, the second join leaves 0, and after that race the
  // player waits until the time is later than the reset; at the exact moment of the reset the
  // answer is still no.
  if (RushSave::remainingTryCount < 1) {
    RushRace().CatchUpWithClock();
    if (TimeManager::GetUtcTime() <= RushTriesResetTime()) return;
    RushSave::remainingTryCount = RushSettings::RushEventTryCount;
  }
  RushRace().ResetData();
  Signals::Get<RushEventDataUpdated>().Dispatch();
}

void RushEventManager::OnJoinRequested() {
  // A repeated request finds the state already Joined and stops here, so it takes no second try
  // and grants no second set of lives.
  if (!IsRushIn(RushEventState::AvailableForJoining)) return;
  // The new race is set up before the grant, because the claimId used below has to belong to it
  // and not to the race before.
  OnRushEventJoined();
  // The setting is in seconds and the lives are in minutes: 5400 becomes 90, and a remainder below
  // a minute is dropped.
  const auto lives =
      std::make_shared<HudRewardData>(MenuRewardsType::UnlimitedHealth, RushSettings::RushEventDurationSeconds / 60);
  // The block starts here, when the lambda is created, and is released when the lives have been
  // shown. The race popup follows with zero scores, unless the player is in a level by then.
  const auto showRace = [block = MenuBlock::Begin(MainMenuScrollBlockReasons::RushEventJoin)] {
    block->Set(false);
    if (GameStatus::CurrentGameState != GameState::Gameplay) ShowPopup(true);
  };
  GrantRushRewards(RushRace().claimId, {lives}, DiffReasonAction::rush_event_start, MenuRewardsAcquireType::Default,
                   blasterRushStartedLocalizedString, {this, showRace});
}

void RushEventManager::OnRushEventJoined() {
  EventUtils::ChangeHasJointEventValue(KnotwellEventType::RushEvent, true);
  // Clears the marks of the last race, so the new one can send its finished report and show its
  // result popup once.
  RushSave::isRushEventFinishedDataEventSent = false;
  RushSave::IsAutoSuccessPopupShownForCurrentEvent = RushSave::IsAutoFailPopupShownForCurrentEvent = false;
  ++RushSave::joinCount;
  --RushSave::remainingTryCount;

  RushEventPlayerInformation player;
  player.playerId = UserUtils::UserId();
  player.playerName = GlobalSaveData::Username();
  player.playerTeamName = "MyTeam";
  // ResetData keeps the player's entry, so a new one without points is handed to Initialize
  // together with the new bots.
  RushRace().ResetData();
  RushRace().Initialize(
      TimeManager::GetUtcTime(), RushEventState::Joined, RushSettings::RushEventDurationSeconds, player,
      CreateAndGetRushEventBotPlayerInformations(),
      {PieceType::Bomb, PieceType::RocketHorizontal, PieceType::RocketVertical, PieceType::ColorBlasterBlue});
  // The joined race is saved before the report and the timer, whose first step already notifies
  // the views.
  RushSave::Save();
  TallymetricEventHelper::SendEventJoinEvent(0, GameEventJoinType::normal, GameEventType::rush_event);
  StartTimer();
}

// Builds one bot of each kind in a fixed order. The reference to the new bot stays valid through
// the loop body, as the vector grows only at the start of a pass.
std::vector<RushEventRaceBotPlayerInformation> RushEventManager::CreateAndGetRushEventBotPlayerInformations() {
  using enum RushEventRaceBotType;
  std::vector<RushEventRaceBotPlayerInformation> bots;
  for (const RushEventRaceBotType type : {Winner, Runner, Boomer, Loser}) {
    RushEventRaceBotPlayerInformation& bot = bots.emplace_back();
    bot.playerId = "00000000-0000-0000-0000-000000000000";
    const auto isTaken = [&] {
      // The new bot is already the last element, so the search stops before it; otherwise it would
      // find its own name and call it taken.
      return std::any_of(bots.begin(), bots.end() - 1,
                         [&](const auto& other) { return other.playerName == bot.playerName; });
    };
    int tries = 0;
    // Draws a name up to 20 times. If the twentieth is taken as well it is kept, so duplicates are
    // possible but the loop ends.
    do bot.playerName = Game::Common::Utils::GetBotName();
    while (isTaken() && ++tries < 20);
    bot.playerTeamName = Format("Team {}", bots.size());
    bot.rushEventRaceBotType = type;
    // The kind must be set first, because the range of the start points depends on it.
    bot.startPoint = bot.GetRaceBotStartPoint();
  }
  return bots;
}

void RushEventManager::StartTimer() {
  // The previous routine is stopped so that two timers never run for one record.
  _timer.Stop();
  _timer = StartRoutine([]() -> Engine::Task<> {
    // The views are told at once and then every second. RushRace() is read anew in each pass, so a
    // record replaced in the meantime is followed too.
    do {
      Engine::Guarded([] { Signals::Get<RushEventDataUpdated>().Dispatch(); });
      co_await Engine::Seconds(1);
      RushRace().CatchUpWithClock();
    } while (!RushRace().IsRushEventEndDateTimePassed());
    if (IsRushEventActive()) FinishRace();  // a restored save may hold another race by now
  });
}

// Reached from the timer or from loading, for a joined race whose time is up. The state changes
// first, because the report and the views read the result from it.
void RushEventManager::FinishRace() {
  RushRace().rushEventState = RushEventState::Finished;
  RushSave::Save();
  CheckForSendingRushEventDataEvent();
  Signals::Get<RushEventDataUpdated>().Dispatch();
}

// Scoring is set up only when the race is already running as the level loads. A level that began
// before the join has no _levelScore and adds nothing when it is won.
void RushEventManager::OnLevelLoaded() {
  EndLevelScore();
  _hasEarnPointsInLastPlayedGame = false;
  if (IsRushIn(RushEventState::Joined)) _levelScore.emplace();
}

void RushEventManager::OnLevelFinished(bool isSuccess) {
  _hasEarnPointsInLastPlayedGame = false;
  // The state is tested again because the race may have ended during the level; its points are
  // then dropped.
  if (isSuccess && _levelScore && IsRushIn(RushEventState::Joined)) {
    RushRace().IncreaseMyPlayerPoint(_levelScore->Points());
    RushSave::Save();
    _hasEarnPointsInLastPlayedGame = _levelScore->HasScored();
  }
  // Has to come last, as Points and HasScored are read from the object it destroys. Lost levels
  // end here without adding anything.
  EndLevelScore();
}

void RushEventManager::EndLevelScore() {
  // The counters are stopped before their owner goes away. Calling this with no score is allowed.
  if (_levelScore) _levelScore->StopCounters();
  _levelScore.reset();
}

// The claim is marked and saved before the prize is granted, so a second signal fails the first
// test. CheckForNextRushEvent may reset the record and therefore runs after the report and the
// grant, which still read the join time and the claimId.
void RushEventManager::OnClaimRewards() {
  if (!RushRace().CanPlayerGetRewards()) return;
  RushRace().SetRewardClaimed();
  RushSave::Save();
  SendRushEventDataEvent(MissionStatus::claimed, 1);
  GrantPrize(RushRace().claimId);
  CheckForNextRushEvent();
  Signals::Get<RequestRushEventButtonUpdateView>().Dispatch();
}

// The race is passed in because it is either the current one or an earlier win that
// FindWaitingPrize returned. When the bundle has been shown, OnAutoUIDismissed lets the menu
// sequence go on.
void RushEventManager::GrantPrize(const std::string& race) {
  GrantRushRewards(race, Game::Common::Utils::GetMenuRewardsDatas(RushSettings::Rewards(), false),
                   DiffReasonAction::event_earn, GetEventMenuRewardType(1), blasterRushRewardTextTerm,
                   {this, &RushEventManager::OnAutoUIDismissed});
}

MenuRewardsAcquireType RushEventManager::GetEventMenuRewardType(int userRank) {
  return userRank == 1 ? MenuRewardsAcquireType::ChestGold : MenuRewardsAcquireType::Default;
}

void RushEventManager::SendRushEventDataEvent(MissionStatus missionStatus, int claimedMissions) {
  TallymetricEventHelper::SendGameEventEvent(0, GameEventType::rush_event, std::max(RushSave::joinCount, 1),
                                             GameEventJoinType::normal, 1, missionStatus, "leaderboard", 1,
                                             claimedMissions, RushRace().rushEventJointDateTime);
}

// The exchange tests and sets the mark in one step, so FinishRace and a later loading do not both
// report the same race. A win reports 1 here and is reported again as claimed by OnClaimRewards.
void RushEventManager::CheckForSendingRushEventDataEvent() {
  if (std::exchange(RushSave::isRushEventFinishedDataEventSent, true)) return;
  SendRushEventDataEvent(MissionStatus::finished, RushRace().CanPlayerGetRewards() ? 1 : 0);
}

// Halved, a result falls below the priorities that the cap on popups holds back.
float RushEventManager::GetEventPriority() {
  // A waiting prize counts as a result even while a newer race is open or running. A base priority
  // of 10 would give 5.
  const bool isResult = RushRace().rushEventState == RushEventState::Finished || !RushSave::FindWaitingPrize().empty();
  return GetBaseEventPriority() / (isResult ? 2.0f : 1.0f);
}

bool RushEventManager::WillMakeActionAfterMenuRewards() {
  return EventSystemController::EventSystemState() != EventSystemState::LevelEndLose && CanShowAutoPopup();
}

bool RushEventManager::CanShowAutoPopup() const {
  // A waiting prize passes whatever the state of the current race and the popup settings are.
  if (!RushSave::FindWaitingPrize().empty()) return true;
  const AutoPopKinds pops(EventSystemRemoteConfigs::RushEventAutoPopType);
  // The invitation pops up once per session at most. With a limit of 3, the counts 0, 1 and 2 pass
  // and 3 does not, but the count is ignored when the ids differ, since it then belongs to another
  // period. A player without a username gets it only until the tutorial has been shown.
  if (IsRushIn(RushEventState::AvailableForJoining))
    return pops.Join && !_hasShownAutoJoinPopupForThisSession &&
           (GlobalSaveData::_usernameSet || !RushSave::isAutoPopupTutorialShownBefore) &&
           (RushSave::currentEventID != RushSave::lastEventID ||
            RushSave::AutoJoinPopupShowCountForCurrentEventID <
                EventSystemRemoteConfigs::EventsAutoPopCountForEachState);
  if (!IsRushIn(RushEventState::Finished)) return false;
  // A lost race and a won race have separate settings and marks, so each result pops up once.
  if (RushRace().GetMyPlayerRank() != 1) return pops.Fail && !RushSave::IsAutoFailPopupShownForCurrentEvent;
  return pops.Success && RushRace().CanPlayerGetRewards() && !RushSave::IsAutoSuccessPopupShownForCurrentEvent;
}

void RushEventManager::ShowAutoPopup() {
  HasAutoUIAnimationMenuRewardSequence = false;
  RushSave::Save();
  // A waiting prize replaces the popup in this call; the state of the current race is left for a
  // later one.
  if (const std::string race = RushSave::FindWaitingPrize(); !race.empty()) {
    HasAutoUIAnimationMenuRewardSequence = RushSave::WonRaces[race] = true;
    return GrantPrize(race);
  }
  switch (RushRace().rushEventState) {
    case RushEventState::AvailableForJoining:
      // Comes before the increment, because CanShowAutoPopup relies on the count only while both
      // ids are equal.
      RushSave::FollowCurrentEventID();
      ++RushSave::AutoJoinPopupShowCountForCurrentEventID;
      _hasShownAutoJoinPopupForThisSession = true;
      // The first invitation starts the tutorial in place of the popup; later ones open the popup
      // directly.
      if (std::exchange(RushSave::isAutoPopupTutorialShownBefore, true)) return ShowPopup();
      return Signals::Get<RequestStartRushEventTutorial>().Dispatch();
    case RushEventState::Finished:
      if (RushRace().GetMyPlayerRank() == 1)
        HasAutoUIAnimationMenuRewardSequence = RushSave::IsAutoSuccessPopupShownForCurrentEvent = true;
      else
        RushSave::IsAutoFailPopupShownForCurrentEvent = true;
      return ShowPopup();
    case RushEventState::Joined: return;
  }
}

// The foreshadowing button depends on the event days alone. The normal one outlives the race: it
// stays until a won prize is claimed and the result has been seen.
bool RushEventManager::CanShowInMainMenu(EventButtonShowType eventButtonShowType) {
  if (eventButtonShowType == EventButtonShowType::Foreshadow) return CheckForDaySuitabilityForRushEvent();
  const RushEventInformationData& race = RushRace();
  return RushSave::isRushEventUnlocked && (race.rushEventState != RushEventState::Finished ||
                                           race.CanPlayerGetRewards() || !race.isFinishedStateObservedFromUser);
}

void RushEventManager::ShowPopup(bool displayZeroScore, RushEventInfoPopupType type) {
  Signals::Get<RequestShowRushEventPopup>().Dispatch(
      std::make_shared<RushEventPopupProperties>(displayZeroScore, type));
}

void RushEventManager::AskForUsernameAndShowPopup() {
  Signals::Get<RequestUsernamePopup>().Dispatch([] { ShowPopup(); }, false, false, true);
}

// Only once the popup really opens: the player may decline to give a name.
void RushEventManager::OnBannerClicked() {
  const auto showPopup = [this] {
    ShowPopup();
    // CloseButtonClicked of the popup reads this to return to the level start popup, and
    // On_UIClose clears it.
    ShouldOpenLevelStartPopupAfter = true;
  };
  Signals::Get<RequestUsernamePopup>().Dispatch({this, showPopup}, false, false, true);
  TallymetricEventHelper::SendClickEvent(GameScreenNames::LevelStartPopupBanner,
                                         ClickButtonNames::RushEventLeaderboard);
}

std::vector<BannerLeaderboardPlayerData> RushEventManager::GetPlayerDatas() {
  std::vector<BannerLeaderboardPlayerData> rows;
  for (const RushEventPlayerInformation* player : RushRace().GetAllPlayers()) {
    BannerLeaderboardPlayerData& row = rows.emplace_back();
    row.playerName = RushRace().GetShownName(*player);
    row.playerScore = player->GetPlayerPoint();
    // The entries come best first and the row is already added, so the size is its rank: 1 for the
    // first, 5 for the last of five.
    row.playerRank = static_cast<int>(rows.size());
    row.isPlayer = RushRace().IsMyPlayer(*player);
    if (row.isPlayer) row.teamLogo = TeamManager::GetMyTeamLogo();
  }
  return rows;
}

bool RushEventManager::CanShowInBannerJoinEventPanel() { return IsRushIn(RushEventState::AvailableForJoining); }

void RushEventManager::OnJoinButtonClicked(const Action<>& onComplete) {
  // A player who has opened the popup before joins at once. Others see it first and join from
  // there, and onComplete is not called for them.
  if (RushSave::isPopupOpenedBefore) {
    OnJoinRequested();
    onComplete();
  } else {
    ShowPopup(true);
  }
  TallymetricEventHelper::SendClickEvent(GameScreenNames::LevelStartPopupBanner, ClickButtonNames::RushEventJoin);
}

void RushEventManager::DebugMethod_IncreaseMyPlayerScore(int amount) {
  if (!IsRushIn(RushEventState::Joined)) return;
  RushRace().IncreaseMyPlayerPoint(amount);
  RushSave::Save();
}

void RushEventManager::DebugMethod_ShortenRace(std::chrono::microseconds by) {
  // Only the end moves; a running timer notices an expired race at its next one-second step.
  if (IsRushIn(RushEventState::Joined)) RushRace().rushEventEndDateTime -= by;
}
