/*
 * Keeps the player's side of the badge race in step with the backend. Won levels raise a local
 * badge score that is shown at once and then sent, and leaderboard answers pass through Apply,
 * which merges that local score into them and stores the result. What the menu, banner and popups
 * may show is worked out from the stored answer, the clock and a few session flags. Joining runs
 * in a fixed order: the join request, a fresh leaderboard, BeginRace, the join reward and then the
 * race popup. IsJoinRewardOwed is saved so that this order can resume after a restart.
 */
#include "events/races/BadgeRaceEventManager.h"

#include "analytics/TallymetricEventHelper.h"
#include "board/level/LevelManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/data/Bytes.h"
#include "engine/data/DateText.h"
#include "engine/data/Hash.h"
#include "engine/data/Record.h"
#include "engine/objects/EverySecond.h"
#include "events/framework/EventSystemRemoteConfigs.h"
#include "events/framework/EventSystemSaveData.h"
#include "foundation/economy/CappedSum.h"
#include "foundation/economy/RankRewards.h"
#include "foundation/records/BackendRecords.h"
#include "foundation/signals/OnlineEventSignals.h"
#include "meta/rewards/DoubleRewardsManager.h"
#include "meta/rewards/RewardGrants.h"
#include "meta/rewards/floating/FloatingRewardSource.h"
#include "sdk/backend/BackendServiceManager.h"
#include "sdk/core/util/TimeManager.h"
#include "sdk/core/util/UserUtils.h"

ENGINE_COMPONENT(BadgeRaceEventManager);

using Game::Common::BackendStatusMessage;
using Game::Common::IsAccepted;
using BadgeSave = BadgeRaceEventSaveData;
using BadgeSettings = BadgeRaceEventRemoteSettings;

namespace {

// Stands for "not in the list", and is large enough to sort behind real ranks in a plain
// comparison.
constexpr int Unranked = 999999;
constexpr std::size_t BadgeRowsOfBanner = 5;

// All requests of the race share one mutation and differ in the action text. $badge is nullable in
// the query, so actions without a score simply leave it out of extra.
template <class T, class F>
void SendBadgeRaceAction(const Tracked* owner, const char* action, const BackendServiceManager::Variables& extra,
                         F onAnswer) {
  BackendServiceManager::Variables variables{{"action", action}};
  variables.insert(variables.end(), extra.begin(), extra.end());
  MarketingSDK::BackendServiceManager().SendQueryForJson<T>(
      "badgeRaceAction",
      "mutation badgeRaceAction($action: String!, $badge: Int) { badgeRaceAction(action: $action, badge : $badge) }",
      Action<bool, T>(owner, onAnswer), variables, {.IsCancelableWhenInBackground = true});
}

bool IsOwn(const BadgeRaceEventUser& user) { return user.userID == UserUtils::UserId(); }

// Returns a reference into the list, so it names the player's row only until the list is sorted or
// resized. If the player is absent, the caller's spare record is returned, and writes to it leave
// the list untouched.
BadgeRaceEventUser& FindOwn(std::vector<BadgeRaceEventUser>& users, BadgeRaceEventUser& missing) {
  const auto own = std::find_if(users.begin(), users.end(), IsOwn);
  return own == users.end() ? missing : *own;
}

// Highest badge count first. The sort is stable, so players with equal badges keep the order they
// arrived in, and ranks taken from positions do not jump between calls.
void SortByBadges(std::vector<BadgeRaceEventUser>& users) {
  std::stable_sort(users.begin(), users.end(), [](auto& a, auto& b) { return a.badge > b.badge; });
}

// The claim name is read at the moment of the call, so BeginRace has to set JoinRewardClaim before
// the reward is given.
DiffInfo BadgeJoinReason() {
  return DiffInfo{DiffReason::badge_event, DiffReasonAction::badge_event_start}.Once(BadgeSave::JoinRewardClaim);
}

bool HasJoinedBadgeRace() { return EventSystemSaveData::GetHasJoined(KnotwellEventType::BadgeRaceEvent); }

const ClaimSource BadgeClaims(BadgeRaceEventManager::ClaimId, &BadgeRaceEventManager::GetReward,
                              &BadgeRaceEventManager::FindOutAboutReward);

// The gain comes from the same method that SendScore uses, so the amount reported here and the
// amount sent follow one formula.
const FloatingRewardSource BadgeRewardSource(
    MenuRewardsType::BadgeRaceEventProgress,
    {.CanPlayEarnAnimationAfterLevelFinished = &BadgeRaceEventManager::HasEarnAnimation,
     .LastLevelGain = &BadgeRaceEventManager::GetBadgeAmountForWinningLevel});

}  // namespace

