/*
 * Claims a team's gift from the backend. TeamGiftClaims ties the "team_gift" source to
 * CollectTeamGift, which sends the team and message ids in a journeyPassAction mutation and passes
 * the verdict read from the answer to the caller's callback.
 */
#include "engine/data/Record.h"
#include "foundation/records/BackendRecords.h"
#include "foundation/utils/StaticOwner.h"
#include "sdk/core/MarketingSDK.h"
#include "social/teams/TeamSaveData.h"
#include "store/season_pass/JourneyPassEventManager.h"

namespace {

constexpr const char* TeamGiftQuery = R"(mutation journeyPassAction($action: String!, $request: AWSJSON) {
                                journeyPassAction(action: $action, request : $request)
                            })";

}  // namespace

// For this source the claim's reward field carries the message id of the gift.
const ClaimSource JourneyPassEventManager::TeamGiftClaims("team_gift", [](const RewardClaim& claim,
                                                                          const Action<ClaimAnswer>& onAnswer) {
  CollectTeamGift(claim.reward, onAnswer);
});

void JourneyPassEventManager::CollectTeamGift(const std::string& messageId, const Action<ClaimAnswer>& onComplete) {
  const Engine::JsonValue request =
      Engine::JsonValue::Members{{"teamID", TeamSaveData::LatestJointTeamId()}, {"msgID", messageId}};
  // The flag is ignored, as the verdict comes from the status alone. Both captures are copies, so
  // they outlive this call.
  const auto onAnswer = [messageId, onComplete](bool, const Game::Common::BackendStatusMessage& status) {
    Log::Info("CollectTeamGift messageId : {}, Response : {}", messageId, status.ToString());
    onComplete(Game::Common::ReadVerdict(status));
  };
  MarketingSDK::BackendServiceManager().SendQueryForJson<Game::Common::BackendStatusMessage>(
      "journeyPassAction", TeamGiftQuery, {StaticOwner(), onAnswer},
      {{"action", "getteamgift"}, {"request", Engine::ToText(request)}});
}
