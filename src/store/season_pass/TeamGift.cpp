#include "engine/data/Record.h"
#include "foundation/records/BackendRecords.h"
#include "sdk/core/MarketingSDK.h"
#include "social/teams/TeamManager.h"
#include "store/season_pass/JourneyPassEventManager.h"

namespace {

constexpr const char* TeamGiftQuery = R"(mutation journeyPassAction($action: String!, $request: AWSJSON) {
                                journeyPassAction(action: $action, request : $request)
                            })";
constexpr int TeamGiftTimeoutSeconds = 8;

}  // namespace

void JourneyPassEventManager::CollectTeamGift(const std::string& messageId, const Action<bool>& onComplete) {
  const auto team = TeamManager::MyPlayerTeamData();
  const Engine::JsonValue request =
      Engine::JsonValue::Members{{"teamID", team ? team->teamId : std::string()}, {"msgID", messageId}};
  static Engine::Tracked calls;  // owns the callback between the backend client and the caller
  MarketingSDK::BackendServiceManager().SendQueryForJson<Game::Common::BackendStatusMessage>(
      "journeyPassAction", TeamGiftQuery,
      {&calls,
       [onComplete](bool success, const Game::Common::BackendStatusMessage& status) {
         onComplete(success && status.statusCode == 0);
       }},
      {{"action", "getteamgift"}, {"request", Engine::ToText(request)}}, false, TeamGiftTimeoutSeconds, false);
}
