/*
 * Sends the GraphQL requests for teams and team chat and hands the parsed answers to the callers'
 * callbacks. Reading, changing and searching teams goes through SendTeamQuery, which turns the
 * answer into the record that the callback takes. Message pages, sent messages and the live
 * subscription go straight to the backend client, and a local `read` function picks the fields out
 * of the JSON. The only state is the owner of those `read` callbacks and the id of the one live
 * subscription.
 */
#include "sdk/backend/SocialGroupManager.h"

#include <algorithm>

#include "engine/data/Record.h"
#include "sdk/backend/BrivantaBackendController.h"
#include "sdk/core/util/UserUtils.h"

ENGINE_RECORD(TeamResponse);
ENGINE_RECORD(TeamCommonResponse);
ENGINE_RECORD(TeamMessage);
ENGINE_RECORD(std::vector<Team>);

namespace {

using TeamVariables = BackendServiceManager::Variables;

constexpr int SmallestMessageLimit = 30;

Engine::Tracked teamCalls;  // owns the callbacks between the backend client and the callers
// Zero means that no subscription is open.
int teamSubscription = 0;

BackendServiceManager& TeamBackend() { return MarketingSDK::BackendServiceManager(); }

// `T` is deduced from the callback: OnTeam makes it TeamResponse, OnDone makes it
// TeamCommonResponse. Changing a callback type in the header therefore also changes what the
// answer is parsed into.
template <class T>
void SendTeamQuery(const char* key, const char* query, const TeamVariables& variables,
                   const Engine::Action<bool, T>& onComplete, bool isCancelableWhenInBackground = false) {
  BrivantaBackendController::SendQueryForAwsJson<T>(
      key, query, variables, onComplete,
      {.Timeout = SocialGroupManager::TimeoutInSeconds, .IsCancelableWhenInBackground = isCancelableWhenInBackground});
}

// Creating and editing declare the same five required variables. An edit must therefore pass the
// unchanged settings too. For example, `isOpen` false with level 20 sends "closed" and 20.
TeamVariables TeamSettings(const std::string& name, const std::string& description, const std::string& logoIndex,
                           bool isOpen, int minLevel) {
  return {{"name", name},
          {"description", description},
          {"logo", logoIndex},
          {"team_type", isOpen ? "open" : "closed"},
          {"required_level", minLevel}};
}

// Reads a message, or logs why it is left out.
std::optional<TeamMessage> ReadTeamMessage(const Engine::JsonValue& from) {
  // An unreadable message gives an empty result, so it costs only itself and not the rest of its
  // page.
  TeamMessage message;
  std::string error;
  if (Engine::FromJson(from, message, error)) return message;
  Engine::Log::Error("A team message is unreadable: {}", error);
  return {};
}

}  // namespace

// Test success before `team`: a failed request also leaves `team` empty and would look like a
// player without a team.
void SocialGroupManager::GetMyTeam(const OnTeam& onComplete) {
  SendTeamQuery("getMyTeam", "query GetMyTeam{ getMyTeam }", {}, onComplete);
}

void SocialGroupManager::GetTeam(const std::string& teamId, const OnTeam& onComplete) {
  SendTeamQuery("getTeam", "query GetTeam($team_id: String!) { getTeam(team_id: $team_id) }", {{"team_id", teamId}},
                onComplete);
}

// The last argument lets this request be cancelled while the app is in the background. The other
// team queries keep the default, false.
void SocialGroupManager::GetSuggestedTeams(int level, const OnTeams& onComplete) {
  SendTeamQuery("getTeamSuggest",
                "query GetTeamSuggest($required_level: Int!) { getTeamSuggest(required_level: $required_level) }",
                {{"required_level", level}}, onComplete, true);
}

// The typed text travels as a variable and not inside the query, so quotes in it need no escaping.
void SocialGroupManager::GetTeamSearch(const std::string& text, const OnTeams& onComplete) {
  SendTeamQuery("getTeamSearch", "query GetTeamSearch($s: String!) { getTeamSearch(s: $s) }", {{"s", text}},
                onComplete);
}

