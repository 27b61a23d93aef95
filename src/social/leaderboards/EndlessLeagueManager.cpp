/*
 * Keeps the season in step with the backend and derives the league's ranks, rewards and look from
 * it. Each request goes through SendLeagueAction; a fetched season becomes the live data, and
 * ApplyLeague then updates the saved state, the score sender and, where a result is due, the board
 * of the season before. EndlessLeagueDataFetched goes out last, so listeners find all of this in
 * place. A failed fetch clears the live data but not the saved copy, which the getters use for a
 * player in the league. Initialize has to run before focus or network changes cause fetches.
 */
#include "social/leaderboards/EndlessLeagueManager.h"

#include <algorithm>
#include <functional>

#include "analytics/TallymetricEventHelper.h"
#include "board/level/CurrentDifficulty.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/data/Record.h"
#include "engine/objects/EverySecond.h"
#include "foundation/economy/RankRewards.h"
#include "foundation/records/BackendRecords.h"
#include "foundation/signals/LeaderboardSignals.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/MetaSceneSignals.h"
#include "foundation/utils/StaticOwner.h"
#include "meta/rewards/DoubleRewardsManager.h"
#include "player/GlobalSaveData.h"
#include "sdk/backend/BackendServiceManager.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/TimeManager.h"

ENGINE_COMPONENT(EndlessLeagueManager);

using Engine::Action;
using Game::EventSystem::ProgressiveEvent::EventRewardType;
using SavedLeague = EndlessLeagueSaveData;

namespace {

constexpr int Timeout = 8;                     // seconds
constexpr std::chrono::seconds EnoughTime{7};  // to wait for the first answer
constexpr Game::MenuRewards::EventTypeAmount DefaultReward{EventRewardType::Gold, 1000};

constexpr const char* PlainAction =
    "mutation EndlessLeagueAction($action: String!) {\n                                endlessLeagueAction(action: "
    "$action)\n                            }";
constexpr const char* ScoreAction =
    "mutation EndlessLeagueAction($action: String!, $score: Int) {\n                                "
    "endlessLeagueAction(action: $action, score: $score)\n                            }";

// The outer layer of an answer: its one field bears the name of the mutation and holds a second
// JSON text, which SendLeagueAction reads into the record of the action.
struct EndlessLeagueResponseData {
  std::string endlessLeagueAction;  // a JSON text
  BOOST_DESCRIBE_CLASS(EndlessLeagueResponseData, (), (endlessLeagueAction), (), ())
};

struct EndlessLeagueStatusMessage {
  int statusCode = -1;
  std::string statusMsg;
  BOOST_DESCRIBE_CLASS(EndlessLeagueStatusMessage, (), (statusCode, statusMsg), (), ())
};

// `onAnswer` gets whether the backend has accepted the request, and the record only if it has.
template <class T>
void SendLeagueAction(const char* action, const BackendServiceManager::Variables& score, int timeout,
                      bool isCancelableWhenInBackground, std::function<void(ClaimAnswer, std::shared_ptr<T>)> onAnswer,
                      const Tracked* owner = StaticOwner()) {
  const auto read = [onAnswer = std::move(onAnswer)](bool isReceived,
                                                     const std::optional<EndlessLeagueResponseData>& response) {
    // Without an answer the verdict stays empty, which is different from false: the backend has
    // not refused anything, so the caller may ask again.
    if (!isReceived || response->endlessLeagueAction.empty()) return onAnswer({}, nullptr);
    const auto record = std::make_shared<T>();
    std::string error;
    // A text that breaks off halfway may already have filled in a statusCode of 0. Starting again
    // from an empty record brings back -1, so that it cannot pass as accepted.
    if (!Engine::ReadJson(response->endlessLeagueAction, *record, error)) {
      Log::Error("The endless league's answer cannot be read: {}", error);
      *record = T();
    }
    onAnswer(Game::Common::ReadVerdict(*record), record->statusCode == 0 ? record : nullptr);
  };
  // Only the second mutation declares $score, so the variables decide which text is sent.
  MarketingSDK::BackendServiceManager().SendAction<EndlessLeagueResponseData>(
      score.empty() ? PlainAction : ScoreAction, action, {owner, read}, score,
      {.Timeout = timeout, .IsCancelableWhenInBackground = isCancelableWhenInBackground});
}

const ClaimSource LeagueClaims(
    EndlessLeagueManager::ClaimId,
    [](const RewardClaim&, const Action<ClaimAnswer>& onAnswer) { EndlessLeagueManager::GetReward(onAnswer); },
    [](const RewardClaim&, const Action<ClaimAnswer>& onAnswer) {
      EndlessLeagueManager::FindOutAboutReward(onAnswer);
    });

int PointsOfLevel() { return DoubleRewardsManager::Doubled(PointsForLevel(CurrentDifficulty())); }

}  // namespace

