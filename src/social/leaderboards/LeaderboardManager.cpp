/*
 * Fetches the boards for the menu, keeps friends and the current week in LeaderboardSaveData, and
 * handles the end of a week and its reward. Requests go to LeaderboardBackendPlatform; for
 * players, teams and weeks the callback is wrapped so that the connection status follows the
 * answer. StartWeek stores a week and starts its timer, and HasWeekEnded later compares a new
 * answer with what was stored. The finished week in _lastWeeklyData gives the rank and the
 * rewards, and ClaimRewards hands them to the claim system before ResetLastWeek moves the saved
 * state on. OnCreated must come first, since it supplies the cancellation for the requests.
 */
#include "social/leaderboards/LeaderboardManager.h"

#include <algorithm>
#include <limits>

#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "foundation/constants/Constants.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/economy/CappedSum.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/LeaderboardSignals.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/utils/StaticOwner.h"
#include "meta/rewards/RewardClaim.h"
#include "player/GlobalSaveData.h"
#include "sdk/backend/BackendServiceManager.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/TimeManager.h"
#include "sdk/core/util/UserUtils.h"
#include "social/leaderboards/LeaderboardRemoteConfigs.h"
#include "social/leaderboards/LeaderboardSaveData.h"
#include "social/leaderboards/WeeklyRewards.h"
#include "ui/menu/pager/MainMenuPages.h"

ENGINE_COMPONENT(LeaderboardManager);

using Game::Common::Utils::DelayedCall;
using Saved = LeaderboardSaveData;

namespace {

constexpr int BestRanks = 1000;  // reaching them marks the leaderboards on the navigation bar
constexpr float RankDelay = 0.5f;
constexpr int BannerRows = 5;

// Only the week. The long boards would cost a frame, and the save when the game pauses is soon enough for them.
void SaveWeek() {
  SaveManager::SaveField<Saved>({"_lastWeeklyEndDate", "_lastWeeklyEventId", "LeaderboardWeeklyData"});
}

// No board shows whether the reward of a week was paid. The backend pays that of the finished week which it shows, so a
// claim for another one must not be sent, or it would take the wrong reward.
void AskForWeeklyReward(const RewardClaim& claim, const Action<ClaimAnswer>& onAnswer) {
  // The claim's reward is the number of its week as text, as ClaimRewards wrote it.
  const auto onWeek = [week = claim.reward, onAnswer](bool isRead, const LeaderboardWeeklyData& finished) {
    // Without a finished week to compare, the answer stays empty, which differs from the false
    // given for a wrong week.
    if (!isRead || finished.eventID == 0) return onAnswer({});
    // A claim for "41" while the backend shows week 42 ends here, and no reward is requested.
    if (Engine::ToText(finished.eventID) != week) return onAnswer(false);
    LeaderboardBackendPlatform::GetLeaderboardWeeklyReward(onAnswer);
  };
  LeaderboardBackendPlatform::GetLeaderboardWeekly(LeaderboardWeeklyType::Previous, {StaticOwner(), onWeek});
}
// ClaimRewards puts this name into its claims, which ties them to AskForWeeklyReward.
const ClaimSource WeeklyClaims("weekly_leaderboard", &AskForWeeklyReward);

// Counts from 0 and gives -1 when the player is not in the list. Callers that show a rank add 1.
int PositionOfPlayer(const std::vector<LeaderboardFriend>& rows) {
  const auto found = std::find_if(
      rows.begin(), rows.end(), [id = UserUtils::UserId()](const LeaderboardFriend& row) { return row.userID == id; });
  return found == rows.end() ? -1 : static_cast<int>(found - rows.begin());
}

}  // namespace

void LeaderboardManager::OnCreated() {
  Singleton::OnCreated();
  // A second copy must stop here, or it would listen to the same signals and replace the
  // cancellation of the first.
  if (!IsInstance()) return;
  LeaderboardBackendPlatform::Initialize(_destroyCancellation);
  BannerEvents::RegisterLeaderboard(*this);
  Signals::Get<UserNameSet>().AddListener(this, [this](const std::string&) { _usernameRequested = false; });
  Signals::Get<LevelChanged>().AddListener(this, &LeaderboardManager::OnLevelChanged);
  Signals::Get<GameStateChanged>().AddListener(this, [](GameState previous, GameState current) {
    if (previous == GameState::FinishFail && current == GameState::Menu && GlobalSaveData::Level() == 1)
      Signals::Get<RequestLeaderboardPanelUpdate>().Dispatch();
  });
  // The weekly board's unlock level and switch are remote settings, so the check waits until these
  // are loaded.
  MarketingSDK::RemoteConfig().OnLoadingCompleted.Add(this, [this] {
    CheckWeeklyLeaderboardUnlocked();
    FetchPlayerRank();
  });
}