void BadgeRaceEventManager::OnCreated() {
  OnlineBaseEventManager::OnCreated();
  // Only the registered instance goes on, so that a second one does not add another leaderboard or
  // listener.
  if (!IsInstance()) return;
  BannerEvents::RegisterLeaderboard(*this);
  Signals::Get<RequestFetchBadgeRaceEventLeaderboard>().AddListener(this, [this] { SendGetLeaderboard(true); });
}

void BadgeRaceEventManager::OnLoadingCompleted() {
  // A join reward still owed from an earlier run puts the session back into the just-joined state,
  // and the reward and popup steps then follow as usual.
  _hasJoinedBadgeRaceInThisSession = BadgeSave::IsJoinRewardOwed;
  // The setting is in seconds and the reward in whole minutes: 1800 / 60 gives 30.
  BadgeSave::JoinReward.Limit(BadgeSettings::BadgeRaceUnlimitedHealthDurationSeconds / 60, BadgeJoinReason());
  BadgeSave::Save();
  // Nobody sees the countdown at other times, and it would be saved each second.
  StartRoutine(Engine::EverySecond([this] {
    if (IsWaitingForResult()) BadgeSave::DecreaseWfrEtaRemainingSeconds();
  }));
  SendGetLeaderboard(false);
}

// Wins past the end of the list keep the last multiplier. With 1, 2, 4, 6, 10, no wins give 1,
// three give 6 and nine give 10. Multipliers() replaces an empty list by a single 1, without which
// the upper bound of the clamp would be -1.
int BadgeRaceEventManager::MultiplierAt(int wins) {
  const std::vector<int> multipliers = BadgeSettings::Multipliers();
  return multipliers[std::clamp<int>(wins, 0, static_cast<int>(multipliers.size()) - 1)];
}

// Depends on the current win streak, so the win has to be counted before this is called. If
// Doubled turns 3 badges into 6, a multiplier of 4 makes them 24.
int BadgeRaceEventManager::GetBadgeAmountForWinningLevel() {
  const int badges = PointsForLevel(LevelManager::LastWonLevelDifficulty());
  return DoubleRewardsManager::Doubled(badges) * GetWinStreakMultiplier();
}

void BadgeRaceEventManager::OnLevelFinished(bool isSuccess) { isSuccess ? SendScore(false) : EndWinStreak(); }

// The streak that was lost is kept as the previous count while the current one goes back to 0.
void BadgeRaceEventManager::EndWinStreak() {
  BadgeSave::PreviouslyShownMultiplierIndex = GetWinStreakMultiplier();
  BadgeSave::BadgeRaceEventPreviousWinStreakCount = std::exchange(WinStreakCount, 0);
  BadgeSave::Save();
}

// The win counts first, so that its badges have its own multiplier.
void BadgeRaceEventManager::SendScore(bool isFirstScoreOfJoin) {
  if (!HasJoinedBadgeRace()) return;
  // The post-increment stores the old count as the previous one: after two wins, a third leaves 2
  // there and 3 in the current count.
  BadgeSave::BadgeRaceEventPreviousWinStreakCount = WinStreakCount++;
  BadgeSave::Save();
  // While results are awaited, a win still lengthens the streak but brings no badges. The first
  // score of a join is exempt from this check.
  if (!isFirstScoreOfJoin && IsWaitingForResult()) return;
  const int badges = GetBadgeAmountForWinningLevel();
  // -1 means that no own score is known yet. Adding to it would invent one, so it stays until an
  // answer that says joined fills it in.
  if (_myPlayerCachedBadgeScore != -1) _myPlayerCachedBadgeScore = CappedSum(_myPlayerCachedBadgeScore, badges);
  ShowOwnBadges();
  RequestSendScoreToBackend(EventType(), badges);
}