// The answer holds a status but not the new team, so a caller who needs the team has to read it
// afterwards. A true result is not enough: with `statusCode` "1061", IsStatusOk() is false
// although the answer arrived.
void SocialGroupManager::CreateTeam(const std::string& name, const std::string& description,
                                    const std::string& logoIndex, bool isOpen, int minLevel, const OnDone& onComplete) {
  SendTeamQuery("teamCreate",
                "mutation TeamCreate($name: String!, $description: String!, $logo: String!, $team_type: String!, "
                "$required_level: Int!) { teamCreate(name: $name, description: $description, logo: $logo, "
                "team_type: $team_type, required_level: $required_level) }",
                TeamSettings(name, description, logoIndex, isOpen, minLevel), onComplete);
}

// Names no team, so the caller cannot choose which one is edited.
void SocialGroupManager::EditTeam(const std::string& name, const std::string& description, const std::string& logoIndex,
                                  bool isOpen, int minLevel, const OnDone& onComplete) {
  SendTeamQuery("teamEdit",
                "mutation TeamEdit($name: String!, $description: String!, $logo: String!, $team_type: String!, "
                "$required_level: Int!) { teamEdit(name: $name, description: $description, logo: $logo, "
                "team_type: $team_type, required_level: $required_level) }",
                TeamSettings(name, description, logoIndex, isOpen, minLevel), onComplete);
}

// A refusal arrives as a normal answer: `statusCode` "1052" reads as TeamReject, even when the
// callback's first value is true.
void SocialGroupManager::JoinTeam(const std::string& teamId, const OnDone& onComplete) {
  SendTeamQuery("teamUserJoin", "mutation TeamUserJoin($team_id: String!) { teamUserJoin(team_id: $team_id) }",
                {{"team_id", teamId}}, onComplete);
}

void SocialGroupManager::LeaveTeam(const std::string& teamId, const OnDone& onComplete) {
  SendTeamQuery("teamUserLeave", "mutation TeamUserLeave($team_id: String!) { teamUserLeave(team_id: $team_id) }",
                {{"team_id", teamId}}, onComplete);
}

void SocialGroupManager::ApplyUser(const std::string& userId, const OnDone& onComplete) {
  SendTeamQuery("teamUserApply", "mutation TeamUserApply($user_id: String!) { teamUserApply(user_id: $user_id) }",
                {{"user_id", userId}}, onComplete);
}

void SocialGroupManager::KickUser(const std::string& userId, const OnDone& onComplete) {
  SendTeamQuery("teamUserDelete", "mutation TeamUserDelete($user_id: String!) { teamUserDelete(user_id: $user_id) }",
                {{"user_id", userId}}, onComplete);
}

// Sends no target role, and the answer has none either. The new role is seen only when the team is
// read again. The same holds for DowngradeUser.
void SocialGroupManager::UpgradeUser(const std::string& userId, const OnDone& onComplete) {
  SendTeamQuery("teamUserUpgrade", "mutation TeamUserUpgrade($user_id: String!) { teamUserUpgrade(user_id: $user_id) }",
                {{"user_id", userId}}, onComplete);
}

void SocialGroupManager::DowngradeUser(const std::string& userId, const OnDone& onComplete) {
  SendTeamQuery("teamUserDowngrade",
                "mutation TeamUserDowngrade($user_id: String!) { teamUserDowngrade(user_id: $user_id) }",
                {{"user_id", userId}}, onComplete);
}

// Uses the query shared through the header. It requires only `$action`, so the user and message
// ids are left out.
void SocialGroupManager::SendTeamHealthRequest(const OnDone& onComplete) {
  SendTeamQuery("teamAction", TeamActionQuery, {{"action", "healthRequest"}}, onComplete);
}