void EndlessLeagueManager::OnCreated() {
  Singleton::OnCreated();
  // A second instance must not add listeners, or each event would cause two fetches.
  if (!IsInstance()) return;
  MarketingSDK::OnApplicationPreFocus.Add(this, [this](bool hasFocus) {
    if (hasFocus && _isEndlessLeagueStarted) FetchInNextFrame();
  });
  MarketingSDK::OnNetworkReachabilityChanged.Add(this, [this](Engine::Reachability, Engine::Reachability) {
    if (_isEndlessLeagueStarted) FetchLeaderboardData(Timeout);
  });
  const Action<> updateLook(this, [] { SetEndlessUIDisplay(); });
  Signals::Get<EndlessLeagueDataFetched>().AddListener(updateLook);
  Signals::Get<RequestSwitchToNormalMetaScenesFromEndlessMetaScene>().AddListener(updateLook);
}

void EndlessLeagueManager::OnDestroyed() {
  // Only the real instance clears the shared state; a duplicate that is destroyed would otherwise
  // wipe the season that is in use.
  if (IsInstance()) ResetStaticVariables();
  Singleton::OnDestroyed();
}

void EndlessLeagueManager::ResetStaticVariables() {
  _endlessLeagueData = nullptr;
  _cachedPreviousEndlessLeagueLeaderboardData = nullptr;
  _isFirstFetchCallDone = _isEndlessDataResponseEverRetrieved = false;
  _firstFetchCallDateTime = {};
  _latestPlayerRank = 1;
  ShouldDisplayEndlessUI = false;
}

void EndlessLeagueManager::Initialize() {
  const Ref<EndlessLeagueManager>& manager = Instance();
  if (!manager) return;
  // The timer starts at 0, so the first check that misses a result fetches at once. It is then set
  // to 60, and the next fetch comes at the 60th check that still misses one. The timer stands
  // still while nothing is missing.
  const auto fetchResult = [&timer = manager->_fetchRequestTimer] {
    if (!IsResultMissing() || --timer > 0) return;
    timer = FetchInterval;
    FetchLeaderboardData(Timeout);
  };
  manager->StartRoutine(Engine::EverySecond(fetchResult, 15));
  manager->FetchInNextFrame();
  // Nobody sees the countdown at other times, and it would be saved each second.
  manager->StartRoutine(Engine::EverySecond([] {
    if (IsResultMissing()) SavedLeague::DecreaseWftEtaRemainingSeconds();
  }));
  manager->_isEndlessLeagueStarted = true;
  SetEndlessUIDisplay();
}

void EndlessLeagueManager::FetchInNextFrame() {
  StartRoutine([]() -> Engine::Task<> {
    co_await Engine::NextFrame();
    FetchLeaderboardData(Timeout);
  });
}