void LeaderboardManager::OnDestroyed() {
  // Only a reload cancels the waiting requests and resets the connection flag. On any other
  // destruction both stay as they are.
  if (IsInstance() && GameStatus::IsReloadDestroy) {
    IsConnectionSuccessful = false;
    _destroyCancellation.Cancel();
  }
  Singleton::OnDestroyed();
}

void LeaderboardManager::OnLevelChanged() {
  // Counts locally until the next answer for the current week replaces the number. The limit is
  // checked first because a signed overflow is undefined.
  if (Saved::PlayerLastSavedWeeklyScore < std::numeric_limits<int>::max()) ++Saved::PlayerLastSavedWeeklyScore;
  SaveManager::SaveField<Saved>({"PlayerLastSavedWeeklyScore"});
  FetchPlayerRank();
  if (GlobalSaveData::Level() == 2) Signals::Get<RequestLeaderboardPanelUpdate>().Dispatch();
}

void LeaderboardManager::FetchPlayerRank() {
  // Once the mark has been set, or while the player is still on level 1, no rank is requested.
  if (!_isWatchingRank || GlobalSaveData::Level() == 1) return;
  DelayedCall(RankDelay,
              {this, [this] {
                 LeaderboardBackendPlatform::GetPlayerLeaderboardRank({this, &LeaderboardManager::OnPlayerRankFetched});
               }});
}

void LeaderboardManager::OnPlayerRankFetched(bool isRanked, int rank) {
  // A saved rank below 1 means that none is known. With 1500 saved, a new rank of 900 sets the
  // mark; with 800 saved it does not, as the player was among the best already.
  const bool wasAmongBest = Saved::_playerLastWorldRank >= 1 && Saved::_playerLastWorldRank <= BestRanks;
  // _isWatchingRank is tested again because several requests can be under way, and an earlier
  // answer may have set the mark already.
  if (!_isWatchingRank || !isRanked || rank > BestRanks || wasAmongBest) return;
  _isWatchingRank = false;
  Signals::Get<RequestLeaderboardPanelUpdate>().Dispatch();
  Signals::Get<RequestChangeNavigationMenuItemExclamationVisibility>().Dispatch(MainMenuPages::Leaderboards, true);
}

void LeaderboardManager::ChangeConnectionStatus(bool isSuccessful) {
  IsConnectionSuccessful = isSuccessful;
  Signals::Get<Game::Leaderboard::LeaderboardPanel::LeaderboardConnectionStatusUpdated>().Dispatch(isSuccessful);
}

template <class Data>
Action<bool, Data> LeaderboardManager::NoteConnection(const Action<bool, Data>& onComplete) {
  // The caller gets the data before the status is announced, so listeners to the status find the
  // data already handled.
  return {this, [onComplete](bool isRead, const Data& data) {
            onComplete(isRead, data);
            ChangeConnectionStatus(isRead);
          }};
}

void LeaderboardManager::GetLeaderboardPlayerData(LeaderboardMode mode,
                                                  const Action<bool, LeaderboardPlayerData>& onComplete) {
  LeaderboardBackendPlatform::GetLeaderboardPlayers(mode, NoteConnection(onComplete));
}

void LeaderboardManager::GetLeaderboardTeamData(LeaderboardMode mode,
                                                const Action<bool, LeaderboardTeamData>& onComplete) {
  LeaderboardBackendPlatform::GetLeaderboardTeams(mode, NoteConnection(onComplete));
}

