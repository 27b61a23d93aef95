/*
 * Sends the leaderboard requests to the backend and turns each answer into one callback. A long
 * board goes through PagedFetch: page 1 tells how many pages there are, the others are then
 * requested together, and their rows are joined in page order. The remaining operations are single
 * requests, most of which reduce the answer to a flag, a rank or a claim verdict before the caller
 * sees it. They share the cancellation that Initialize stores, so Initialize has to run before any
 * request that should be cancellable.
 */
#include "social/leaderboards/LeaderboardBackendPlatform.h"

#include <algorithm>
#include <map>

#include "engine/data/Record.h"
#include "foundation/utils/StaticOwner.h"
#include "sdk/backend/BackendServiceManager.h"
#include "sdk/core/MarketingSDK.h"

using Engine::Action;
using Game::Common::BackendStatusMessage;
using Game::Common::IsAccepted;

namespace {

constexpr const char* LeaderboardMutation =
    "mutation LeaderboardMutation($type: String!,$page: Int) { leaderboardAction(action : $type, page : $page)}";
// Apart from the type the variables are nullable, so a request may leave out those it does not
// need: DisconnectFacebookToBackend sends just the type and fbID.
constexpr const char* LeaderboardAction =
    "mutation LeaderboardAction($type: String!, $fbID: String, $friendIDs: [String], $userID: String, $accessToken: "
    "String, $score: Int) { \n                leaderboardAction(action : $type, data : {fbID: $fbID, friendIDs: "
    "$friendIDs, userID: $userID, accessToken: $accessToken, score: $score})\n            }";
constexpr int MostPages = 200;  // a wrong number must not send requests without end

// T can be deduced from an Action, but not from a callback written in braces, so callers that use
// braces have to name T themselves.
template <class T>
void SendLeaderboardQuery(const char* query, const BackendServiceManager::Variables& variables, bool usePingTest,
                          const std::optional<Engine::Cancellation>& cancellation, const Action<bool, T>& onComplete) {
  MarketingSDK::BackendServiceManager().SendQueryForJson<T>("leaderboardAction", query, onComplete, variables,
                                                            {.UsePingTest = usePingTest, .Cancellation = cancellation});
}

// Puts the pages of one board together, in whatever order they arrive.
template <class Data>
class PagedFetch : public std::enable_shared_from_this<PagedFetch<Data>> {
 public:
  PagedFetch(const char* type, std::optional<Engine::Cancellation> cancellation, const Action<bool, Data>& onComplete)
      : _type(type), _cancellation(std::move(cancellation)), _onComplete(onComplete) {}

  void RequestPage(int page) {
    // The callback holds a shared pointer to this object. Nothing else keeps the fetch alive while
    // it waits, so capturing a plain this would leave the answer with a destroyed object.
    const auto onAnswer = [self = this->shared_from_this(), page](bool isRead, const Data& answer) {
      self->OnPage(page, isRead, answer);
    };
    SendLeaderboardQuery<Data>(LeaderboardMutation, {{"type", _type}, {"page", page}}, true, _cancellation,
                               {StaticOwner(), onAnswer});
  }

 private:
  // Takes pages in any order. With three pages where 3 arrives before 2: page 1 sets _added to 1,
  // page 3 waits in _early, and page 2 then lets the loop add both, so _added reaches 3 and the
  // board is complete.
  void OnPage(int page, bool isRead, const Data& answer) {
    // The other pages are still on their way after one has failed. Dropping them here keeps the
    // callback from coming a second time.
    if (_hasFailed) return;
    if (!isRead) {
      _hasFailed = true;
      return _onComplete(false, {});
    }
    // A board of one page, or one that gives no page count, is passed on as it came. A joined
    // board carries rows only: currentPage and totalPage stay 0 in _whole.
    if (page == 1 && answer.totalPage <= 1) return _onComplete(true, answer);
    auto& rows = _whole.Rows();
    auto next = _early.emplace(page, answer).first;
    if (page == 1) {
      // The other pages are requested only after this is set, so _added cannot match a page count
      // of 0 by mistake.
      _pageCount = std::min(answer.totalPage, MostPages);
      // Assumes that the pages are as long as the first: 50 rows and 4 pages reserve 200. A wrong
      // guess costs memory or a reallocation, not rows.
      rows.reserve(next->second.Rows().size() * static_cast<std::size_t>(_pageCount));
      for (int other = 2; other <= _pageCount; ++other) RequestPage(other);
    }
    // Each page is added as soon as those before it are there, because all of them at once would cost a frame.
    for (; next != _early.end() && next->first == _added + 1; next = _early.erase(next), ++_added) {
      auto& more = next->second.Rows();
      rows.insert(rows.end(), std::move_iterator(more.begin()), std::move_iterator(more.end()));
    }
    if (_added == _pageCount) _onComplete(true, _whole);
  }

