/*
 * Sends the team actions for lives to the backend. They share one query and one timeout in
 * SendTeamAction, and differ in the action's name, the message id and the type of the answer.
 */
#include "social/teams/TeamBackendPlatform.h"

#include "engine/data/Record.h"
#include "sdk/backend/SocialGroupManager.h"
#include "sdk/core/MarketingSDK.h"

ENGINE_RECORD(TeamHealthStoreResponseMessage);

namespace {

// T follows from the callback: the list is read as TeamHealthStoreResponseMessage, the other
// answers as TeamCommonResponse.
template <class T>
void SendTeamAction(const BackendServiceManager::Variables& variables, const Engine::Action<bool, T>& onComplete) {
  MarketingSDK::BackendServiceManager().SendQueryForJson<T>("teamAction", SocialGroupManager::TeamActionQuery,
                                                            onComplete, variables,
                                                            {.Timeout = SocialGroupManager::TimeoutInSeconds});
}

}  // namespace

std::string TeamHealthStoreResponseMessage::ToString() const {
  if (list.empty()) return "list : Empty";
  std::string text;
  // Each life gets a line of its own, so the text ends with a line break unless the list is empty.
  for (const TeamHealthStore& life : list)
    text += "{MsgId : " + life.msg_id + ", UserId : " + life.user_id + ", username : " + life.username + "}\n";
  return text;
}

void TeamBackendPlatform::GetHealthList(const Engine::Action<bool, TeamHealthStoreResponseMessage>& onComplete) {
  SendTeamAction({{"action", "healthListV2"}}, onComplete);
}

void TeamBackendPlatform::SendTeamHealth(const std::string& requestMessageId, const OnDone& onComplete) {
  SendTeamAction({{"msg_id", requestMessageId}, {"action", "healthSendV2"}}, onComplete);
}

// Takes the msg_id of an entry that GetHealthList has returned.
void TeamBackendPlatform::SendTeamHealthCollectV2(const std::string& messageId, const OnDone& onComplete) {
  SendTeamAction({{"msg_id", messageId}, {"action", "healthCollectV2"}}, onComplete);
}