void LeaderboardManager::GetLeaderboardWeeklyData(LeaderboardWeeklyType week,
                                                  const Action<bool, LeaderboardWeeklyData>& onComplete) {
  const auto onAnswer = [week, onComplete](bool isRead, const LeaderboardWeeklyData& data) {
    // Only the current week may touch the saved score; the previous week's answer would overwrite
    // it with an old result.
    if (isRead && week == LeaderboardWeeklyType::Current) {
      const int position = PositionOfPlayer(data.friendList);
      // A player who is not in the list has no score this week, so the count goes back to 0.
      const int score = position < 0 ? 0 : data.friendList[position].score;
      // The exchange stores the backend's score and returns the old one, so the save is written
      // only when the two differ. It happens before onComplete, because WeeklyBoard reads the
      // saved score when it updates the player's row.
      if (std::exchange(Saved::PlayerLastSavedWeeklyScore, score) != score)
        SaveManager::SaveField<Saved>({"PlayerLastSavedWeeklyScore"});
    }
    onComplete(isRead, data);
  };
  LeaderboardBackendPlatform::GetLeaderboardWeekly(week,
                                                   NoteConnection(Action<bool, LeaderboardWeeklyData>(this, onAnswer)));
}

void LeaderboardManager::GetFriendsLeaderboardData(const Action<bool>& onComplete) {
  const auto onAnswer = [onComplete](bool isRead, const LeaderboardFriendsData& data) {
    // After a failure the friends saved last stay in place, so the banner can still show them.
    if (isRead) {
      Saved::leaderboardFriends = data.friendList;
      // Must come before the save: GetPlayerDatas takes a friend's position in this list as the
      // rank.
      SortFriends(Saved::leaderboardFriends);
      SaveManager::SaveField<Saved>({"leaderboardFriends"});
    }
    onComplete(isRead);
    if (isRead) Signals::Get<LeaderboardFriendsFetched>().Dispatch();
  };
  MarketingSDK::BackendServiceManager().GetFriendsLeaderboardData({this, onAnswer}, _destroyCancellation);
}

void LeaderboardManager::SortFriends(std::vector<LeaderboardFriend>& friends) {
  // Higher levels come first, then higher eS: (10, 5) before (10, 3) before (9, 99). Full ties
  // keep the backend's order. FriendsBoard compares the same two values, and the orders must agree
  // or the player's row would climb by another rule.
  std::stable_sort(friends.begin(), friends.end(), [](const LeaderboardFriend& a, const LeaderboardFriend& b) {
    return std::pair(a.level, a.eS) > std::pair(b.level, b.eS);
  });
}

bool LeaderboardManager::CheckWeeklyLeaderboardUnlocked() {
  const bool isUnlocked = GlobalSaveData::Level() >= LeaderboardRemoteConfigs::WeeklyUnlockLevel &&
                          LeaderboardRemoteConfigs::WeeklyLeaderboardActive;
  // The saved flag is set once and not taken back here. If the remote switch is turned off later,
  // this method returns false while IsWeeklyLeaderboardUnlocked still returns true.
  if (isUnlocked && !std::exchange(Saved::_weeklyLeaderboardUnlocked, true))
    SaveManager::SaveField<Saved>({"_weeklyLeaderboardUnlocked"});
  return isUnlocked;
}

bool LeaderboardManager::IsWeeklyLeaderboardUnlocked() { return Saved::_weeklyLeaderboardUnlocked; }

void LeaderboardManager::StartWeek(const LeaderboardWeeklyData& week) {
  Saved::LeaderboardWeeklyData = week;
  // The backend sends only the seconds that remain, so the end is worked out from the device's
  // clock: 3600 seconds received at 10:00 give 11:00. Saved as a date, it stays usable after a
  // restart.
  Saved::_lastWeeklyEndDate = TimeManager::GetSystemTime() + std::chrono::seconds(week.remainingTime);
  Saved::_lastWeeklyEventId = week.eventID;
  SaveWeek();
  StartWeeklyEndTimer();
}

void LeaderboardManager::StartWeeklyEndTimer() {
  // The former timer must go first, or the end of the week would be announced twice.
  MicroDelayedCall::Kill(_weeklyEndTimer, false);
  // An empty date means that no week has been stored yet.
  if (Saved::_lastWeeklyEndDate == DateTime()) return;
  const std::chrono::duration<float> left = Saved::_lastWeeklyEndDate - TimeManager::GetSystemTime();
  _weeklyEndTimer = DelayedCall(
      std::max(left.count(), 0.0f) + 1,
      {this, [] { Signals::Get<Game::Leaderboard::LeaderboardPanel::LeaderboardWeeklyEnded>().Dispatch(); }});
}

