/*
 * Sends the three GraphQL mutations of the team battle through one template, which has the answer
 * parsed as JSON into the record type that the caller names. Each public method folds the
 * transport result and the answer's status into one bool, and passes the record on in either case
 * so that the receiver can read the reason of a failure.
 */
#include "events/team_battle/TeamBattleEventBackendPlatform.h"

#include "engine/data/Record.h"
#include "foundation/utils/StaticOwner.h"
#include "sdk/backend/BackendServiceManager.h"
#include "sdk/core/MarketingSDK.h"

using Engine::Action;

namespace TeamBattleEventBackendMutations {

// GraphQL keys an answer by its field name, so the name inside the braces must stay equal to the
// field argument given to SendTeamBattleQuery.
constexpr const char* TeamBattleEventLeaderboardMutation =
    "mutation TeamBattleEventLeaderboardMutation {teamBattleLeaderboards}";
constexpr const char* TeamBattleEventSetMap = "mutation teamBattleSetMap($map: Int!) {teamBattleSetMap(map: $map)}";
constexpr const char* TeamBattleEventGetReward =
    "mutation TeamBattleEventGetReward($prev: Boolean!) {teamBattleGetReward(prev: $prev)}";

}  // namespace TeamBattleEventBackendMutations

namespace {

// A code outside this list does not count as an error in IsError. NoTeam (1045) and TooFewMembers
// (1076) are in it, so both reach the manager as failures.
constexpr int ErrorCodes[] = {1045, 1054, 1055, 1056, 1057, 1058, 1059, 1060, 1061, 1076, 1078};

bool IsError(int statusCode) { return std::ranges::find(ErrorCodes, statusCode) != std::end(ErrorCodes); }

template <class T, class F>
void SendTeamBattleQuery(const char* field, const char* mutation, const BackendServiceManager::Variables& variables,
                         F onAnswer) {
  MarketingSDK::BackendServiceManager().SendQueryForJson<T>(field, mutation, Action<bool, T>(StaticOwner(), onAnswer),
                                                            variables);
}

}  // namespace

void TeamBattleEventBackendPlatform::GetTeamBattleEventLeaderboard(
    const Action<bool, TeamBattleEventData>& onComplete) {
  SendTeamBattleQuery<TeamBattleEventData>(
      "teamBattleLeaderboards", TeamBattleEventBackendMutations::TeamBattleEventLeaderboardMutation, {},
      [onComplete](bool isReceived, const TeamBattleEventData& answer) {
        // An answer that arrives without an error code still fails if no battle is available.
        onComplete(isReceived && !IsError(answer.statusCode) && answer.available, answer);
      });
}

void TeamBattleEventBackendPlatform::SetTeamBattleEventSetMap(int map,
                                                              const Action<bool, TeamBattleSetMap>& onComplete) {
  // The key must match $map in the mutation, which declares it as a required Int.
  SendTeamBattleQuery<TeamBattleSetMap>("teamBattleSetMap", TeamBattleEventBackendMutations::TeamBattleEventSetMap,
                                        {{"map", map}}, [onComplete](bool isReceived, const TeamBattleSetMap& answer) {
                                          onComplete(isReceived && !IsError(answer.statusCode), answer);
                                        });
}

void TeamBattleEventBackendPlatform::GetTeamBattleEventGetRewards(const Action<bool, TeamBattleGetRewards>& onComplete,
                                                                  bool prev) {
  SendTeamBattleQuery<TeamBattleGetRewards>("teamBattleGetReward",
                                            TeamBattleEventBackendMutations::TeamBattleEventGetReward, {{"prev", prev}},
                                            [onComplete](bool isReceived, const TeamBattleGetRewards& answer) {
                                              // Success is judged by the shared IsAccepted here,
                                              // not by the ErrorCodes list.
                                              onComplete(Game::Common::IsAccepted(isReceived, answer), answer);
                                            });
}