void EndlessLeagueManager::FetchLeaderboardData(int timeoutSeconds, const Action<>& onComplete) {
  // This way out leaves _isFirstFetchCallDone alone, so EnsureFirstFetch can still send the first
  // request later. The callback runs before the method returns.
  if (!Instance() || GlobalSaveData::Level() == 1 || !MarketingSDK::IsConnectedToInternet()) {
    _endlessLeagueData = nullptr;
    return onComplete();
  }
  if (!std::exchange(_isFirstFetchCallDone, true)) _firstFetchCallDateTime = TimeManager::GetUtcTime();
  // The request takes its number before it is sent, so that _answers can tell its answer from
  // those of other requests. An answer that does not count leaves the season as it is, but
  // onComplete still runs, since callers wait for it.
  const auto onAnswer = [onComplete, request = _answers.NextRequest()](
                            ClaimAnswer, const std::shared_ptr<EndlessLeagueData>& answer) {
    // Set for a failed answer too: it ends the waiting in
    // IsEndlessDataResponseEverRetrievedOrEnoughTimePassed, whatever came back.
    _isEndlessDataResponseEverRetrieved = true;
    if (!_answers.Counts(request, answer != nullptr)) return onComplete();
    _endlessLeagueData = answer;
    // Runs before onComplete, so callers see the new season and saved state. They do not wait for
    // the board of the season before, which may still be on its way.
    if (answer) ApplyLeague(*answer);
    onComplete();
  };
  SendLeagueAction<EndlessLeagueData>("getLeaderBoard", {}, timeoutSeconds, true, onAnswer);
}

// Takes over the fetched season, which is the live data already.
void EndlessLeagueManager::ApplyLeague(const EndlessLeagueData& league) {
  // The backend sends a duration, which is of use only together with the time of the answer: 3600
  // seconds received at 12:00 UTC give an end at 13:00. The saved copy is this same object, so
  // offline play gets the end time as well.
  _endlessLeagueData->leagueFinishTime = TimeManager::GetUtcTime() + std::chrono::seconds(league.leagueRemainingTime);
  SavedLeague::SetEndlessLeagueData(_endlessLeagueData);

  bool needsPreviousBoard = false;
  const int last = SavedLeague::LastJoinedEndlessLeagueSeasonId();
  // Compared before the id is updated below. With 7 saved and 8 fetched the season is new; with -1
  // the player has not joined one before, so there is no older result to look for.
  const bool isNewSeason = last != -1 && last != league.seasonID;
  if (isNewSeason) _cachedPreviousEndlessLeagueLeaderboardData = nullptr;  // that of an older season
  if (league.userStatus == EndlessLeaguePlayerStatus::joined) {
    // Who has not entered the season before has no result to see. Building in the town leaves the league's scene.
    const bool hasPlayed = SavedLeague::IsEndlessLeagueMetaSceneEntered || GlobalSaveData::_endlessLeagueLevelIndex > 1;
    // The finish panel's flag still belongs to the old season here. It is cleared for the new one
    // further down, so this check has to come first.
    if (isNewSeason && hasPlayed && !SavedLeague::HasShownEndlessLeagueFinishPanel()) {
      SavedLeague::IsSeasonChangedWithNoReward = true;
      Log::Info("EndlessLeagueSaveData.IsSeasonChangedWithNoReward true now !");
    }
    needsPreviousBoard = isNewSeason || SavedLeague::IsSeasonChangedWithNoReward;
    if (Instance()) {
      // Another device may have joined this season before. The unsent points belong to the one before.
      const int earnedIn = SavedLeague::WaitingScore > 0 ? SavedLeague::WaitingScoreSeasonId : -1;
      // With season 8 fetched and already saved, isNewSeason is false, yet points earned in season
      // 7 must still be dropped. Points of an unknown season (-1) are kept unless the season is
      // new.
      if (isNewSeason || (earnedIn != -1 && earnedIn != league.seasonID)) Instance()->_scoreSender.Reset();
      Instance()->_scoreSender.Settle(CountedScore());
    }
    SavedLeague::UpdateLastJoinedEndlessLeagueSeasonId(league.seasonID);
    SavedLeague::UpdateHasShownEndlessLeagueFinishPanelValue(false);
    SavedLeague::UpdateHasJoinedEndlessLeague(true);
    // Flushed only now because the sender's TakesPart asks whether the player has joined, and
    // SetUnsent marks points with the last joined season. Both are up to date only after the lines
    // above.
    if (Instance()) Instance()->_scoreSender.Flush();
  } else if (league.userStatus == EndlessLeaguePlayerStatus::rewarded) {
    Log::Info("Endless League Rewarded !");
    if (Instance()) Instance()->_scoreSender.Reset();  // the score of the next season begins at 0
    SavedLeague::IsSeasonChangedWithNoReward = false;
    SavedLeague::UpdateLastJoinedEndlessLeagueSeasonId(league.seasonID);
    needsPreviousBoard = true;
  } else {
    // The player has not joined the fetched season, but may still have the end of an earlier one
    // to see.
    needsPreviousBoard = IsLeagueFinishedAndNotRewarded();
  }
  TallymetricEventHelper::UpdateUserDataEndlessLeagueInfo();
  SaveManager::SaveClassAtFrameEnd<SavedLeague>();

  // The signal waits for the board if one is needed, and goes out even if that request fails, so
  // the menus are updated either way.
  const Action<> onFetched(StaticOwner(), [] { Signals::Get<EndlessLeagueDataFetched>().Dispatch(); });
  needsPreviousBoard ? SendGetPrevLeaderboard(onFetched) : onFetched();
}

