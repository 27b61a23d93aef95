/*
 * Checks how a player changes the username and what an invitation text contains. A fake backend
 * records the names it is asked for and keeps the answer callback, so a test decides when and how
 * the server replies. The name, its flag and its change count are static, as is the chosen server,
 * so they are set before use and cleared afterwards.
 */
#include "engine/device/ShareSheet.h"
#include "player/GlobalSaveData.h"
#include "player/PlayerUtils.h"
#include "sdk/backend/BackendServers.h"
#include "sdk/core/MarketingSDK.h"
#include "support/GameTest.h"

using namespace Game::Common::Utils;
using testing::ElementsAre;

namespace {

class PlayerTest : public GameTest {
 protected:
  struct Backend : BackendServiceManager {
    void SetUsername(const std::string& username, const UsernameAnswer& onComplete) override {
      Asked.push_back(username);
      // Nothing is answered here. A test calls Answer later, which lets it look at the state while
      // the request is still pending.
      Answer = onComplete;
    }
    std::vector<std::string> Asked;
    UsernameAnswer Answer;
  };

  void SetUp() override {
    MarketingSDK::UseBackend(&Server);
    GlobalSaveData::_username = "old";
    GlobalSaveData::_usernameSet = true;
    GlobalSaveData::_usernameChangeCount = 0;
  }
  void TearDown() override {
    // Server is a member of the fixture and is destroyed with it, so the SDK must let go of its
    // pointer first.
    MarketingSDK::UseBackend(nullptr);
    GlobalSaveData::_username.clear();
    GlobalSaveData::_usernameSet = false;
    GlobalSaveData::_usernameChangeCount = 0;
    GameTest::TearDown();
  }
  Action<bool, bool> Note() {
    return {&Me, [this](bool success, bool wasWord) { Results.push_back({success, wasWord}); }};
  }

  Tracked Me;
  Backend Server;
  std::vector<std::pair<bool, bool>> Results;
};

TEST_F(PlayerTest, WhenWaitingForTheBackendTheNameChangesOnlyIfAccepted) {
  SetUsername("rude", true, Note());
  EXPECT_EQ(GlobalSaveData::_username, "old");
  // This code marks the word itself as refused, so the second flag of the result is true. Any
  // other failure, such as the next one, leaves it false.
  Server.Answer(false, {"1061"}, "");
  SetUsername("late", true, Note());
  Server.Answer(false, {"7"}, "");
  EXPECT_EQ(GlobalSaveData::_username, "old");
  // Refused attempts do not count as changes.
  EXPECT_EQ(GlobalSaveData::_usernameChangeCount, 0);
  SetUsername("good", true, Note());
  Server.Answer(true, {}, "");
  EXPECT_EQ(GlobalSaveData::_username, "good");
  EXPECT_EQ(GlobalSaveData::_usernameChangeCount, 1);
  EXPECT_THAT(Results, ElementsAre(std::pair(false, true), std::pair(false, false), std::pair(true, false)));
}

TEST_F(PlayerTest, WithoutWaitingTheNameChangesImmediately) {
  SetUsername("new", false, Note());
  EXPECT_EQ(GlobalSaveData::_username, "new");
  // Success is reported although the backend has not answered; it is still asked for the name.
  EXPECT_THAT(Results, ElementsAre(std::pair(true, false)));
  EXPECT_THAT(Server.Asked, ElementsAre("new"));
}

TEST_F(PlayerTest, AnInvitationNamesTheServerOnlyIfFriendsCanJoinIt) {
  std::vector<std::string> shared;
  Engine::ShareSheet::Current().Shown.Add(&Me, [&](const std::string& text) { shared.push_back(text); });
  // The last value tells whether the address should appear. It does not if the server's own flag
  // is false, or if the host is a loopback or unspecified address, which a friend's device could
  // not use. The host name is compared without regard to letter case.
  const std::pair<BackendServer, bool> cases[] = {
      {{"private", "http://well.test:8470", true}, true},  {{"private", "http://well.test:8470", false}, false},
      {{"private", "http://127.0.0.1:8470", true}, false}, {{"private", "http://LocalHost:8470", true}, false},
      {{"private", "http://0.0.0.0:8470", true}, false},   {{"private", "http://[::1]:8470", true}, false}};
  for (const auto& [server, isNamed] : cases) {
    BackendServers::Chosen = std::vector{server};
    Invite("menu_options");
    EXPECT_EQ(shared.back().ends_with(" --server " + server.address), isNamed) << shared.back();
    EXPECT_EQ(shared.back().find("{["), std::string::npos);
  }
  // The choice is static and would otherwise stay in force for later tests.
  BackendServers::Chosen.reset();
}

}  // namespace
