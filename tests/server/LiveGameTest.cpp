// The whole game with the server that players have.
#include "engine/storage/Files.h"
#include "player/GlobalSaveData.h"
#include "player/OwnedBalance.h"
#include "server/core/Backend.h"
#include "server/players/Player.h"
#include "support/LiveServer.h"
#include "support/WholeGameTest.h"

namespace {

class LiveGameTest : public WholeGameTest {
 protected:
  // Comes again after Kill: emplace replaces the former server with one in the new World. The
  // server has to stand before the game begins, and the wait ends when the user data has arrived
  // or the time is over.
  bool BeginWithServer() {
    Server.emplace(*World);
    return Begin() && World->RunUntil([] { return MarketingSDK::BackendServiceManager().UserDataDictionary(); }, 20);
  }
  void WinLevel() {
    Do("debug start");
    Do("debug win");
    World->Run(8);  // the rest of the moves is played out
    Do("tap GameSuccessPanel/continue");
    ASSERT_TRUE(WaitFor(GameState::Menu));
  }

  std::optional<LiveServer> Server;
};

TEST_F(LiveGameTest, TheServerHasTheBalancesOfTheGameWhateverWasLostOrRepeated) {
  ASSERT_TRUE(BeginWithServer());
  Do("debug level 30");
  for (const char* fault : {"lost", "twice", "503", "cut"}) {
    // The fault is set before the level is won, so that it meets the answer to the changes which
    // that level brings.
    Do(Engine::Format("debug server answer syncEvents {}", fault));
    WinLevel();
  }
  Do("debug gold 777");
  // The game ends right after the gold has changed, so the next start has to deliver whatever was
  // not sent yet.
  Kill();
  ASSERT_TRUE(BeginWithServer());
  WinLevel();
  World->Run(60);

  BackendServiceManager::UserData owned;
  OwnedBalance::AddAll(owned);
  EXPECT_GT(owned.size(), 5u);
  // The balances are collected while the game still runs. Then the world ends, before a second
  // backend opens the same directory.
  World.reset();
  Server::Backend backend(Engine::DataRoot() / "server");
  Server::Call call = backend.NewCall({}, {});
  const auto players = call.Records.List<Server::PlayerLedger>();
  ASSERT_EQ(players.size(), 1u);
  auto stored = players.front().second.UserData;
  for (const auto& [key, balance] : owned)
    if (!key.ends_with("Timer")) EXPECT_EQ(balance, Engine::ToText(stored[key])) << key;
}

// Both objects register themselves when the program starts. The subscription names the topic
// "live", and the operation publishes to that topic.
const Server::Subscription LiveNotes("testLiveNotes", [](Server::Call&) { return std::string("live"); });
const Server::Operation WriteLiveNote("testLiveNote", [](Server::Call& call) {
  call.Publish("live", Engine::JsonValue::Members{{"text", call.Argument<std::string>("text")}});
  return true;
});

TEST_F(LiveGameTest, MessagesArriveAndTheConnectionComesBack) {
  ASSERT_TRUE(BeginWithServer());
  BackendServiceManager& backend = MarketingSDK::BackendServiceManager();
  std::vector<std::string> received;
  int returns = 0;
  backend.Subscribe(
      {"subscription { testLiveNotes { text } }",
       {},
       {this, [&](const Engine::JsonValue& data) { received.push_back(*data["testLiveNotes"]["text"].AsText()); }},
       {this, [&] { ++returns; }}});
  const auto write = [&](const char* text) {
    backend.SendQuery("mutation W($t: String!) { testLiveNote(text: $t) }", {{"t", text}}, 8, {});
    World->Run(2);
  };
  World->Run(2);
  write("one");
  Do("debug server drop");
  World->Run(10);
  // There is no second call of Subscribe: the renewed connection has to bring the subscription
  // back by itself. The first connection does not count as a return, so the counter ends at 1.
  write("two");
  EXPECT_THAT(received, testing::ElementsAre("one", "two"));
  EXPECT_EQ(returns, 1);
}

}  // namespace
