#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "sdk/backend/SocialGroupRecords.h"

// Sends the backend's team operations. Every callback runs once, in a later frame. After a failure it gets false and an
// empty record. A change can also arrive and be refused, so callers test success and the status of the response.
class SocialGroupManager {
 public:
  using Teams = std::vector<Team>;
  using Messages = std::vector<TeamMessage>;
  using OnTeam = Engine::Action<bool, TeamResponse>;
  using OnTeams = Engine::Action<bool, Teams>;
  using OnDone = Engine::Action<bool, TeamCommonResponse>;
  using OnMessages = Engine::Action<bool, Messages, std::string>;  // also gets the token of the next older page
  // Gets the types of the errors and the fields of the new message.
  using OnSent = Engine::Action<bool, std::vector<std::string>, std::map<std::string, std::string>>;

  static constexpr const char* TeamActionQuery =
      "mutation TeamAction($action: String!, $user_id: String, $msg_id: String) { teamAction(action: $action, user_id: "
      "$user_id, msg_id: $msg_id) }";
  static constexpr int TimeoutInSeconds = 8;

  static void GetMyTeam(const OnTeam& onComplete);
  static void GetTeam(const std::string& teamId, const OnTeam& onComplete);
  static void GetSuggestedTeams(int level, const OnTeams& onComplete);
  static void GetTeamSearch(const std::string& text, const OnTeams& onComplete);

  static void CreateTeam(const std::string& name, const std::string& description, const std::string& logoIndex,
                         bool isOpen, int minLevel, const OnDone& onComplete);
  static void EditTeam(const std::string& name, const std::string& description, const std::string& logoIndex,
                       bool isOpen, int minLevel, const OnDone& onComplete);
  static void JoinTeam(const std::string& teamId, const OnDone& onComplete);
  static void LeaveTeam(const std::string& teamId, const OnDone& onComplete);
  static void ApplyUser(const std::string& userId, const OnDone& onComplete);  // accepts a waiting player
  static void KickUser(const std::string& userId, const OnDone& onComplete);
  static void UpgradeUser(const std::string& userId, const OnDone& onComplete);
  static void DowngradeUser(const std::string& userId, const OnDone& onComplete);
  static void SendTeamHealthRequest(const OnDone& onComplete);

  // The backend returns at least 30 messages, if there are so many. An empty token asks for the newest ones.
  static void GetTeamMessages(const std::string& teamId, int limit, const std::string& nextToken,
                              const OnMessages& onComplete);
  static void SendTeamMessage(const std::string& teamId, const std::string& message, TeamChatMessageType kind,
                              const std::string& messageContent, const OnSent& onComplete = {});

  // Receives the messages of one team live. `onReconnected` runs when the connection is back after a break: messages
  // may have been missed. A new subscription replaces the last one.
  static void SubscribeTeamMessages(const std::string& teamId, const Engine::Action<TeamMessage>& onMessage,
                                    const Engine::Action<>& onReconnected = {});
  static void UnsubscribeTeamMessages();
};
