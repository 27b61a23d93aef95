// OldSaves.json was saved by a build that kept an economy ledger for each account, and the accounts for the device.
// Three devices have played one game on two servers, and the last changes of the phone and the tablet are unsent. The
// tablet has taken it up with a code and left its own game, at level 71 with 9,000 gold.
#include <fstream>

#include "engine/frame/SteppedClock.h"
#include "engine/storage/Preferences.h"
#include "player/GlobalSaveData.h"
#include "server/core/Store.h"
#include "support/DevicesTest.h"

namespace {

struct OldDevice {
  std::map<std::string, std::string> preferences;
  Engine::StoredRecords records;
  BOOST_DESCRIBE_CLASS(OldDevice, (), (preferences, records), (), ())
};
struct OldServerRecord {
  std::string kind, key, value;
  BOOST_DESCRIBE_CLASS(OldServerRecord, (), (kind, key, value), (), ())
};
struct OldSaves {
  std::map<std::string, OldDevice> devices;
  std::map<std::string, std::vector<OldServerRecord>> servers;  // by folder
  BOOST_DESCRIBE_CLASS(OldSaves, (), (devices, servers), (), ())
};

class OldSavesTest : public DevicesTest {
 protected:
  void SetUp() override {
    std::ifstream file(KNOTWELL_SOURCE "/tests/app/OldSaves.json");
    OldSaves saves;
    std::string error;
    ASSERT_TRUE(Engine::ReadJson(std::string(std::istreambuf_iterator(file), {}), saves, error)) << error;
    for (const auto& [name, device] : saves.devices) {
      Engine::SetDataRoot(_root / name);
      for (const auto& [key, text] : device.preferences) Engine::Preferences::SetText(key, text);
      Engine::RecordStoreFile(_root / name / "saves.db", _root / name / "saves.key").Write(device.records);
    }
    for (const auto& [folder, records] : saves.servers) {
      const std::filesystem::path path = _root / folder / "server.db";
      Server::Store store(path);  // makes the table
      Engine::SqlDatabase database(path);
      Engine::SqlStatement insert(database, "INSERT INTO records(kind, key, value) VALUES(?, ?, ?)");
      for (const OldServerRecord& record : records) {
        insert.Bind(1, record.kind);
        insert.Bind(2, record.key);
        insert.Bind(3, record.value);
        insert.Run();
      }
    }
    Time::UseSteppedClock(std::chrono::sys_days(std::chrono::year(2026) / 3 / 5));
  }

  void ExpectGame(const std::string& device, int level, int gold) {
    for (const char* server : Servers) {
      SCOPED_TRACE(Format("{} on {}", device, server));
      ASSERT_TRUE(StartOn(server, device));
      EXPECT_EQ(GlobalSaveData::Level(), level);
      EXPECT_EQ(GlobalSaveData::PlayerGold(), gold);
      EXPECT_EQ(Owned(), OnServer());
    }
  }

  static constexpr const char* Servers[] = {FriendsAddress, Address};
};

TEST_F(OldSavesTest, NothingIsLostOrCountedTwice) {
  ASSERT_TRUE(StartOn(NoServer, "phone"));
  EXPECT_EQ(GlobalSaveData::PlayerGold(), 2540);
  const auto devices = {"phone", "laptop", "tablet"};
  for (int visit = 0; visit < 2; ++visit)
    for (const char* device : devices)
      for (const char* server : Servers) ASSERT_TRUE(StartOn(server, device));
  for (const char* device : devices) ExpectGame(device, 44, 2740);
  LogOut();
  AnswerQuestion({71}, "yes");
  Exchange();
  ExpectGame("tablet", 71, 9000);
  ExpectGame("phone", 44, 2740);
}

// The tablet has taken up the game of the phone on one server, and was used on the other one since then.
TEST_F(OldSavesTest, TheGameOfAnotherPlayerIsNotMixedWithTheOwnOne) {
  Engine::SetDataRoot(_root / "tablet");
  {
    Engine::RecordStoreFile file(_root / "tablet" / "saves.db", _root / "tablet" / "saves.key");
    Engine::JsonValue accounts;
    std::string error;
    ASSERT_TRUE(Engine::ParseJson(file.Read("BackendAccounts")["ByServer"], accounts, error)) << error;
    const std::string player = *accounts[FriendsAddress]["userId"].AsText();
    file.Write({{"(player)", {{"id", player}}}});
    Engine::Preferences::SetText("MarketingSDK_ConstantUserId", player);
  }
  for (const char* server : Servers) ASSERT_TRUE(StartOn(server, "phone"));
  const int gold = GlobalSaveData::PlayerGold();
  for (int visit = 0; visit < 2; ++visit)
    for (const char* server : Servers) ASSERT_TRUE(StartOn(server, "tablet"));
  EXPECT_EQ(GlobalSaveData::Level(), 71);
  EXPECT_GE(GlobalSaveData::PlayerGold(), 9000);
  ExpectGame("phone", 44, gold);
}

}  // namespace
