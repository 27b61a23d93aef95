/*
 * Sends the requests of the team's event to the backend and turns each answer into a success flag
 * plus the parsed record. Each public method hands its field, its query and its own test of the
 * answer to SendTeamProgressiveQuery, which does the sending. Nothing is remembered between calls,
 * so it is for the caller to decide whether an answer still fits the event it holds.
 */
#include "events/team_progressive/TeamProgressiveEventBackendPlatform.h"

#include "engine/data/Record.h"
#include "foundation/utils/StaticOwner.h"
#include "sdk/backend/BackendServiceManager.h"
#include "sdk/core/MarketingSDK.h"

using Engine::Action;
using Game::Common::IsAccepted;

namespace {

struct TeamProgressiveEventBackendMutations {
  static constexpr const char* TeamProgressiveEventLeaderboardMutation =
      "mutation TeamProgressiveEventLeaderboardMutation {teamProgressiveEventLeaderboard}";
  static constexpr const char* TeamProgressiveEventSetPin =
      "mutation TeamProgressiveEventSetPin($pin: Int!) {teamProgressiveEventSetPin(pin: $pin)}";
  static constexpr const char* TeamProgressiveEventGetReward =
      "mutation TeamProgressiveEventGetReward($prev: Boolean!) {teamProgressiveEventGetReward(prev: $prev)}";
  static constexpr const char* TeamProgressiveEventGetChest =
      "mutation TeamProgressiveEventGetChest($chest: Int!, $prev: Boolean!) {teamProgressiveEventGetChest (chest: "
      "$chest, prev: $prev)}";
};
using Mutations = TeamProgressiveEventBackendMutations;

// With one of these codes a leaderboard answer fails even if it carries an event ID. The first is
// NoTeam, which the manager tells apart from other failures.
constexpr int ErrorCodes[] = {1045, 1054, 1055, 1056, 1057, 1058, 1059, 1060, 1061};

// `isSuccess` judges an answer that has arrived.
template <class T, class F>
void SendTeamProgressiveQuery(const char* field, const char* query, const BackendServiceManager::Variables& variables,
                              const Action<bool, T>& onComplete, F isSuccess) {
  // Both callables are copied into the lambda, as the answer comes after this function has
  // returned. The test runs only for an answer that was received, but the answer is handed on
  // either way.
  const auto onAnswer = [onComplete, isSuccess](bool isReceived, const T& answer) {
    onComplete(isReceived && isSuccess(answer), answer);
  };
  MarketingSDK::BackendServiceManager().SendQueryForJson<T>(field, query, Action<bool, T>(StaticOwner(), onAnswer),
                                                            variables);
}

}  // namespace

// Without an event in it, an answer with an unknown status code tells nothing about the event.
void TeamProgressiveEventBackendPlatform::GetTeamProgressiveEventLeaderboard(
    const Action<bool, TeamProgressiveEventLeaderboard>& onComplete) {
  SendTeamProgressiveQuery("teamProgressiveEventLeaderboard", Mutations::TeamProgressiveEventLeaderboardMutation, {},
                           onComplete, [](const TeamProgressiveEventLeaderboard& answer) {
                             // Status 0 succeeds even with an empty event ID. An answer with
                             // status 7 succeeds if it has an event ID and fails if not, while
                             // 1054 fails in both cases.
                             return std::ranges::find(ErrorCodes, answer.statusCode) == std::end(ErrorCodes) &&
                                    (answer.statusCode == 0 || !answer.eventID.empty());
                           });
}

void TeamProgressiveEventBackendPlatform::SetTeamProgressiveEventSetPin(
    int pin, const Action<bool, TeamProgressiveEventSetPin>& onComplete) {
  // Zero and negative codes count as accepted, 1 and above as refused.
  SendTeamProgressiveQuery("teamProgressiveEventSetPin", Mutations::TeamProgressiveEventSetPin, {{"pin", pin}},
                           onComplete, [](const TeamProgressiveEventSetPin& answer) { return answer.statusCode <= 0; });
}

void TeamProgressiveEventBackendPlatform::GetTeamProgressiveEventGetReward(const Action<bool, Message>& onComplete,
                                                                           bool prev) {
  // This test is reached only once an answer has been received, hence the fixed true.
  SendTeamProgressiveQuery("teamProgressiveEventGetReward", Mutations::TeamProgressiveEventGetReward, {{"prev", prev}},
                           onComplete, [](const Message& answer) { return IsAccepted(true, answer); });
}

void TeamProgressiveEventBackendPlatform::GetTeamProgressiveEventGetChest(int chest,
                                                                          const Action<bool, Message>& onComplete,
                                                                          bool prev) {
  // The chest is numbered from 1, as in ChestCollectInfo; it is not an index into chestRewards.
  SendTeamProgressiveQuery("teamProgressiveEventGetChest", Mutations::TeamProgressiveEventGetChest,
                           {{"chest", chest}, {"prev", prev}}, onComplete,
                           [](const Message& answer) { return IsAccepted(true, answer); });
}