// Reads one page of the chat. To go further back, the caller passes the token from the callback
// into the next call with the same team.
void SocialGroupManager::GetTeamMessages(const std::string& teamId, int limit, const std::string& nextToken,
                                         const OnMessages& onComplete) {
  // Small limits are raised: 10 asks for 30 messages, while 50 stays 50. A caller must be ready
  // for more messages than it asked for.
  TeamVariables variables{{"team_id", teamId}, {"limit", std::max(limit, SmallestMessageLimit)}};
  const char* query =
      "query GetTeamMessages($team_id: String!, $limit : Int! ) { getTeamMessages(team_id: $team_id, limit : $limit) { "
      "items { message created_at expired_at message_content message_type msg_id team_id user_id claim_list } "
      "nextToken } }";
  // The second query declares `$nextToken` as required, so the first page needs a query without
  // it. Both list the same item fields; a field added to one belongs in the other too.
  if (!nextToken.empty()) {
    variables.push_back({"nextToken", nextToken});
    query =
        "query GetTeamMessages($team_id: String!, $limit : Int! , $nextToken : String!) { getTeamMessages(team_id: "
        "$team_id, limit : $limit nextToken : $nextToken) { items { message created_at expired_at message_content "
        "message_type msg_id team_id user_id claim_list } nextToken } }";
  }
  // Runs after this method has returned, so it keeps its own copies of the callback and of the
  // raised limit.
  const auto read = [onComplete, most = std::max(limit, SmallestMessageLimit)](const BackendResponse& response) {
    const Engine::JsonValue& page = response.Data["getTeamMessages"];
    Messages messages;
    // Only readable messages count toward the limit. With a limit of 30 and 32 items, one of them
    // unreadable, the first 30 readable ones are kept.
    for (const Engine::JsonValue& item : page["items"].Items())
      if (auto message = ReadTeamMessage(item); message && std::ssize(messages) < most)
        messages.push_back(*std::move(message));
    // A missing or null token becomes an empty string. The caller must stop there, because passing
    // an empty token back asks for the newest page again.
    const std::string* token = page["nextToken"].AsText();
    onComplete(response.IsSuccess(), messages, token ? *token : std::string());
  };
  TeamBackend().SendQuery(query, variables, SocialGroupManager::TimeoutInSeconds, {&teamCalls, read});
}

// Sends a chat message in the player's language and returns the stored message as a map of texts,
// not as a TeamMessage.
void SocialGroupManager::SendTeamMessage(const std::string& teamId, const std::string& message,
                                         TeamChatMessageType kind, const std::string& messageContent,
                                         const OnSent& onComplete) {
  const auto read = [onComplete](const BackendResponse& response) {
    std::map<std::string, std::string> fields;
    // Null fields are left out, so the caller must expect missing names. Texts are copied as they
    // are, and other values are written out as text.
    for (const auto& [name, value] : response.Data["teamMessageSend"].Object())
      if (!value.IsNull()) fields[name] = value.IsText() ? *value.AsText() : Engine::ToText(value);
    onComplete(response.IsSuccess(), response.ErrorTypes, fields);
  };
  // The type is sent as the enumerator's number in text form: HealthRequest is the fourth, so it
  // goes out as "3". The order of TeamChatMessageType is thus part of the protocol, and a new type
  // belongs at its end.
  TeamBackend().SendQuery(
      "mutation TeamMessageSend($team_id: String!, $message: String!, $message_type: String!, $message_content: "
      "String, $lang: String) { teamMessageSend(team_id: $team_id, message: $message, message_type: $message_type, "
      "message_content: $message_content, lang: $lang){ msg_id user_id team_id message message_type message_content "
      "created_at expired_at } }",
      {{"team_id", teamId},
       {"message", message},
       {"message_type", std::to_string(static_cast<int>(kind))},
       {"message_content", messageContent},
       {"lang", UserUtils::GetLocaleLanguage()}},
      SocialGroupManager::TimeoutInSeconds, {&teamCalls, read});
}

void SocialGroupManager::SubscribeTeamMessages(const std::string& teamId, const Engine::Action<TeamMessage>& onMessage,
                                               const Engine::Action<>& onReconnected) {
  // Must come first: the new id overwrites the old one below, and then the old subscription could
  // no longer be ended.
  UnsubscribeTeamMessages();
  const auto read = [onMessage](const Engine::JsonValue& data) {
    const Engine::JsonValue& sent = data["teamMessageSent"];
    // Data without a message object is passed over silently, while an object that cannot be read
    // is logged by ReadTeamMessage.
    if (!sent.IsObject()) return;
    if (const auto message = ReadTeamMessage(sent)) onMessage(*message);
  };
  // Unlike the pages, this does not ask for `claim_list`, so the claims on a gift have to come
  // from GetTeamMessages.
  teamSubscription = TeamBackend().Subscribe(
      {"subscription TeamMessageSent($team_id: String!) { teamMessageSent(team_id: $team_id) { msg_id user_id team_id "
       "message message_type message_content created_at expired_at } }",
       BackendServiceManager::Variables{{"team_id", teamId}},
       {&teamCalls, read},
       onReconnected});
}

// The id is set to zero before the call, so a second call does nothing. Leaving a team does not
// call this; the caller has to.
void SocialGroupManager::UnsubscribeTeamMessages() {
  if (teamSubscription) TeamBackend().Unsubscribe(std::exchange(teamSubscription, 0));
}
