#include "social/leaderboards/LeaderboardBackendPlatform.h"

#include <algorithm>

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
constexpr const char* LeaderboardAction =
    "mutation LeaderboardAction($type: String!, $fbID: String, $friendIDs: [String], $userID: String, $accessToken: "
    "String, $score: Int) { \n                leaderboardAction(action : $type, data : {fbID: $fbID, friendIDs: "
    "$friendIDs, userID: $userID, accessToken: $accessToken, score: $score})\n            }";
constexpr int LeaderboardTimeout = 8;  // seconds
constexpr int MostPages = 200;         // a wrong number must not send requests without end

template <class T>
void SendLeaderboardQuery(const char* query, const BackendServiceManager::Variables& variables, bool usePingTest,
                          const std::optional<Engine::Cancellation>& cancellation, const Action<bool, T>& onComplete) {
  MarketingSDK::BackendServiceManager().SendQueryForJson<T>("leaderboardAction", query, onComplete, variables, false,
                                                            LeaderboardTimeout, usePingTest, cancellation);
}

// Collects the pages of one board, in whatever order they arrive.
template <class Data>
class PagedFetch : public std::enable_shared_from_this<PagedFetch<Data>> {
 public:
  PagedFetch(const char* type, std::optional<Engine::Cancellation> cancellation, const Action<bool, Data>& onComplete)
      : _type(type), _cancellation(std::move(cancellation)), _onComplete(onComplete) {}

  void RequestPage(int page) {
    const auto onAnswer = [self = this->shared_from_this()](bool isRead, const Data& answer) {
      self->OnPage(isRead, answer);
    };
    SendLeaderboardQuery<Data>(LeaderboardMutation, {{"type", _type}, {"page", page}}, true, _cancellation,
                               {StaticOwner(), onAnswer});
  }

 private:
  void OnPage(bool isRead, const Data& answer) {
    if (_hasFailed) return;
    if (!isRead) {
      _hasFailed = true;
      return _onComplete(false, {});
    }
    const bool isFirst = _pages.empty();
    if (isFirst && answer.totalPage <= 1) return _onComplete(true, answer);
    _pages.push_back(answer);
    int& count = _pages.front().totalPage;
    if (isFirst) {
      count = std::min(count, MostPages);
      for (int page = 2; page <= count; ++page) RequestPage(page);
    } else if (std::ssize(_pages) == count) {
      _onComplete(true, Merge());
    }
  }

  Data Merge() {
    std::sort(_pages.begin(), _pages.end(), [](const Data& a, const Data& b) { return a.currentPage < b.currentPage; });
    Data whole;
    std::size_t count = 0;
    for (Data& page : _pages) count += page.Rows().size();
    whole.Rows().reserve(count);
    for (Data& page : _pages) {
      auto& rows = page.Rows();
      whole.Rows().insert(whole.Rows().end(), std::move_iterator(rows.begin()), std::move_iterator(rows.end()));
    }
    return whole;
  }

  const char* const _type;
  const std::optional<Engine::Cancellation> _cancellation;
  const Action<bool, Data> _onComplete;
  std::vector<Data> _pages;  // the first one stays in front until all are there
  bool _hasFailed = false;
};

template <class Data>
void FetchBoard(const char* type, const std::optional<Engine::Cancellation>& cancellation,
                const Action<bool, Data>& onComplete) {
  std::make_shared<PagedFetch<Data>>(type, cancellation, onComplete)->RequestPage(1);
}

}  // namespace

void LeaderboardBackendPlatform::Initialize(const Engine::Cancellation& cancellation) { _cancellation = cancellation; }

void LeaderboardBackendPlatform::GetLeaderboardPlayers(LeaderboardMode mode,
                                                       const Action<bool, LeaderboardPlayerData>& onComplete) {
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
  const auto onAnswer = [onComplete](bool isRead, const BackendStatusMessage& answer) {
    if (!IsAccepted(isRead, answer))
      Log::Error("GetLeaderboardWeeklyReward failed !{}-{}", answer.statusCode, answer.statusMsg);
    onComplete(isRead ? ClaimAnswer(answer.statusCode == 0) : std::nullopt);
  };
  SendLeaderboardQuery<BackendStatusMessage>(LeaderboardMutation, {{"type", "weeklyGetReward"}}, false, _cancellation,
                                             {StaticOwner(), onAnswer});
}

void LeaderboardBackendPlatform::DisconnectFacebookToBackend(const std::string& fbID, const Action<bool>& onComplete) {
  const auto onAnswer = [onComplete](bool isRead, const BackendStatusMessage& answer) {
    if (!IsAccepted(isRead, answer)) Log::Error("DisconnectFacebookToBackend failed");
    onComplete(IsAccepted(isRead, answer));
  };
  SendLeaderboardQuery<BackendStatusMessage>(LeaderboardAction, {{"type", "friendFBConnectRemove"}, {"fbID", fbID}},
                                             false, _cancellation, {StaticOwner(), onAnswer});
}