void BadgeRaceEventManager::SendScoreToBackend(int amount, const Action<bool>& onComplete) {
  SendBadgeRaceAction<BackendStatusMessage>(this, "setBadge", {{"badge", amount}},
                                            [onComplete](bool isReceived, const BackendStatusMessage& answer) {
                                              onComplete(IsAccepted(isReceived, answer));
                                            });
}

// The callback runs after Apply, so _countedBadges is already up to date. It holds the backend's
// own number, without the badges that Apply adds for display. A failed fetch gives nullopt rather
// than 0.
void BadgeRaceEventManager::FetchScore(const Action<std::optional<int>>& onFetched) {
  SendGetLeaderboard(false, {this, [this, onFetched](bool isFetched) {
                               onFetched(isFetched ? std::optional(_countedBadges) : std::nullopt);
                             }});
}

// Badges are seen at once, before the backend has counted them.
void BadgeRaceEventManager::ShowOwnBadges() {
  // Without a current list there is no row to raise; prevLeaderboardUsers belongs to a finished
  // race and is left alone.
  if (_myPlayerCachedBadgeScore == -1 || !_badgeRaceEventInformation.leaderboardUsers) return;
  std::vector<BadgeRaceEventUser>& users = *_badgeRaceEventInformation.leaderboardUsers;
  for (BadgeRaceEventUser& user : users)
    if (IsOwn(user)) user.badge = _myPlayerCachedBadgeScore;
  SortByBadges(users);
  AnnounceUpdate();
}

void BadgeRaceEventManager::SendGetLeaderboard(bool fireEventDataChangedForSure, const Action<bool>& onComplete) {
  // The caller still gets its answer, a failure, without a request being sent.
  if (!BadgeSettings::BadgeRaceEventIsActive || GlobalSaveData::Level() == 1) return onComplete(false);
  using Answer = ::BadgeRaceEventInformation;
  // The request is numbered when the callback is built, before sending, so that _answers can tell
  // whether its answer still counts when it arrives.
  const auto onAnswer = [this, fireEventDataChangedForSure, onComplete, fetch = _answers.NextRequest()](
                            bool isReceived, const Answer& answer) {
    const bool isAccepted = IsAccepted(isReceived, answer);
    // An accepted answer that no longer counts is not applied, yet the caller is told of success
    // and reads the state stored by then.
    if (isAccepted && _answers.Counts(fetch)) Apply(answer, fireEventDataChangedForSure);
    onComplete(isAccepted);
  };
  SendBadgeRaceAction<Answer>(this, "leaderboard", {}, onAnswer);
}