void EndlessLeagueManager::SendGetPrevLeaderboard(const Action<>& completedCallback) {
  using Board = EndlessLeaguePrevLeaderboardData;
  // Only a clear refusal ends the wait for a result. An empty answer, as after a timeout, leaves
  // the flag set, and IsResultMissing then keeps the fetches going. A failed request also leaves a
  // board fetched earlier in place.
  SendLeagueAction<Board>("getPrevLeaderBoard", {}, Timeout, false,
                          [completedCallback](ClaimAnswer answer, const std::shared_ptr<Board>& board) {
                            // A server that knows no season before has no result, for which the player would wait.
                            if (answer == false && std::exchange(SavedLeague::IsSeasonChangedWithNoReward, false))
                              SaveManager::SaveClassAtFrameEnd<SavedLeague>();
                            if (board) {
                              _cachedPreviousEndlessLeagueLeaderboardData = board;
                              Log::Info("The board of the season before:\n{}", board->ToString());
                            }
                            completedCallback();
                          });
}

// The sender works on the saved fields through these callbacks, so unsent points and an unanswered
// push outlast a restart.
EndlessLeagueManager::EndlessLeagueManager()
    : _scoreSender({
          .TakesPart = [] { return IsInEndlessLeague() && !IsWaitingForResults(); },
          .Unsent = [] { return SavedLeague::WaitingScore; },
          .SetUnsent =
              [](int score) {
                // The season is noted when the first points come in: going from 0 to 10 in season
                // 7 stores 7, and going on from 10 to 25 leaves it unchanged.
                if (SavedLeague::WaitingScore == 0)
                  SavedLeague::WaitingScoreSeasonId = SavedLeague::LastJoinedEndlessLeagueSeasonId();
                SavedLeague::WaitingScore = score;
                SaveManager::SaveClassAtFrameEnd<SavedLeague>();
              },
          .Unanswered = []() -> UnansweredPush& { return SavedLeague::UnansweredScore; },
          .Send = [this](int score, const Action<bool>& onComplete) { SendScoreQuery(score, onComplete); },
          .Fetch =
              [this](const Action<std::optional<int>>& onFetched) {
                // An empty result means that no season is at hand. It must not be given as 0,
                // which would say that the backend has counted nothing.
                FetchLeaderboardData(Timeout,
                                     {this, [onFetched] {
                                        onFetched(_endlessLeagueData ? std::optional(CountedScore()) : std::nullopt);
                                      }});
              },
      }) {}

// Needs a live season, which both callers make sure of. The waiting points are left out, as the
// sender compares its own points with this number. A player who is not on the board has 0.
int EndlessLeagueManager::CountedScore() {
  for (const EndlessLeaguePlayerData& player : _endlessLeagueData->leagueScoreList)
    if (player.IsPlayer()) return player.CountedScore();
  return 0;
}

void EndlessLeagueManager::SendScore() {
  // The points depend on the current difficulty, so this has to be called before another level
  // changes it.
  if (Instance()) Instance()->_scoreSender.Add(PointsOfLevel());
}

void EndlessLeagueManager::SendScoreQuery(int score, const Action<bool>& onComplete) {
  const auto onAnswer = [onComplete](ClaimAnswer, const std::shared_ptr<EndlessLeagueStatusMessage>& accepted) {
    // The sender learns of the acceptance before the new fetch starts, since ApplyLeague will use
    // the sender again. A refusal and a missing answer both reach it as false.
    onComplete(accepted != nullptr);
    if (accepted) FetchLeaderboardData(Timeout);  // it shows the points that the backend has counted
  };
  SendLeagueAction<EndlessLeagueStatusMessage>("setScore", {{"score", score}}, Timeout, false, onAnswer, this);
}