  // Not copied, so the text must outlive the fetch. The callers pass string literals.
  const char* const _type;
  const std::optional<Engine::Cancellation> _cancellation;
  const Action<bool, Data> _onComplete;
  Data _whole;                 // the first pages
  std::map<int, Data> _early;  // pages that wait for one before them
  int _added = 0, _pageCount = 0;
  bool _hasFailed = false;
};

template <class Data>
void FetchBoard(const char* type, const std::optional<Engine::Cancellation>& cancellation,
                const Action<bool, Data>& onComplete) {
  // This temporary pointer is gone after the call; from then on the waiting callbacks own the
  // fetch.
  std::make_shared<PagedFetch<Data>>(type, cancellation, onComplete)->RequestPage(1);
}

}  // namespace

void LeaderboardBackendPlatform::Initialize(const Engine::Cancellation& cancellation) { _cancellation = cancellation; }

void LeaderboardBackendPlatform::GetLeaderboardPlayers(LeaderboardMode mode,
                                                       const Action<bool, LeaderboardPlayerData>& onComplete) {
  // Any mode but Global gets the local board, None included.
  const char* type = mode == LeaderboardMode::Global ? "playerLeaderboardWorld" : "playerLeaderboardLocal";
  FetchBoard(type, _cancellation, onComplete);
}

void LeaderboardBackendPlatform::GetLeaderboardTeams(LeaderboardMode mode,
                                                     const Action<bool, LeaderboardTeamData>& onComplete) {
  FetchBoard(mode == LeaderboardMode::Global ? "teamLeaderboardWorld" : "teamLeaderboardLocal", _cancellation,
             onComplete);
}

void LeaderboardBackendPlatform::GetPlayerLeaderboardRank(const Action<bool, int>& onComplete) {
  const auto onAnswer = [onComplete](bool isRead, const PlayerLeaderboardRankData& answer) {
    // An answer without a rank counts as a failure too: rank 0 gives the caller false and -1, just
    // as a failed request does.
    const bool isRanked = isRead && answer.statusCode <= 0 && answer.rank >= 1;
    onComplete(isRanked, isRanked ? answer.rank : -1);
  };
  SendLeaderboardQuery<PlayerLeaderboardRankData>(LeaderboardMutation, {{"type", "playerLeaderboardRank"}}, true,
                                                  _cancellation, {StaticOwner(), onAnswer});
}

void LeaderboardBackendPlatform::GetLeaderboardWeekly(LeaderboardWeeklyType week,
                                                      const Action<bool, LeaderboardWeeklyData>& onComplete) {
  const char* type = week == LeaderboardWeeklyType::Current ? "weeklyLeaderboard" : "weeklyLeaderboardPrev";
  SendLeaderboardQuery(LeaderboardMutation, {{"type", type}}, true, _cancellation, onComplete);
}

void LeaderboardBackendPlatform::GetLeaderboardWeeklyReward(const Action<ClaimAnswer>& onComplete) {
  // IsAccepted only chooses what is logged. The caller's verdict is made separately by ReadVerdict
  // from the answer.
  const auto onAnswer = [onComplete](bool isRead, const BackendStatusMessage& answer) {
    Log::Info("GetLeaderboardWeeklyReward response is received : {}", isRead ? "True" : "False");
    if (!IsAccepted(isRead, answer))
      Log::Error("GetLeaderboardWeeklyReward failed !{}-{}", answer.statusCode, answer.statusMsg);
    onComplete(Game::Common::ReadVerdict(answer));
  };
  SendLeaderboardQuery<BackendStatusMessage>(LeaderboardMutation, {{"type", "weeklyGetReward"}}, false, _cancellation,
                                             {StaticOwner(), onAnswer});
}

void LeaderboardBackendPlatform::DisconnectFacebookToBackend(const std::string& fbID, const Action<bool>& onComplete) {
  const auto onAnswer = [onComplete](bool isRead, const BackendStatusMessage& answer) {
    // False covers both a request that failed and one that the backend refused.
    const bool isRemoved = IsAccepted(isRead, answer);
    if (isRemoved)
      Log::Info("Test DisconnectFacebookToBackend success");
    else
      Log::Error("DisconnectFacebookToBackend failed");
    onComplete(isRemoved);
  };
  SendLeaderboardQuery<BackendStatusMessage>(LeaderboardAction, {{"type", "friendFBConnectRemove"}, {"fbID", fbID}},
                                             false, _cancellation, {StaticOwner(), onAnswer});
}
