/*
 * Gives a test a player at level 40 with teams unlocked, a scripted backend and a copy of the team
 * manager. Tests script an answer, call the manager, then run the World so that the answer can
 * arrive. The JSON builders are public and static, so test classes with another base can use them
 * too.
 */
#pragma once
#include "engine/assets/Templates.h"
#include "engine/data/Record.h"
#include "foundation/signals/ResourceSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "foundation/signals/TeamSignals.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/util/UserUtils.h"
#include "social/teams/TeamManager.h"
#include "social/teams/TeamSaveData.h"
#include "support/FakeBackend.h"
#include "support/GameTest.h"
#include "support/RecordedAnalytics.h"

// A team manager with a scripted backend. The player is "me"; "boss" leads the team, "mate" is a basic member.
class TeamFixture : public GameTest, public Engine::Tracked {
 protected:
  TeamFixture() {
    UserUtils::SetConstantUserId("me");
    GlobalSaveData::_level = 40;
    GlobalSaveData::_username = "Me";
    TeamSaveData::SetTeamUnlocked();
    Signals::Get<RequestDialogPanel>().AddListener(this, [this](const std::string& text) { Dialogs.push_back(text); });
    // Copied after the user id, level and unlock are set, so the manager finds them from its first
    // moment.
    Teams = Engine::Templates::Find("managers/teams")->Copy().Get<TeamManager>();
    World->RunUntil([] { return MarketingSDK::IsConnectedToInternet(); }, 5);
  }

 public:
  // The members are out of level order on purpose (30, 40, 90). The role applies to "me"; mate has
  // none and boss has 2.
  static std::string TeamJson(const std::string& id = "t1", int role = 0) {
    return Format(R"({"configs": {"TeamCreateCost": 300, "TeamCoLeaderCapacity": 1, "HealthStoreMax": 2},
      "team": {"team_id": "{}", "name": "Knots", "logo": "10", "team_type": "closed", "capacity": 3, "max_capacity": 50},
      "users": [{"user_id": "mate", "username": "Mate", "level": 30, "status": 1},
                {"user_id": "me", "username": "Me", "level": 40, "role": {}, "status": 1},
                {"user_id": "boss", "username": "Boss", "level": 90, "role": 2, "status": 1}],
      "user": {"nextHealthRequestTime": 1000}})",
                  id, role);
  }
  static std::string Notice(const std::string& by, const std::string& on = {}) {
    return Engine::WriteJson(TeamChatNotificationContent{by, by, on, on});
  }
  static Engine::JsonValue Message(const std::string& id, const std::string& user, const std::string& type,
                                   const std::string& content, std::int64_t time = 0) {
    // Type "0" is plain chat, so its content also fills the text member.
    return Engine::ToJson(TeamMessage{id, user, "t1", type == "0" ? content : "", type, content, time, 0, {}});
  }

 protected:
  void Enter(int role = 0) {
    Backend.Answer("getMyTeam", TeamJson("t1", role));
    Refresh();
  }
  void Refresh() {
    // The last argument lets a refresh through directly after another one.
    Teams->UpdateTeamInformation(false, true, {}, true);
    World->Run(0.1);
  }
  std::vector<std::string> Shown() const {
    std::vector<std::string> ids;
    for (const auto& message : Teams->TeamChatMessages()) ids.push_back(message->messageId);
    return ids;
  }
  // Matches anywhere in the query text, so "getTeam" would also count "getTeamMessages".
  int CountQueries(const std::string& text) const {
    return static_cast<int>(std::ranges::count_if(
        Backend.Queries, [&](const BackendQuery& query) { return query.Text.find(text) != std::string::npos; }));
  }

  // Members are destroyed in reverse order, so the manager reference goes before the backend.
  FakeBackend Backend;
  RecordedAnalytics Analytics;
  std::vector<std::string> Dialogs;
  Engine::Ref<TeamManager> Teams;
};
