// The economy of a player whose devices visit several servers, with the game's own ledger.
#include <random>

#include "engine/data/Record.h"
#include "sdk/backend/EconomyLedger.h"
#include "support/ServerTest.h"

namespace {

using Engine::JsonValue;

constexpr const char* SyncEvents =
    "mutation($events: AWSJSON!, $counted: AWSJSON) { syncEvents(events: $events, counted: $counted) }";

// The fields are read by their names through the description, so they must be called what the
// server calls them.
struct Answer {
  CountedChanges counted;
  EconomyLedger::Balances userData;
  BOOST_DESCRIBE_CLASS(Answer, (), (counted, userData), (), ())
};

struct Device {
  EconomyLedger Ledger;
  std::set<int> Gifts;  // that the device knows to be taken
  int Gold = 0;

  // The gold changes at once, while the ledger keeps the event until a server has counted it. A
  // claim marks a gift, which must count once even if both devices take it.
  void Change(int amount, const std::string& claim = {}) {
    Gold += amount;
    Ledger.Append({.key = "coin", .consumeType = "none", .claim = claim, .value = 1, .count = amount});
  }
};

class SeveralServersTest : public ServerTest, public testing::WithParamInterface<bool> {
 protected:
  // Gives 0 to count - 1, so count must be positive. The sequence depends on the seed alone, so a
  // failing run can be repeated.
  int Pick(int count) { return static_cast<int>(_random() % static_cast<unsigned>(count)); }

  // An answer can get lost. The saves tell each other which gifts were taken.
  void Visit(Device& device, int server, bool hasAnswer = true) {
    // Besides its own new events the device sends the totals it has learned elsewhere. That is how
    // one server hears of what another has counted.
    const JsonValue text = _servers[server]->Send(
        SyncEvents, JsonValue::Members{{"events", Engine::WriteJson(device.Ledger.NextRequest(0))},
                                       {"counted", Engine::WriteJson(device.Ledger.counted)}});
    Engine::SkipSteppedClock(1);
    // The server has counted the events, but the device does not know and keeps them as unsent. It
    // will send them again, and they must not count twice.
    if (!hasAnswer) return;
    Answer answer;
    std::string error;
    ASSERT_TRUE(Engine::ReadJson(ToText(text), answer, error)) << error;
    ASSERT_TRUE(EconomyLedger::IsUsable(answer.counted));
    device.Ledger.Accept(answer.counted);
    // Accept drops the events that the answer covers. Those that are left are not in the server's
    // balance yet, so they are added before it replaces the gold of the device.
    for (const EconomyEvent& event : device.Ledger.unsent) EconomyLedger::Apply(event, answer.userData);
    device.Gold = std::atoi(answer.userData["coin"].c_str());
    _taken[server].insert(device.Gifts.begin(), device.Gifts.end());
    device.Gifts = _taken[server];
  }

  std::mt19937 _random;
  std::vector<std::unique_ptr<Player>> _servers;  // each account stands for a server of its own
  std::vector<std::set<int>> _taken;
};

TEST_P(SeveralServersTest, CountEachChangeOnceAndAgree) {
  const bool isSpending = GetParam();
  // Stops after the first seed that fails, whose number is in the trace.
  for (unsigned seed = 0; seed < 25 && !HasFailure(); ++seed) {
    SCOPED_TRACE(seed);
    _random.seed(seed);
    Engine::SkipSteppedClock(3600);  // or there would be too many accounts
    _servers.clear();
    _taken.assign(3, {});
    for (int server = 0; server < 3; ++server) _servers.push_back(std::make_unique<Player>(*this));
    Device devices[2];
    for (Device& device : devices) {
      device.Ledger.isOpen = true;
      device.Ledger.device = std::to_string(_random());
    }
    int earned = 0;
    std::set<int> gifts;
    for (int step = 0; step < 60; ++step) {
      Device& device = devices[Pick(2)];
      const int gift = Pick(20), amount = 1 + Pick(100);
      switch (Pick(4)) {
        case 0:
          device.Change(amount);
          earned += amount;
          break;
        case 1:
          // A device that has not heard of the gift takes it again under the same claim. If both
          // take gift 7, the sum must still grow by 1007 only once, as the set does it below.
          if (device.Gifts.insert(gift).second) device.Change(1000 + gift, Engine::Format("gift {}", gift));
          gifts.insert(gift);
          break;
        case 2:
          if (isSpending && device.Gold > 0) device.Change(-std::min(device.Gold, 1 + Pick(2000)));
          break;
        // One visit in five loses its answer.
        default: Visit(device, Pick(3), Pick(5) > 0);
      }
    }
    // One round is not enough: what only the second device knows reaches the first server after
    // the first device has been there, so that device learns of it in the next round.
    for (int round = 0; round < 3; ++round)
      for (Device& device : devices)
        for (int server = 0; server < 3; ++server) Visit(device, server);
    for (const int gift : gifts) earned += 1000 + gift;
    for (const Device& device : devices) {
      // Spending is not subtracted from what was earned, so with it the test can only ask that all
      // agree.
      if (!isSpending) EXPECT_EQ(device.Gold, earned);
      EXPECT_EQ(device.Gold, devices[0].Gold);
      EXPECT_THAT(device.Ledger.unsent, testing::IsEmpty());
    }
    for (const auto& server : _servers)
      EXPECT_EQ(server->Send("{ getUserData }")["coin"], std::to_string(devices[0].Gold));
  }
}

INSTANTIATE_TEST_SUITE_P(Spending, SeveralServersTest, testing::Bool());

class ForeignAnswerTest : public ServerTest {};

// Otherwise one foreign server would keep the game from all others for good.
TEST_F(ForeignAnswerTest, TheLedgerRefusesWhatAServerWouldRefuse) {
  // The first rows pass or break one limit each: 201 characters, 101 devices, 201 keys. The others
  // are about the sum: 11 * 190 = 2090 totals are too many, and 80 * 20 = 1600 are refused with
  // long names while 90 * 20 = 1800 pass with short ones.
  const struct {
    int Devices, Keys;
    std::size_t NameLength;
    std::int64_t Total;
    bool IsUsable;
  } cases[] = {{3, 40, 200, 500, true},      {1, 1, 201, 500, false},  {101, 1, 20, 500, false},
               {11, 190, 20, 500, false},    {1, 201, 20, 500, false}, {80, 20, 200, 500, false},
               {1, 1, 20, 1LL << 62, false}, {90, 20, 20, 500, true}};
  for (const auto& row : cases) {
    SCOPED_TRACE(&row - cases);
    // Pads the number to the exact length, so names differ as their numbers do: 7 becomes 19 times
    // x and a 7 for a length of 20. The length must not be less than the number of digits.
    const auto name = [&row](int number) {
      const std::string digits = std::to_string(number);
      return std::string(row.NameLength - digits.size(), 'x') + digits;
    };
    CountedChanges counted;
    for (int device = 0; device < row.Devices; ++device) {
      counted.last[name(device)] = 1;
      for (int key = 0; key < row.Keys; ++key) counted.totals[name(device)][name(key)] = row.Total;
    }
    EXPECT_EQ(EconomyLedger::IsUsable(counted), row.IsUsable);
    Player player(*this);
    const JsonValue answer =
        player.Send(SyncEvents, JsonValue::Members{{"events", "[]"}, {"counted", Engine::WriteJson(counted)}});
    // The row with the huge total is compared with the ledger only.
    if (row.Total == 500) EXPECT_EQ(answer["statusCode"] == 0, row.IsUsable);
  }
}

}  // namespace