void EndlessLeagueManager::GetReward(const Action<ClaimAnswer>& responseCallBack) {
  const auto onAnswer = [responseCallBack](ClaimAnswer isPaid, const std::shared_ptr<EndlessLeagueStatusMessage>&) {
    responseCallBack(isPaid);
  };
  SendLeagueAction<EndlessLeagueStatusMessage>("getReward", {}, Timeout, false, onAnswer);
}

void EndlessLeagueManager::FindOutAboutReward(const Action<ClaimAnswer>& onComplete) {
  // The status stays at rewarded as long as the reward is to be claimed, so any other status in
  // the fetched season means that it was paid. Without a season the question stays open.
  FetchLeaderboardData(Timeout,
                       {StaticOwner(), [onComplete] {
                          onComplete(_endlessLeagueData ? ClaimAnswer(!IsLeagueFinishedAndRewarded()) : std::nullopt);
                        }});
}

std::shared_ptr<const EndlessLeagueData> EndlessLeagueManager::GetEndlessLeagueData() {
  if (_endlessLeagueData) return _endlessLeagueData;
  // The saved season may be null too, so callers have to check the result in either case.
  return IsInEndlessLeague() ? SavedLeague::SavedEndlessLeagueData() : nullptr;
}

std::chrono::microseconds EndlessLeagueManager::GetRemainingTime() {
  const auto league = GetEndlessLeagueData();
  const std::chrono::microseconds none(0);
  // A season that ended five minutes ago gives 0, not minus five minutes.
  return league ? std::max<std::chrono::microseconds>(league->leagueFinishTime - TimeManager::GetUtcTime(), none)
                : none;
}

std::vector<EndlessLeaguePlayerData> EndlessLeagueManager::GetLatestEndlessLeaguePlayerDatas() {
  const auto league = GetEndlessLeagueData();
  if (!league) return {};
  std::vector<EndlessLeaguePlayerData> players = league->leagueScoreList;
  // Sorts a copy, because the season is shared with the save. The player's unsent points count
  // here, so a won level can move the player up before the backend knows of it. Equal scores keep
  // the backend's order.
  std::stable_sort(players.begin(), players.end(), [](auto& a, auto& b) { return a.GetScore() > b.GetScore(); });
  return players;
}

std::vector<EndlessLeagueRewardData> EndlessLeagueManager::GetLatestRewardDatas() {
  const auto league = GetEndlessLeagueData();
  if (league && !league->leagueRewardList.empty()) return league->leagueRewardList;
  Log::Error(" RewardData is null !");
  return {};
}

int EndlessLeagueManager::GetMyScore() {
  for (const EndlessLeaguePlayerData& player : GetLatestEndlessLeaguePlayerDatas())
    if (player.IsPlayer()) return player.GetScore();
  return 0;
}

int EndlessLeagueManager::GetMyRank() {
  // After the end the list may already be that of another season, so the backend's own rank is
  // used.
  if (IsLeagueFinishedAndRewarded()) return _endlessLeagueData->prevLeagueRank;
  const std::vector<EndlessLeaguePlayerData> players = GetLatestEndlessLeaguePlayerDatas();
  const auto own = std::find_if(players.begin(), players.end(), [](auto& player) { return player.IsPlayer(); });
  // The third entry has index 2 and so rank 3. If the player is not on the list, the last known
  // rank is returned, which is 1 at the start.
  if (own != players.end()) _latestPlayerRank = static_cast<int>(own - players.begin()) + 1;
  return _latestPlayerRank;
}

Game::MenuRewards::EventTypeAmount EndlessLeagueManager::GetMyReward() {
  if (!_endlessLeagueData) return DefaultReward;
  // If a rank has several rewards, only the first is given; a rank without one gets the default.
  const auto rewards = RewardsOfRank(_endlessLeagueData->leagueRewardList, _endlessLeagueData->prevLeagueRank);
  return rewards.empty() ? DefaultReward : rewards.front().GetTypeAndAmount();
}