// Takes the answer by value because it is changed before it is stored. The order matters: the
// backend's count is read first, then the saved scores are settled, then the own row is raised,
// and only then are the lists sorted.
void BadgeRaceEventManager::Apply(::BadgeRaceEventInformation answer, bool fireEventDataChangedForSure) {
  using Answer = ::BadgeRaceEventInformation;
  const Status before = UserStatus();
  // A finish time that was never set shows that no answer has been applied yet.
  const bool isFirst = _badgeRaceEventInformation.finishTime == DateTime();
  const bool isJoined = answer.userStatus == Status::joined;
  // The answer gives only the seconds left. Turned into a point in time, 90 seconds received at
  // 10:00:00 become 10:01:30, and the remaining time can be worked out later without asking again.
  answer.finishTime = TimeManager::GetUtcTime() + std::chrono::seconds(answer.remainingTime);
  BadgeRaceEventUser missing;
  BadgeRaceEventUser& own = answer.leaderboardUsers ? FindOwn(*answer.leaderboardUsers, missing) : missing;
  // Has to be read before own.badge is raised below, or badges that the backend has not counted
  // would pass for counted ones.
  _countedBadges = isJoined ? own.badge : 0;
  if (const int last = std::exchange(BadgeSave::LastEventID, answer.eventID); last != answer.eventID) {
    BadgeSave::Save();
    // Unsent badges belong to the race they were won in, so a change from one known race to
    // another drops them. If either ID is unknown, nothing proves that the race changed and the
    // score is kept.
    if (last != Answer::UnknownEvent && answer.eventID != Answer::UnknownEvent) {
      ResetScore(EventType());
      _myPlayerCachedBadgeScore = -1;
    }
  }
  if (isJoined) {
    BadgeSave::ResetWfrEtaRemainingSeconds();
  } else {
    _myPlayerCachedBadgeScore = -1;
    // Also done on the first answer, since the saved debt may come from a race that ended while
    // the game was closed. Its join reward is then no longer owed.
    if (before == Status::joined || isFirst) {  // The race that was joined is over.
      _hasJoinedBadgeRaceInThisSession = false;
      if (std::exchange(BadgeSave::IsJoinRewardOwed, false)) BadgeSave::Save();
    }
  }
  OnJoinStateReceived(EventType(), isJoined, _countedBadges);
  if (isJoined) {  // The badges that were not sent yet, or not counted yet, stay visible.
    // With 40 badges counted and 6 still unsent the row shows 46. If the cached score is already
    // 50, it stays at 50, so the shown number does not fall while the backend catches up.
    const int badges = CappedSum(own.badge, EventSystemSaveData::GetEarnedEventScore(EventType()));
    own.badge = _myPlayerCachedBadgeScore = std::max(_myPlayerCachedBadgeScore, badges);
  }
  // Sorting moves the rows, so the reference own must not be used from here on.
  if (answer.leaderboardUsers) SortByBadges(*answer.leaderboardUsers);
  SortByBadges(answer.prevLeaderboardUsers);
  if (answer.userStatus != before) Log::Info("Badge race: {}", answer.ToString());
  _badgeRaceEventInformation = std::move(answer);

  _eventTimer.Stop();
  // The timer is started afresh so that its next check uses the new status instead of finishing a
  // wait chosen for the old one.
  _eventTimer = StartRoutine(BadgeRaceEventTimerThread());
  // Comes after the answer is stored, because BeginRace reads its finish time and SendScore
  // changes its list.
  if (std::exchange(_hasJustJoined, false)) BeginRace();
  if (fireEventDataChangedForSure || UserStatus() != before) Signals::Get<BadgeRaceEventDataUpdated>().Dispatch();
  BackendAnswered();
}

void BadgeRaceEventManager::AnnounceUpdate() {
  Signals::Get<BadgeRaceEventDataUpdated>().Dispatch();
  DataUpdated();
}

// The level that led here is the first win of the race.
void BadgeRaceEventManager::BeginRace() {
  // Back to 0, so that the SendScore below makes this win number 1 of the new race.
  BadgeSave::BadgeRaceEventPreviousWinStreakCount = std::exchange(WinStreakCount, 0);
  BadgeSave::UpdateNonRewardedLeaderboardShownState(false);
  _isPopupShownAfterRewardGiven = _joinBadgeRaceRewardIsGiven = false;
  // Saved as owed until GiveJoinReward runs, which lets OnLoadingCompleted pick the reward up
  // after a restart.
  _hasJoinedBadgeRaceInThisSession = BadgeSave::IsJoinRewardOwed = true;
  // The finish time is computed from the moment an answer arrives and so differs by seconds
  // between devices. Rounding gives them one name: 11:59:58 and 12:00:03 both become 12:00.
  const DateTime end = std::chrono::round<std::chrono::hours>(_badgeRaceEventInformation.finishTime);
  BadgeSave::JoinRewardClaim = "badge_race_start/" + Engine::ToText(end);
  SendScore(true);
}

// Announces each second while the race runs, so that countdowns move, and every 11 seconds while a
// result or reward is pending. In other states it announces nothing but keeps checking each
// second.
Engine::Task<> BadgeRaceEventManager::BadgeRaceEventTimerThread() {
  for (;;) {
    const bool isPending =
        IsWaitingForResult() || IsRaceFinishedNotRewardAndResultNotShown() || UserStatus() == Status::rewarded;
    if (isPending || UserStatus() == Status::joined) Engine::Guarded([this] { AnnounceUpdate(); });
    co_await Engine::Seconds(isPending ? 11 : 1);
  }
}

// Rounds up, so 0.4 seconds left still count as 1, and 0 is reached only once the finish time has
// come. A time in the past gives 0, not a negative number.
int BadgeRaceEventManager::GetRemainingTimeInSeconds() const {
  const auto left = _badgeRaceEventInformation.finishTime - TimeManager::GetUtcTime();
  return std::max(static_cast<int>(std::chrono::ceil<std::chrono::seconds>(left).count()), 0);
}

