#pragma once
#include "app/game/SceneReload.h"
#include "engine/data/Record.h"
#include "engine/storage/Files.h"
#include "engine/storage/RecordStoreFile.h"
#include "foundation/enums/EconomyWords.h"
#include "foundation/signals/ResourceSignals.h"
#include "player/GlobalSaveData.h"
#include "player/OwnedBalance.h"
#include "sdk/backend/BackendServers.h"
#include "sdk/backend/LeaderboardRecords.h"
#include "sdk/core/MarketingSDK.h"
#include "server/core/Host.h"
#include "support/FakeServer.h"
#include "support/WholeGameTest.h"

// Devices of one player that take turns, and the servers on which they play.
class DevicesTest : public WholeGameTest {
 protected:
  ~DevicesTest() override { BackendServers::Chosen.reset(); }

  // Starts the game on a device, which has its own data folder, and lets it exchange what has changed.
  bool Start(const std::string& device, bool isOnline = true) { return StartOn(Address, device, isOnline); }
  bool StartOn(const std::string& server, const std::string& device, bool isOnline = true);  // see below
  void SetOnline(const std::string& server, bool isOnline);  // whether it answers from now on
  // Long enough for the saves, too.
  void Exchange() {
    World->Run(20);
    World->RunUntil([] { return !Engine::Loop::Of<SceneReload>().IsRunning(); }, 30);
    World->Run(10);
  }

  // Links the social account, which belongs to the player who was linked first, and agrees to play his game.
  bool Link(const std::string& agreedOwner = "") {
    std::optional<ConnectToFacebook> answer;
    MarketingSDK::BackendServiceManager().ConnectFacebook(
        "ann_7", {}, {this, [&](bool, const ConnectToFacebook& received) { answer = received; }}, {}, agreedOwner);
    if (!World->RunUntil([&] { return answer.has_value(); }, 30)) return false;
    if (answer->statusCode != 0) return agreedOwner.empty() && Link(answer->owner);
    Exchange();
    return true;
  }
  // Starts both devices, each at this level at least, and links them.
  void LinkBoth(int level = 1) {
    for (const char* device : {"first", "second"}) {
      ASSERT_TRUE(Start(device));
      ASSERT_TRUE(Link());
      if (level > GlobalSaveData::Level()) GlobalSaveData::SetLevelForDebug(level);
      Exchange();
    }
  }
  // Logs in as in the options: as somebody to choose, or with the code of another device.
  void LogIn(const std::string& code = "person2");
  std::string LogInForCode();       // returns the following
  static std::string DeviceCode();  // as the options show it for other devices
  void LogOut();
  // Answers a yes/no question, which must name these levels.
  void AnswerQuestion(const std::vector<int>& levels, const char* answer, float secondsAfterwards = 1);
  void Earn(int gold) {
    Signals::Get<RequestCollectGold>().Dispatch(gold, DiffInfo{DiffReason::level_end, DiffReasonAction::complete_level},
                                                true);
  }
  void Spend(int gold) {
    Signals::Get<RequestSpendGold>().Dispatch(gold, DiffInfo{DiffReason::level_end, DiffReasonAction::complete_level},
                                              true);
  }

  static void Send(const char* query, const char* name, const char* value) {
    MarketingSDK::BackendServiceManager().SendQuery(query, {{name, value}}, 8, {});
  }
  // Another device of the player saves a new name.
  static void RenameElsewhere(const std::string& name = "Eve") {
    const auto now = std::chrono::floor<std::chrono::milliseconds>(Engine::Time::Utc().time_since_epoch()).count();
    const Engine::StoredRecords records{
        {"GlobalSaveData",
         {{"_username", '"' + name + '"'}, {"(changed)", R"({"_username":)" + std::to_string(now) + '}'}}}};
    Send("mutation($records: AWSJSON!) { putSave(records: $records) }", "records", Engine::WriteJson(records).c_str());
  }

  static BackendServiceManager::UserData Owned() {
    BackendServiceManager::UserData owned;
    OwnedBalance::AddAll(owned);
    std::erase_if(owned, [](const auto& balance) { return balance.first.ends_with("Timer"); });
    return owned;
  }
  // What the server knows of the player, with the keys that the game owns.
  BackendServiceManager::UserData OnServer() {
    Engine::JsonValue stored;
    std::string error;
    const auto onResponse = [&](const BackendResponse& response) {
      Engine::ParseJson(*response.Data["getUserData"].AsText(), stored, error);
    };
    MarketingSDK::BackendServiceManager().SendQuery("query { getUserData }", {}, 8, {this, onResponse});
    World->RunUntil([&] { return stored.IsObject(); }, 10);
    BackendServiceManager::UserData balances = Owned();
    for (auto& [key, balance] : balances) balance = stored[key].IsText() ? *stored[key].AsText() : "0";
    return balances;
  }

  // The devices share these two servers.
  static constexpr const char *Address = "https://backend.test", *FriendsAddress = "https://friend.test";
  // Each device also has one inside its game, and can play without any.
  static constexpr const char *Home = "", *NoServer = "none";
  std::string FirstFault;  // disturbs the next start of a device, such as "journeyPassAction/info 503"
  const std::filesystem::path _root = Engine::DataRoot();

 private:
  std::filesystem::path FolderOf(const std::string& server) const;
};