// A later week proves that the last one is over, whatever the device's clock says: it may have been set back, also by a
// new time zone, and the reward would be lost.
bool LeaderboardManager::HasWeekEnded(DateTime now, const LeaderboardWeeklyData& week) {
  if (Saved::_lastWeeklyEndDate == DateTime()) return false;
  // With week 12 stored, week 13 ends it at once and week 12 itself does not, even if the clock is
  // past the end. A lower number, such as 0, leaves the decision to the clock.
  return week.eventID > Saved::_lastWeeklyEventId ||
         (week.eventID < Saved::_lastWeeklyEventId && now >= Saved::_lastWeeklyEndDate);
}

bool LeaderboardManager::HasTakenPart(const LeaderboardWeeklyData& week) {
  return PositionOfPlayer(week.friendList) >= 0;
}

// The week after it may have ended meanwhile, and have a result of its own.
void LeaderboardManager::ResetLastWeek() {
  if (!_lastWeeklyData) return;
  // After the result of week 41 this stores week 42 as ending now. An answer with week 42 then
  // counts as still running, and week 43 shows that 42 is over. _lastWeeklyData is kept, so the
  // rank can still be read.
  Saved::_lastWeeklyEndDate = TimeManager::GetSystemTime();
  Saved::_lastWeeklyEventId = CappedSum(_lastWeeklyData->eventID, 1);
  SaveWeek();
}

int LeaderboardManager::WeeklyRank() const {
  // 0 stands both for no finished week and for a player who is not in its list.
  return _lastWeeklyData ? PositionOfPlayer(_lastWeeklyData->friendList) + 1 : 0;
}

std::vector<EventTypeAmount> LeaderboardManager::WeeklyRewards() const {
  const int rank = WeeklyRank();
  // A rank above 0 is possible only with _lastWeeklyData set, so reading it here needs no further
  // test.
  return rank > 0 ? GetLeaderboardWeeklyRewardsForRank(rank, _lastWeeklyData->rewards) : std::vector<EventTypeAmount>();
}

MenuRewardsAcquireType LeaderboardManager::GetEventMenuRewardType(int rank) {
  return rank == 1 ? MenuRewardsAcquireType::ChestGold : MenuRewardsAcquireType::Default;
}

void LeaderboardManager::ClaimRewards(const std::string& title, const Action<bool>& onAnswered) {
  const std::vector<EventTypeAmount> rewards = WeeklyRewards();
  // Without a reward the caller is answered at once, and the saved week is not moved on.
  if (rewards.empty()) return onAnswered(false);
  Log::Info("playerIndex : {}", WeeklyRank() - 1);
  Log::Info("rewards.Count : {}", rewards.size());
  ClaimReward({.source = WeeklyClaims.Name,
               .reward = Engine::ToText(_lastWeeklyData->eventID),
               .grants = {{rewards, {DiffReason::leaderboard, DiffReasonAction::leaderboard_claim}}},
               .popup = {.AcquireType = GetEventMenuRewardType(WeeklyRank()),
                         .Title = title,
                         .AnimateTitle = true,
                         .ShouldSkewText = true},
               .requester = "ShowingReward_WeeklyLeaderboard",
               .showDelay = Game::Common::Constants::NavigationMenuTransitionDuration},
              onAnswered);
  ResetLastWeek();  // The claim is saved, so the result needs not be shown again.
}

bool LeaderboardManager::CanShowInBannerLeaderboardPanel() { return !Saved::leaderboardFriends.empty(); }

void LeaderboardManager::OnBannerClicked() {
  TallymetricEventHelper::SendClickEvent(GameScreenNames::LevelStartPopupBanner, ClickButtonNames::Leaderboard);
}

std::vector<BannerLeaderboardPlayerData> LeaderboardManager::GetPlayerDatas() {
  const std::vector<LeaderboardFriend>& friends = Saved::leaderboardFriends;
  const int player = PositionOfPlayer(friends), count = std::min(BannerRows, static_cast<int>(friends.size()));
  std::vector<BannerLeaderboardPlayerData> rows;
  for (int i = 0; i < count; ++i) {
    // The last row goes to the player when they are further down. With 12 friends and the player
    // at index 8, the banner shows ranks 1 to 4 and 9. A player who is missing from the list has
    // -1 and changes nothing.
    const int index = i == count - 1 && player >= count ? player : i;
    const LeaderboardFriend& row = friends[index];
    rows.push_back({row.username, row.level, index + 1, index == player, row.tL, row.fbID, row.eS});
  }
  return rows;
}
