/*
 * Plays a second account against the server of the running game. As long as there is no token, any
 * action posts a sign-up, whose answer brings the token; later actions are GraphQL mutations sent
 * with it. Nothing here waits for an answer, so an action that follows too soon signs up again.
 */
#include "long/robustness/OtherPlayer.h"

#include "engine/data/Json.h"
#include "engine/net/NetHost.h"
#include "server/BuiltInServer.h"
#include "social/teams/TeamManager.h"

void OtherPlayer::Act(int action) {
  // The callback shares ownership of the token, so an answer that comes after this object is gone
  // still has a place to write to.
  if (_token->empty())
    return Post("/sign-up", "{}", [token = _token](const std::string& answer) {
      Engine::JsonValue account;
      std::string error;
      if (ParseJson(answer, account, error)) *token = *account["token"].AsText();
    });
  // The mate aims at the player's own team if there is one, and otherwise at a fixed one.
  const auto* team = TeamManager::MyPlayerTeamData() ? &*TeamManager::MyPlayerTeamData() : nullptr;
  const std::string teamId = team ? team->teamId : "simteam3";
  // The order matters: HostileAnswersTest calls some of these by index.
  const char* const queries[ActionCount] = {
      R"(mutation A($t: String!) { setUsername(username: "Other one") })",
      R"(mutation A($t: String!) { syncEvents(events: "[{\"number\": 9, \"key\": \"levelv2\", \"value\": 400, \"count\": 1}]") })",
      R"(mutation A($t: String!) { teamUserJoin(team_id: $t) })",
      R"(mutation A($t: String!) { teamAction(action: "healthRequest") })",
      R"(mutation A($t: String!) { teamMessageSend(team_id: $t, message: "hello", message_type: "0", message_content: "hello") { msg_id } })",
      R"(mutation A($t: String!) { teamMessageSend(team_id: $t, message: "{0} <b>%s", message_type: "77", message_content: "{") { msg_id } })",
      R"(mutation A($t: String!) { levelRaceAction(action: "join") })",
      R"(mutation A($t: String!) { teamUserLeave(team_id: $t) })"};
  const Engine::JsonValue::Members request{{"query", queries[action]},
                                           {"variables", Engine::JsonValue::Members{{"t", teamId}}}};
  Post("/graphql", ToText(request), [](const std::string&) {});
}

void OtherPlayer::Post(const std::string& path, const std::string& body,
                       std::function<void(const std::string& answer)> done) {
  const auto host = Engine::Http::Current().HostOf(BuiltInServer::Address);
  // Without a host at that address the action is silently dropped.
  if (!host) return;
  host->Answer({.Method = "POST",
                .Address = BuiltInServer::Address + path,
                .Headers = {{"Authorization", "Bearer " + *_token}},
                .Body = body},
               [done = std::move(done)](Engine::HttpAnswer answer) { done(answer.Body); });
}
