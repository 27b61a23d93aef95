#include "engine/data/Record.h"
#include "foundation/records/BackendRecords.h"
#include "foundation/utils/Lists.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/save/SaveManager.h"
#include "social/teams/TeamManager.h"
#include "social/teams/TeamSaveData.h"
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
  // A gift that is asked for again is refused because the first request was carried out.
  std::vector<std::string>& unanswered = TeamSaveData::UnansweredGiftMessageIds;
  const bool isRepeated = Game::Common::Contains(unanswered, messageId);
  if (!isRepeated) unanswered.push_back(messageId);
  SaveManager::SaveClass<TeamSaveData>();
  static Engine::Tracked calls;  // owns the callback between the backend client and the caller
  MarketingSDK::BackendServiceManager().SendQueryForJson<Game::Common::BackendStatusMessage>(
      "journeyPassAction", TeamGiftQuery,
      {&calls,
       [messageId, isRepeated, onComplete](bool, const Game::Common::BackendStatusMessage& status) {
         Log::Info("CollectTeamGift messageId : {}, Response : {}", messageId, status.ToString());
         const std::optional<bool> verdict = Game::Common::ReadVerdict(status);
         if (verdict) std::erase(TeamSaveData::UnansweredGiftMessageIds, messageId);
         onComplete(verdict && (*verdict || isRepeated));
         SaveManager::SaveClassAtFrameEnd<TeamSaveData>();
       }},
      {{"action", "getteamgift"}, {"request", Engine::ToText(request)}}, false, TeamGiftTimeoutSeconds, false);
}