// The rank is the place in the sorted list, counted from 1, so players with equal badges still
// have different ranks. When the current list is null, it is the rank in the previous race.
int BadgeRaceEventManager::GetMyPlayerRank() const {
  const std::vector<BadgeRaceEventUser>& users = _badgeRaceEventInformation.Users();
  const auto own = std::find_if(users.begin(), users.end(), IsOwn);
  return own == users.end() ? Unranked : static_cast<int>(own - users.begin()) + 1;
}

// Names a result by the rivals' IDs and badges, in list order. The player's own row is left out
// because its badges can be raised locally, which would change the name. The first 16 hex digits
// hold 8 bytes of the hash.
std::string BadgeRaceEventManager::NameOfResult() const {
  std::string rivals;
  for (const BadgeRaceEventUser& user : _badgeRaceEventInformation.Users())
    if (!IsOwn(user)) rivals += Format("{} {}\n", user.userID, user.badge);
  return Engine::ToHex(Engine::Sha256(rivals)).substr(0, 16);
}

bool BadgeRaceEventManager::IsPlayerRewarded() const {
  return !RewardsOfRank(_badgeRaceEventInformation.leaderboardRewards, GetMyPlayerRank()).empty();
}

// The local clock can end the race before the backend says so: a joined race with no time left
// counts as waiting too.
bool BadgeRaceEventManager::IsWaitingForResult() const {
  return HasJoinedBadgeRace() && (UserStatus() == Status::waitingForResult ||
                                  (UserStatus() == Status::joined && GetRemainingTimeInSeconds() < 1));
}

// After a race without a reward the status is "not joined" again, so the previous list and the
// saved flag are what tell an unseen result from no race at all.
bool BadgeRaceEventManager::IsRaceFinishedNotRewardAndResultNotShown() const {
  return UserStatus() == Status::notjoined && !BadgeSave::IsNonRewardedLeaderboardShown() &&
         !_badgeRaceEventInformation.prevLeaderboardUsers.empty();
}

bool BadgeRaceEventManager::HasNothingToShow() const {
  return UserStatus() == Status::levelNotEnough || UserStatus() == Status::closed ||
         (UserStatus() == Status::notjoined && !IsRaceFinishedNotRewardAndResultNotShown());
}

std::vector<BadgeRaceEventUser> BadgeRaceEventManager::GetTopPlayersAndMyPlayer() const {
  std::vector<BadgeRaceEventUser> users = _badgeRaceEventInformation.Users();
  const int rank = GetMyPlayerRank();
  if (users.size() <= BadgeRowsOfBanner) return users;
  // The last banner row goes to the player if they stand below it: at rank 8, the rows hold ranks
  // 1 to 4 and 8. The copy has to happen before the resize, which cuts off the player's original
  // row.
  if (rank != Unranked && rank > static_cast<int>(BadgeRowsOfBanner)) users[BadgeRowsOfBanner - 1] = users[rank - 1];
  users.resize(BadgeRowsOfBanner);
  return users;
}

void BadgeRaceEventManager::GetReward(const Action<ClaimAnswer>& onComplete) {
  SendBadgeRaceAction<BackendStatusMessage>(
      this, "getReward", {},
      [onComplete](bool, const BackendStatusMessage& answer) { onComplete(Game::Common::ReadVerdict(answer)); });
}

// Asks the leaderboard instead of claiming again. A status other than rewarded means the reward is
// no longer waiting and gives true; a failed fetch gives nullopt, as nothing was learned.
void BadgeRaceEventManager::FindOutAboutReward(const Action<ClaimAnswer>& onComplete) {
  SendGetLeaderboard(false, {this, [this, onComplete](bool isFetched) {
                               onComplete(isFetched ? ClaimAnswer(UserStatus() != Status::rewarded) : std::nullopt);
                             }});
}

float BadgeRaceEventManager::GetEventPriority() {
  return GetBaseEventPriority() * (UserStatus() == Status::rewarded ? 0.5f : 1.0f);
}