bool EndlessLeagueManager::IsWaitingForResults() {
  if (!_endlessLeagueData) return false;
  const EndlessLeagueData& league = *_endlessLeagueData;
  // leagueRemainingTime stays as it was in the answer. If it said 600 seconds, only the finish
  // time shows eleven minutes later that the season has ended.
  const bool isOver = league.leagueRemainingTime < 1 || TimeManager::GetUtcTime() > league.leagueFinishTime;
  return (isOver && league.userStatus == EndlessLeaguePlayerStatus::joined) ||
         (IsInEndlessLeague() && league.leagueStatus == EndlessLeagueStatus::waitingForResult);
}

bool EndlessLeagueManager::IsLeagueFinishedAndRewarded() {
  return _endlessLeagueData && _endlessLeagueData->userStatus == EndlessLeaguePlayerStatus::rewarded;
}

bool EndlessLeagueManager::IsLeagueFinishedAndNotRewarded() {
  return IsInEndlessLeague() && _endlessLeagueData &&
         _endlessLeagueData->leagueStatus == EndlessLeagueStatus::available &&
         _endlessLeagueData->userStatus == EndlessLeaguePlayerStatus::levelNotEnough;
}

bool EndlessLeagueManager::IsLeagueFinishedButOffline() {
  // The live season is also null after a failed fetch, so this covers a player who is connected
  // but got no answer.
  const auto& saved = SavedLeague::SavedEndlessLeagueData();
  return Instance() && IsInEndlessLeague() && !_endlessLeagueData && saved &&
         saved->leagueFinishTime - TimeManager::GetUtcTime() < std::chrono::seconds(1);
}

bool EndlessLeagueManager::ShouldForceShowEndlessLeagueLeaderboardPopup() {
  return IsWaitingForResults() || IsLeagueFinishedAndRewarded() ||
         (!SavedLeague::HasShownEndlessLeagueFinishPanel() && IsLeagueFinishedAndNotRewarded()) ||
         SavedLeague::IsSeasonChangedWithNoReward;
}

bool EndlessLeagueManager::IsResultMissing() {
  // Both routines of Initialize depend on this. The last case ends once the board has arrived or
  // no popup is due any more.
  return IsWaitingForResults() || IsLeagueFinishedButOffline() ||
         (ShouldForceShowEndlessLeagueLeaderboardPopup() && !_cachedPreviousEndlessLeagueLeaderboardData);
}

bool EndlessLeagueManager::IsEndlessDataResponseEverRetrievedOrEnoughTimePassed() {
  // Without a manager no answer can come, so nobody should wait for one. Otherwise the wait ends
  // after 7 seconds, one before the request itself times out; before the first request the clock
  // is not running.
  if (!Instance() || _isEndlessDataResponseEverRetrieved) return true;
  return _isFirstFetchCallDone && TimeManager::GetUtcTime() - _firstFetchCallDateTime > EnoughTime;
}

void EndlessLeagueManager::EnsureFirstFetch() {
  if (!_isFirstFetchCallDone) FetchLeaderboardData(Timeout);
}

void EndlessLeagueManager::MetaSceneEntered() {
  // Set before the signal, whose listener reads it to choose the look. Nothing was fetched here;
  // the signal only makes the menus update.
  SavedLeague::IsEndlessLeagueMetaSceneEntered = true;
  SaveManager::SaveClassAtFrameEnd<SavedLeague>();
  Signals::Get<EndlessLeagueDataFetched>().Dispatch();
}

bool EndlessLeagueManager::ShowDisplayPurpleUI() {
  return ShouldForceShowEndlessLeagueLeaderboardPopup() ||
         (IsInEndlessLeague() && SavedLeague::IsEndlessLeagueMetaSceneEntered);
}

void EndlessLeagueManager::SetEndlessUIDisplay() {
  const bool isShown = ShowDisplayPurpleUI();
  // The new value is stored before the signal goes out, and an unchanged look sends none, so the
  // menus are not rearranged after every fetch.
  if (std::exchange(ShouldDisplayEndlessUI, isShown) != isShown) Signals::Get<ArrangeUITheme>().Dispatch(isShown);
}
