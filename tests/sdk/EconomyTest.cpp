/*
 * Checks that a change of a balance is counted once by the backend, however often requests are
 * lost or the game is killed. The first tests drive an EconomyLedger directly and replay its
 * unsent events to compare the sums. The others run the SDK against a fake server: Earn changes
 * the purse and reports the change, Respond counts the events that arrive and answers with the
 * server's balance, and an observer set in StartGame writes that balance back to the purse. In the
 * end the purse and the server's Coins must agree.
 */
#include <random>

#include "ModuleTest.h"
#include "sdk/backend/BackendServers.h"
#include "sdk/backend/EconomySync.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/TimeManager.h"
#include "support/FakeServer.h"

using Engine::JsonValue;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;
using Balances = EconomyLedger::Balances;

namespace {

constexpr std::int64_t Now = 1'000'000;

// The 5 coins appended before Open do not appear, because the opening balance of 70 covers them. A
// timer is sent as the seconds it has left, 1003600 - 1000000 = 3600, so one that ended at 900000
// yields nothing, like a balance of zero. A level goes as its value with a count of 1.
TEST(EconomyLedgerTest, ANewAccountHearsOfEverything) {
  EconomyLedger ledger{.reported = Balances()};
  ledger.Append({.key = "coin", .value = 1, .count = 5});  // Open reports it
  ledger.Open(
      {{"coin", "70"}, {"levelv2", "12"}, {"doubleBoostTimer", "1003600"}, {"healthTimer", "900000"}, {"star", "0"}},
      Now);
  std::vector<std::string> sent;
  for (const EconomyEvent& event : ledger.unsent)
    sent.push_back(Engine::Format("{0} {1} {2}", event.key, event.value, event.count));
  EXPECT_THAT(sent, ElementsAre("coin 1 70", "doubleBoostTimer 1 3600", "levelv2 12 1"));
}

// Whatever the backend has counted before, and whether a time has run out before the next one was won.
TEST(EconomyLedgerTest, TimesThatAreWonWithoutANetworkAreCombined) {
  std::mt19937 random(1);
  for (int round = 0; round < 200; ++round) {
    EconomyLedger ledger{.isOpen = true};
    // No timer, one that ends 20,000 seconds after Now, and one that never runs out here, since
    // 300 steps of less than 5,000 seconds end before 2,500,000. The ledger is told none of them,
    // so its combined events must suit all three.
    Balances expected[] = {{}, {{"healthTimer", std::to_string(Now + 20'000)}}, {{"healthTimer", "9000000"}}};
    std::int64_t time = Now;
    for (int i = 0; i < 300; ++i) {
      EconomyEvent event{.key = "healthTimer", .value = static_cast<int>(random() % 3600), .count = 1, .time = time};
      // This must come before the move into the ledger, which gives the event away.
      for (Balances& balances : expected) EconomyLedger::Apply(event, balances);
      ledger.Append(std::move(event));
      time += static_cast<std::int64_t>(random() % 5000);
    }
    EXPECT_LE(ledger.unsent.size(), EconomyLedger::MostInARequest + 2);
    Balances counted[] = {{}, {{"healthTimer", std::to_string(Now + 20'000)}}, {{"healthTimer", "9000000"}}};
    for (const EconomyEvent& event : ledger.unsent)
      for (Balances& balances : counted) EconomyLedger::Apply(event, balances);
    for (std::size_t i = 0; i < std::size(counted); ++i) ASSERT_EQ(counted[i], expected[i]) << round;
  }
}

TEST(EconomyLedgerTest, MonthsWithoutANetworkStayAShortList) {
  EconomyLedger ledger{.isOpen = true};
  for (int i = 0; i < 10'000; ++i) {
    ledger.Append({.key = "coin", .source = "level_end", .value = 1, .count = 10, .time = Now});
    // Odd rounds spend 20 and even rounds nothing, so the balance runs 10, 10, 20, 0 and starts
    // again. It touches zero without going below, which makes the order of the combined events
    // matter.
    ledger.Append({.key = "coin", .source = "purchase", .value = 1, .count = i % 2 ? -20 : 0, .time = Now});
    ledger.Append({.key = "levelv2", .value = i + 2, .count = 1, .time = Now});
    ledger.Append({.key = "star", .claim = std::to_string(i), .value = 1, .count = 1, .time = Now});
  }
  EXPECT_LT(ledger.unsent.size(), 1010u);
  int coins = 0, level = 0, stars = 0;
  std::int64_t last = 0;
  for (const EconomyEvent& event : ledger.unsent) {
    // Combining must keep the numbers rising, because a server that counts like Respond skips a
    // number not above the last one it counted.
    EXPECT_GT(event.number, last);
    last = event.number;
    // The sum grows inside the check, so it is tested after each coin event: a purchase must not
    // move ahead of the earnings that paid for it.
    if (event.key == "coin") EXPECT_GE(coins += event.value * event.count, 0);
    if (event.key == "star") stars += event.count;
    if (event.key == "levelv2") level = event.value;
  }
  EXPECT_EQ(stars, 10'000);
  EXPECT_EQ(coins, 10'000 * 10 - 5'000 * 20);
  EXPECT_EQ(level, 10'001);
}

struct PurseSave {
  static inline int Coins = 0;
  static constexpr MergeRule Merging[] = {{Merge::Newest, "Coins"}};
  BOOST_DESCRIBE_CLASS(PurseSave, (), (Coins), (), ())
};
const SaveDefinitionClass<PurseSave> purseSaved(SaveFieldType::Synced);

// A game with one balance, and a server that counts it as a real one would.
class EconomyTest : public ModuleTest {
 protected:
  EconomyTest() {
    Server->Respond = [this](const JsonValue& query, const FakeServer::Answers& answer) { Respond(query, answer); };
  }
  ~EconomyTest() override { BackendServers::Chosen.reset(); }

  // Stands for a new process of the game and may be called repeatedly; the server, its Coins and
  // its Counted numbers live on in the fixture. The host and the server list are set before the
  // SDK starts. The first request is only issued here, so tests run the world afterwards to let it
  // finish.
  void StartGame() {
    World.reset();
    World.emplace();
    Engine::Http::Current().SetHost("https://b.test", Server);
    BackendServers::Chosen = std::vector{BackendServer{"test", "https://b.test", false}};
    MarketingSDK::Start();
    Backend().OnBalancesNeeded.Add(
        this, [](BackendServiceManager::UserData& balances) { balances["coin"] = std::to_string(PurseSave::Coins); });
    Backend().OnUserDataUpdated.Add(this, [this](const std::vector<std::string>& changed) {
      ++Updates;
      if (std::find(changed.begin(), changed.end(), "coin") != changed.end())
        PurseSave::Coins = std::stoi(Backend().UserDataDictionary()->at("coin"));
    });
    Backend().GetUserDataRequestWithAllKeys();
  }
  static BackendServiceManager& Backend() { return MarketingSDK::BackendServiceManager(); }
  // Changes the purse before reporting the change. The event has a value of 1 and the coins as its
  // count, so Respond adds 1 * coins, which may be negative for spending.
  static void Earn(int coins) {
    PurseSave::Coins += coins;
    SaveManager::SaveClassAtFrameEnd<PurseSave>();
    Backend().SyncData("coin", "none", "test", 1, coins, true);
  }

  // Loss comes in two kinds. With LossPercent at 40, about 20 of 100 requests never arrive, and
  // about 20 arrive but are treated as lost on the way back.
  void Respond(const JsonValue& query, const FakeServer::Answers& answer) {
    const bool isLost = Chance(LossPercent);
    if (isLost && Chance(50)) return answer({});  // the request did not arrive
    std::vector<EconomyEvent> events;
    std::string error;
    ASSERT_TRUE(Engine::ReadJson(*query["variables"]["events"].AsText(), events, error)) << error;
    ++Requests;
    // A refusal leaves before anything is counted, so the game has to send the same events again.
    // Requests without events are not refused.
    if (!events.empty() && Chance(RefusalPercent))
      return answer({200, R"({"data": {"syncEvents": "{\"statusCode\": 1045}"}})"});
    for (const EconomyEvent& event : events) {
      std::int64_t& last = Counted.last[event.device];
      // Makes repeated sending harmless: if 7 was the last number of this device, a request with
      // 6, 7 and 8 adds only 8.
      if (event.number <= last) continue;
      last = event.number;
      Coins += event.value * event.count;
    }
    // A copy, so that a wrong number goes into the answer without spoiling the server's own
    // record.
    CountedChanges told = Counted;
    if (WrongLast != 0)
      for (auto& [device, last] : told.last) last = WrongLast;
    const std::string result =
        ToText(JsonValue::Members{{"statusCode", 0},
                                  {"counted", Engine::WriteValue(Engine::ValueTypeOf<CountedChanges>(), &told)},
                                  {"userData", JsonValue::Members{{"coin", std::to_string(Coins)}}}});
    // In the lost case the events are already counted but the game hears nothing, and its next
    // attempt brings them again.
    if (!isLost) answer({200, ToText(JsonValue::Members{{"data", JsonValue::Members{{"syncEvents", result}}}})});
  }
  bool Chance(int percent) { return static_cast<int>(Random() % 100) < percent; }

  std::shared_ptr<FakeServer> Server = std::make_shared<FakeServer>();
  // The seed is fixed to make runs repeatable. Server and tests draw from the same sequence, so
  // one more draw anywhere shifts all later ones.
  std::mt19937 Random{7};
  int LossPercent = 0, RefusalPercent = 0, Coins = 0, Updates = 0, Requests = 0;
  CountedChanges Counted;
  std::int64_t WrongLast = 0;
};

TEST_F(EconomyTest, EveryChangeCountsOnceWhateverIsLostOrKilled) {
  StartGame();
  World->Run(1);
  LossPercent = 40;
  RefusalPercent = 20;
  int total = 0;
  for (int round = 0; round < 40; ++round) {
    for (int i = 0; i < 5; ++i) {
      const int earned = static_cast<int>(Random() % 100), gift = Chance(10) ? 1000 : 0;
      Earn(earned);
      if (Chance(20)) Backend().GetUserDataRequestWithAllKeys();
      // A gift is added on the server alone; the purse learns of it only through an answer.
      Coins += gift;
      total += earned + gift;
      World->Run(static_cast<double>(Random() % 100) / 20);
      // Holds at any moment, since the purse may lag behind by gifts but exceeds the total if a
      // change is added twice.
      ASSERT_LE(PurseSave::Coins, total) << "round " << round;
    }
    if (Chance(30)) StartGame();  // without a word to the old process
  }
  LossPercent = RefusalPercent = 0;
  // Time for the waiting events to get through before the last request fetches the final balance.
  World->Run(40);
  Backend().GetUserDataRequestWithAllKeys();
  World->Run(5);
  EXPECT_EQ(PurseSave::Coins, Coins);
  EXPECT_EQ(Coins, total);
  EXPECT_GT(Coins, 1000);
}

TEST_F(EconomyTest, ADayWithoutANetworkIsMadeUpFor) {
  StartGame();
  World->Run(1);
  Server->IsDown = true;
  for (int i = 0; i < 600; ++i) {
    // 400 rounds earn 5 and 200 rounds spend 1, which makes 2000 - 200 = 1800. The rounds of 144
    // seconds add up to 86,400, one day.
    Earn(i % 3 ? 5 : -1);
    World->Run(144, 4);
  }
  // Restarting while the server is still down means the changes can only come from what was saved.
  StartGame();
  World->Run(60);
  EXPECT_EQ(Coins, 0);
  Server->IsDown = false;
  World->Run(60);
  EXPECT_EQ(Coins, 1800);
  EXPECT_EQ(PurseSave::Coins, 1800);
}

TEST_F(EconomyTest, LedgersThatBelongToNoGameAreDropped) {
  StartGame();
  for (const char* game : {"left", "lost"}) EconomySave::Ledgers[game].unsent.emplace_back();
  // Only "left" gets an account, which is what keeps its ledger through the restart while "lost"
  // disappears.
  BackendAccounts::Games["left"].level = 7;
  SaveManager::SaveAll();
  StartGame();
  EXPECT_THAT(EconomySave::Ledgers,
              testing::UnorderedElementsAre(testing::Key("left"), testing::Key(SaveManager::Player())));
}

TEST_F(EconomyTest, AWrongNumberInTheAnswerDoesNoHarm) {
  StartGame();
  World->Run(1);
  // One number lies far beyond anything sent and the other is low. Neither may make the game drop
  // or repeat a change, so two earnings of 5 end as 10.
  for (const std::int64_t last : {std::numeric_limits<std::int64_t>::max(), std::int64_t{1}}) {
    WrongLast = last;
    Requests = 0;
    Earn(5);
    World->Run(30);
    EXPECT_LT(Requests, 7) << "each attempt waits longer than the last one";
  }
  WrongLast = 0;
  World->Run(60);
  EXPECT_EQ(Coins, 10);
  EXPECT_EQ(PurseSave::Coins, 10);
}

TEST_F(EconomyTest, TimesAreThoseOfTheBackendThoughTheDevicesClockIsAhead) {
  const auto now = [] { return TimeManager::GetUtcNowUnixSeconds(); };
  constexpr std::int64_t ahead = 5 * 86400;
  StartGame();
  World->Run(1);
  std::vector<EconomyEvent> sent;
  Server->Respond = [&](const JsonValue& query, const FakeServer::Answers& answer) {
    std::string error;
    Engine::ReadJson(*query["variables"]["events"].AsText(), sent, error);
    const std::string result =
        ToText(JsonValue::Members{{"statusCode", 0},
                                  {"now", now() - ahead},
                                  {"userData", JsonValue::Members{{"healthTimer", now() - ahead + 3600}}}});
    answer({200, ToText(JsonValue::Members{{"data", JsonValue::Members{{"syncEvents", result}}}})});
  };
  Backend().GetUserDataRequestWithAllKeys();
  World->Run(1);
  // The server's end of the timer lies 5 days behind the device's clock. It must be shifted by
  // that difference, so that 3600 seconds remain on the device too.
  EXPECT_NEAR(std::stod(Backend().UserDataDictionary()->at("healthTimer")), static_cast<double>(now() + 3600), 2);

  Server->IsDown = true;
  Backend().SyncData("healthTimer", "none", "test", 60, 1, true);
  World->Run(600, 4);
  Server->IsDown = false;
  World->Run(60);
  ASSERT_EQ(sent.size(), 1u);
  // The event waited 600 seconds without a network and up to 60 more for the next attempt, hence
  // 630 with a margin of 40.
  EXPECT_NEAR(static_cast<double>(sent[0].age), 630, 40);
}

TEST_F(EconomyTest, AnAnswerDoesNotUndoWhatWasEarnedMeanwhile) {
  StartGame();
  World->Run(1);
  FakeServer::Answers late;
  // Keeps the answer back, so that the test can deliver it after more coins were earned.
  Server->Respond = [&](const JsonValue&, const FakeServer::Answers& answer) { late = answer; };
  Backend().GetUserDataRequestWithAllKeys();
  World->Run(1);
  Earn(30);
  ASSERT_TRUE(late);
  Updates = 0;
  // The server's 5 does not include the 30 earned since the request, so the purse must become 5 +
  // 30 rather than 5.
  late({200, R"({"data": {"syncEvents": "{\"statusCode\": 0, \"userData\": {\"coin\": \"5\"}}"}})"});
  World->Run(1);
  EXPECT_EQ(Updates, 1);
  EXPECT_EQ(PurseSave::Coins, 35) << "with a gift of 5";
}

}  // namespace
