#include "app/game/SceneReload.h"
#include "engine/data/Json.h"
#include "engine/storage/Files.h"
#include "foundation/signals/ResourceSignals.h"
#include "player/GlobalSaveData.h"
#include "sdk/backend/BackendServers.h"
#include "sdk/backend/LeaderboardRecords.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/util/UserUtils.h"
#include "support/FakeServer.h"
#include "support/WholeGameTest.h"

using Engine::JsonValue;

namespace {

// Two devices that take turns, and a server that keeps the saves and balances of each player.
class SecondDeviceTest : public WholeGameTest {
 protected:
  struct Player {
    JsonValue Saves = JsonValue::EmptyObject(), Balances = JsonValue::EmptyObject();
    std::int64_t Revision = 0, LastEvent = 0;
  };

  SecondDeviceTest() {
    BackendServers::Chosen = std::vector{BackendServer{"test", Address}};
    Server->Respond = [this](const JsonValue& query, const FakeServer::Answers& answer) {
      for (const char* field : {"getUserData", "syncEvents", "getSave", "putSave", "leaderboardAction"}) {
        if (query["query"].AsText()->find(field) == std::string::npos) continue;
        const JsonValue data = JsonValue::Members{{field, ToText(Result(field, query["variables"]))}};
        return answer({200, ToText(JsonValue::Members{{"data", data}})});
      }
      answer({500});
    };
  }
  ~SecondDeviceTest() override { BackendServers::Chosen.reset(); }

  // Starts the game on a device, which has its own data folder.
  bool Start(const std::string& device) {
    World.reset();
    Engine::SetDataRoot(_root / device);
    World.emplace();
    Kill();
    Engine::Http::Current().SetHost(Address, Server);
    return Begin();
  }

  JsonValue Result(const std::string& field, const JsonValue& variables) {
    Player& player = Players[Server->User];
    const auto read = [&variables](const char* name) {
      JsonValue value;
      std::string error;
      Engine::ParseJson(*variables[name].AsText(), value, error);
      return value;
    };
    if (field == "getUserData") return player.Balances;
    if (field == "getSave")
      return JsonValue::Members{
          {"revision", player.Revision},
          {"records", *variables["since"].AsWhole() < player.Revision ? player.Saves : JsonValue::EmptyObject()}};
    if (field == "putSave") {
      player.Saves.Merge(read("records"));
      return JsonValue::Members{{"statusCode", 0}, {"revision", ++player.Revision}};
    }
    if (field == "syncEvents") {
      const JsonValue events = read("events");
      for (const JsonValue& event : events.Items()) {
        if (*event["number"].AsWhole() <= player.LastEvent) continue;
        player.LastEvent = *event["number"].AsWhole();
        const std::string& key = *event["key"].AsText();
        const std::int64_t value = *event["value"].AsWhole(), count = *event["count"].AsWhole();
        const std::int64_t* before = player.Balances[key].AsWhole();
        player.Balances.Set(key, key == "levelv2" ? value : (before ? *before : 0) + value * count);
      }
      return JsonValue::Members{{"statusCode", 0}, {"last", player.LastEvent}};
    }
    return JsonValue::Members{{"statusCode", 0}, {"user_id", "player-1"}, {"password", Server->Passwords["player-1"]}};
  }

  static constexpr const char* Address = "https://backend.test";
  const std::filesystem::path _root = Engine::DataRoot();
  std::shared_ptr<FakeServer> Server = std::make_shared<FakeServer>();
  std::map<std::string, Player> Players;
};

TEST_F(SecondDeviceTest, LinkingAKnownAccountSwitchesToItsProgressAndKeepsTheOther) {
  ASSERT_TRUE(Start("first"));
  GlobalSaveData::SetLevelForDebug(40);
  Signals::Get<RequestCollectGold>().Dispatch(500, std::nullopt, true);
  TakeErrors();  // without a reason
  World->Run(20);
  EXPECT_EQ(UserUtils::UserId(), "player-1");
  EXPECT_EQ(Players["player-1"].Balances["coin"], 1500);

  ASSERT_TRUE(Start("second"));
  GlobalSaveData::SetLevelForDebug(3);
  World->Run(20);
  ASSERT_EQ(UserUtils::UserId(), "player-2");
  bool isConnected = false;
  MarketingSDK::BackendServiceManager().ConnectFacebook(
      "token", {}, {this, [&](bool success, const ConnectToFacebook&) { isConnected = success; }});
  ASSERT_TRUE(World->RunUntil([&] { return isConnected; }, 30));
  ASSERT_TRUE(World->RunUntil([] { return !Engine::Loop::Of<SceneReload>().IsRunning(); }, 30));
  World->Run(5);
  EXPECT_EQ(UserUtils::UserId(), "player-1");
  EXPECT_EQ(GlobalSaveData::Level(), 40);
  EXPECT_EQ(GlobalSaveData::PlayerGold(), 1500);
  EXPECT_EQ(Players["player-2"].Balances["levelv2"], 3) << "the other player's progress is still there";

  GlobalSaveData::SetLevelForDebug(41);
  World->Run(20);
  ASSERT_TRUE(Start("first"));
  World->Run(20);
  EXPECT_EQ(GlobalSaveData::Level(), 41);
  EXPECT_EQ(GlobalSaveData::PlayerGold(), 1500);
  EXPECT_EQ(Players["player-1"].Balances["coin"], 1500);
}

}  // namespace