// The early returns settle four statuses. The last condition is left for players who are not
// joined, whose level is too low, or who wait for a result.
bool BadgeRaceEventManager::CanShowInMainMenu(EventButtonShowType type) {
  if (!BadgeSettings::BadgeRaceEventIsActive) return false;
  if (UserStatus() == Status::joined || UserStatus() == Status::rewarded) return true;
  if (UserStatus() == Status::await || UserStatus() == Status::closed) return false;
  return _hasJoinedBadgeRaceInThisSession || type == EventButtonShowType::Foreshadow || CanJoinBadgeRaceEvent() ||
         (MarketingSDK::IsConnectedToInternet() && GlobalSaveData::Level() == UnlockLevel()) ||
         IsRaceFinishedNotRewardAndResultNotShown() || IsWaitingForResult();
}

bool BadgeRaceEventManager::CanPlayEarnAnimationAfterLevelFinished() {
  return UserStatus() == Status::joined && !IsWaitingForResult();
}

// The backend may not have seen the new level yet. A race that is over stays "not joined" while its result can be seen.
bool BadgeRaceEventManager::CanJoinBadgeRaceEvent() const {
  if (!BadgeSettings::BadgeRaceEventIsActive || !MarketingSDK::IsConnectedToInternet() ||
      GetRemainingTimeInSeconds() == 0)
    return false;
  // With an unlock level of 25, a status of notjoined allows joining from level 26 on. A backend
  // that still reports levelNotEnough is overruled only for levels 26 to 28.
  const int above = GlobalSaveData::Level() - UnlockLevel();
  return (UserStatus() == Status::notjoined && above >= 1) ||
         (UserStatus() == Status::levelNotEnough && above >= 1 && above <= 3);
}

// A failed join stops holding back the menu rewards, which would otherwise wait again for as long
// as joining stays possible.
bool BadgeRaceEventManager::ShouldBlockMenuRewardsUI() {
  if (!BadgeSettings::BadgeRaceEventIsActive || UserStatus() == Status::await || UserStatus() == Status::closed ||
      EventSystemController::EventSystemState() == EventSystemState::LevelEndLose)
    return false;
  return (CanJoinBadgeRaceEvent() && !_hasFailedToJoin) ||
         (_hasJoinedBadgeRaceInThisSession && !_isPopupShownAfterRewardGiven) || WillMakeActionAfterMenuRewards();
}

// Joins without being asked.
void BadgeRaceEventManager::OperateBeforeMenuRewardsShowing() {
  if (!CanJoinBadgeRaceEvent() || EventSystemController::EventSystemState() == EventSystemState::LevelEndLose) return;
  const auto send = [this](const Action<bool>& onComplete) {
    SendBadgeRaceAction<BackendStatusMessage>(this, "join", {},
                                              [onComplete](bool isReceived, const BackendStatusMessage& answer) {
                                                onComplete(IsAccepted(isReceived, answer));
                                              });
  };
  const auto fetch = [this](const Action<bool>& onComplete) { SendGetLeaderboard(false, onComplete); };
  Join(send, fetch, {this, [this](bool hasJoined) { _hasFailedToJoin = !hasJoined; }});
}

bool BadgeRaceEventManager::WillMakeActionAfterMenuRewards() {
  return EventSystemController::EventSystemState() != EventSystemState::LevelEndLose && CanShowAutoPopup();
}

bool BadgeRaceEventManager::CanShowAutoPopup() const {
  if (!BadgeSettings::BadgeRaceEventIsActive) return false;
  // After a join, both the reward and the popup have to be done before this stops asking for a
  // turn.
  if (_hasJoinedBadgeRaceInThisSession && !(_joinBadgeRaceRewardIsGiven && _isPopupShownAfterRewardGiven)) return true;
  return MarketingSDK::IsConnectedToInternet() && UserStatus() == Status::rewarded &&
         !_hasShownAutoSuccessPopupForThisSession &&
         AutoPopKinds(EventSystemRemoteConfigs::BadgeRaceAutoPopType).Success &&
         BadgeSave::AutoSuccessPopupShowCountForCurrentEventID <
             EventSystemRemoteConfigs::EventsAutoPopCountForEachState;
}

// Each call takes one step: first the join reward, then the race popup, and later the popup for a
// finished race with a reward. The exchanges mark a step as done when it starts, so a repeated
// call moves on to the next one.
void BadgeRaceEventManager::EventManagerOnMenuRewardsDataAnimationFinished(AutoPopTriggerType) {
  if (!BadgeSettings::BadgeRaceEventIsActive) return;
  if (_hasJoinedBadgeRaceInThisSession && !std::exchange(_joinBadgeRaceRewardIsGiven, true)) return GiveJoinReward();
  if (_hasJoinedBadgeRaceInThisSession && !std::exchange(_isPopupShownAfterRewardGiven, true)) return ShowRacePopup();
  if (UserStatus() != Status::rewarded) return;
  _hasShownAutoSuccessPopupForThisSession = true;
  ++BadgeSave::AutoSuccessPopupShowCountForCurrentEventID;
  BadgeSave::Save();
  ShowRacePopup();
}

// Clears the counters of the last race, so that the result of the new one can open its own popups,
// and settles the debt before the lives are granted.
void BadgeRaceEventManager::GiveJoinReward() {
  HasAutoUIAnimationMenuRewardSequence = _hasShownAutoSuccessPopupForThisSession = false;
  BadgeSave::PreviouslyShownMultiplierIndex = -1;
  BadgeSave::AutoSuccessPopupShowCountForCurrentEventID = 0;
  BadgeSave::IsJoinRewardOwed = false;
  BadgeSave::JoinReward = {TimeManager::GetUtcTime(), BadgeSettings::BadgeRaceUnlimitedHealthDurationSeconds / 60};
  BadgeSave::Save();
  const MenuRewardsDatas lives{
      std::make_shared<HudRewardData>(MenuRewardsType::UnlimitedHealth, BadgeSave::JoinReward.Minutes)};
  Game::Common::Utils::SaveRewards(lives, true, BadgeJoinReason(), true);
  ShowBundle(lives, {.Title = badgeRaceStartedLocalizedString, .AnimateTitle = true, .ShouldSkewText = true},
             {this, [this] {
                // Without room the race comes in the next turn.
                if (!EventSystemController::TakeRoomForPopup()) return OnAutoUIDismissed();
                // Calls the step method again; the reward is marked as given by now, so this turn
                // opens the race popup.
                EventManagerOnMenuRewardsDataAnimationFinished(AutoPopTriggerType::AutoPop);
              }});
}

void BadgeRaceEventManager::ShowRacePopup() {
  if (HasNothingToShow()) return OnAutoUIDismissed();  // the answer with the race that was joined has not arrived
  EventPopup_ShouldOpenLevelStartPopupAfter = false;
  Signals::Get<RequestShowBadgeRaceEventPopup>().Dispatch();
}

bool BadgeRaceEventManager::CanShowInBannerLeaderboardPanel() {
  return UserStatus() == Status::joined && IsMyPlayerInTop10();
}

void BadgeRaceEventManager::OnBannerClicked() {
  if (HasNothingToShow()) {
    Signals::Get<RequestShowBadgeRaceEventInfoPopup>().Dispatch(BadgeRaceInfoPopupType::Default);
    // Set after the request here and below. ShowRacePopup clears its flag, so setting that one
    // earlier would lose it.
    EventInfoPopup_ShouldOpenLevelStartPopupAfter = true;
  } else {
    ShowRacePopup();
    EventPopup_ShouldOpenLevelStartPopupAfter = true;
  }
  TallymetricEventHelper::SendClickEvent(GameScreenNames::LevelStartPopupBanner,
                                         ClickButtonNames::BadgeRaceLeaderboard);
}

// Rows are numbered by position, except the player's, which may have been moved up into the last
// place and needs its real rank.
std::vector<BannerLeaderboardPlayerData> BadgeRaceEventManager::GetPlayerDatas() {
  std::vector<BannerLeaderboardPlayerData> rows;
  for (const BadgeRaceEventUser& user : GetTopPlayersAndMyPlayer())
    rows.push_back({.playerName = user.username,
                    .playerScore = user.badge,
                    .playerRank = IsOwn(user) ? GetMyPlayerRank() : static_cast<int>(rows.size()) + 1,
                    .isPlayer = IsOwn(user),
                    .teamLogo = user.teamLogo});
  return rows;
}
