// What the server does with clients that no honest game would be.
#include "engine/data/Json.h"
#include "engine/frame/SteppedClock.h"
#include "engine/storage/Files.h"
#include "server/core/Turns.h"
#include "server/players/Player.h"
#include "support/HostileRequests.h"
#include "support/ServerTest.h"

namespace {

using Engine::JsonValue;
using Members = JsonValue::Members;
using testing::ElementsAre;

class HostileClientsTest : public ServerTest {};

TEST_F(HostileClientsTest, EveryRequestHasALimit) {
  // Eve sends the whole table and Ann only looks on, so the last line can tell whether another
  // player is still served afterwards.
  const Player eve(*this);
  Player ann(*this);
  for (const HostileRequest& hostile : HostileRequests(eve.Id)) {
    const Engine::HttpAnswer answer = Backend
                                          ->Answer({.Method = "POST",
                                                    .Address = "http://server" + hostile.Path,
                                                    .Headers = {{"Authorization", "Bearer " + eve.Token}},
                                                    .Body = hostile.Body})
                                          .Answer;
    // Stays null when the answer has no body; the lookup of the errors then has to give an empty
    // list, and the type is compared as "".
    JsonValue body;
    std::string error;
    if (!answer.Body.empty()) EXPECT_TRUE(Engine::ParseJson(answer.Body, body, error)) << hostile.Name;
    EXPECT_EQ(answer.Status, hostile.Status) << hostile.Name;
    const JsonValue::List& errors = body["errors"].Items();
    const std::string type = errors.empty() ? "" : *errors.front()["errorType"].AsText();
    EXPECT_EQ(type, hostile.ErrorType) << hostile.Name << ": " << answer.Body.substr(0, 200);
  }
  EXPECT_FALSE(ann.Send("{ getMyTeam }").IsNull());
}

// The table sends each request once. These limits are met by repetition.
TEST_F(HostileClientsTest, APlayerCanStoreOnlySoMuch) {
  Player eve(*this);
  // Tells whether the server took the value. The loops below go on until the first refusal, and
  // their bound of 1000 ends them if none comes.
  const auto send = [&](const char* field, const char* argument, const JsonValue& value) {
    eve.Send(Engine::Format("mutation A($a: AWSJSON!) { {}({}: $a) }", field, argument),
             Members{{"a", Engine::ToText(value)}});
    return eve.ErrorType.empty();
  };
  int saves = 0, keys = 0, devices = 0;
  const std::string text(30'000, 'x');
  while (saves < 1000 && send("putSave", "records", Members{{Engine::Format("R{}", saves), Members{{"a", text}}}}))
    ++saves;
  // Each record has a new name and 30,000 characters, so the first refusal must come after at
  // least 11 records (330,000 characters) and at most 99 (2,970,000).
  EXPECT_GT(saves, 10);
  EXPECT_LT(saves, 100);
  for (std::int64_t number = 1;
       keys < 1000 && send("syncEvents", "events",
                           JsonValue::List{Members{
                               {"number", number}, {"key", Engine::Format("k{}", keys)}, {"value", 1}, {"count", 1}}});
       ++number)
    ++keys;
  EXPECT_LT(keys, 1000);
  // The number can stay 1 because each event names another device, and the key stays the same, so
  // only the count of devices grows.
  while (
      devices < 1000 &&
      send(
          "syncEvents", "events",
          JsonValue::List{Members{
              {"device", Engine::Format("d{}", devices)}, {"number", 1}, {"key", "coin"}, {"value", 1}, {"count", 1}}}))
    ++devices;
  EXPECT_LT(devices, 1000);
  const auto seenByOthers = Backend->NewCall({}, {}).Records.Get<Server::Player>(eve.Id);
  EXPECT_LT(Engine::WriteJson(seenByOthers).size(), 1000u);
}

// A device that was without a network for months reports many at once.
TEST_F(HostileClientsTest, ClaimsAreLimitedByWhatAPlayerCanEarn) {
  Player eve(*this);
  int number = 0;
  // The number goes on from call to call, so no event number or claim is used twice: the first
  // call sends the numbers 1 to 200 with the claims 0 to 199.
  const auto claim = [&](int count) {
    JsonValue::List events;
    for (int i = 0; i < count; ++i, ++number)
      events.push_back(Members{{"number", number + 1}, {"claim", Engine::ToText(number)}, {"key", "coin"}});
    eve.Send("mutation S($e: AWSJSON!) { syncEvents(events: $e) }", Members{{"e", Engine::ToText(events)}});
    return eve.ErrorType;
  };
  // Six times 200 makes 1200 claims that may come at once, and the next is too many. A day later
  // there is room for 200 more, but not for 201.
  for (int i = 0; i < 6; ++i) EXPECT_EQ(claim(200), "");
  EXPECT_EQ(claim(1), "TooManyRequests");
  Engine::SkipSteppedClock(86400);
  EXPECT_EQ(claim(200), "");
  EXPECT_EQ(claim(1), "TooManyRequests");
}

TEST_F(HostileClientsTest, TextsForOthersAreOneLine) {
  Player ann(*this);
  const auto name = [&](const char* text) {
    return *ann.Send("mutation N($n: String!) { setUsername(username: $n) }", Members{{"n", text}})["username"]
                .AsText();
  };
  EXPECT_EQ(name("\n Ann \n\n\t B \u2028\u202E C \n"), "Ann B C");
  EXPECT_EQ(name("👩‍🚀 Zoë"), "👩‍🚀 Zoë");
  // Invisible characters and an accent without a letter before it are dropped, and the longer run
  // of accents after the A is cut to six. The joiner goes here, at the end, but has to stay inside
  // the emoji above.
  EXPECT_EQ(name("\u200B\u3164\u0301A\u0301\u0301\u0301\u0301\u0301\u0301\u0301\u0301\u0301 \u200D"),
            "A\u0301\u0301\u0301\u0301\u0301\u0301");
  ann.Send("mutation { setUsername(username: \"\u200B\u2800\u200D\") }");
  EXPECT_EQ(ann.ErrorType, "BadRequest") << "a name that nobody can see";
}

TEST(TurnsTest, AFloodDelaysOnlyItsSender) {
  Server::Turns<char> turns(0.0005);  // the requests cost more than usual
  const Server::Client flood{"eve", "1"}, second{"eve", "2"}, honest{"ann", ""};
  std::string order;
  // The cost is charged after the turn is taken, as with a real request, whose cost is known only
  // once it is done.
  const auto take = [&](double cost) {
    const auto turn = turns.Take();
    order += turn->Task;
    turns.Charge(*turn, cost);
  };
  for (int i = 0; i < 6; ++i) turns.Add(flood, 'e');
  take(0.001);
  turns.Add(honest, 'a');
  take(0.001);
  turns.Add(second, 'f');
  turns.Add(honest, 'a');
  while (!turns.IsEmpty()) take(0.001);
  // The first e is alone and goes at once. Its charge lets the a that came later pass the five
  // that wait. Then f and the second a arrive, and both go before those five as well.
  EXPECT_EQ(order, "eafaeeeee") << "even the sender's second account goes before the rest of the flood";

  order.clear();
  Server::Turns<char> equal(0);
  for (const char c : std::string("abc")) equal.Add(c == 'b' ? honest : flood, c);
  while (const auto turn = equal.Take()) order += turn->Task;
  EXPECT_EQ(order, "abc") << "the order of arrival where nothing is measured";

  order.clear();
  Server::Turns<char> surprised(0.001);
  const auto takeFrom = [&](double costOfFlood) {
    const auto turn = surprised.Take();
    order += turn->Task;
    surprised.Charge(*turn, turn->Task == 'e' ? costOfFlood : 0.002);
  };
  surprised.Add(honest, 'a');
  for (int i = 0; i < 9; ++i) surprised.Add(flood, 'e');
  // Ann adds a request after each turn, so she always has one waiting. The first e still goes
  // before her second a, but once it has cost 0.05 instead of 0.001, her next two go before the
  // eight that are left.
  for (int i = 0; i < 4; ++i) takeFrom(0.05), surprised.Add(honest, 'a');
  EXPECT_EQ(order, "aeaa") << "though the flood costs far more than it was taken to when it arrived";
}

TEST(TurnsTest, EverNewAddressesDelayOthersByAFewTurnsOfEach) {
  constexpr int connections = 40;
  Server::Turns<char> turns(0.0001);  // the requests cost far more than usual
  int addresses = 0;
  const auto addFlood = [&] { turns.Add({std::to_string(++addresses), ""}, 'e'); };
  // Each flood request that is served is replaced by one from a new address, so 40 of them are
  // always waiting and none has a charge from before.
  const auto take = [&] {
    const auto turn = turns.Take();
    turns.Charge(*turn, 0.002);
    if (turn->Task == 'e') addFlood();
    return turn->Task;
  };
  for (int i = 0; i < connections; ++i) addFlood();
  for (int i = 0; i < 25; ++i) {
    // In the first five rounds Ann returns at once and may wait for 3 * 40 = 120 others. Later 200
    // turns pass before she returns, and then at most one may go before her.
    const bool isRare = i >= 5;  // like most players
    for (int pause = 0; isRare && pause < 5 * connections; ++pause) take();
    turns.Add({"ann", ""}, 'a');
    int before = 0;
    while (before < 1000 && take() == 'e') ++before;
    EXPECT_LE(before, isRare ? 1 : 3 * connections) << i;
  }
}

TEST(TurnsTest, ManyAccountsOfAnAddressDelayOnlyEachOther) {
  Server::Turns<char> turns(0.001);
  const auto take = [&] {
    const auto turn = turns.Take();
    turns.Charge(*turn, 0.01);
    return turn->Task;
  };
  const auto addFlood = [&](int i) { turns.Add({"eve", std::to_string(i % 50)}, 'e'); };
  for (int i = 0; i < 50; ++i) addFlood(i);
  // Serves 120 requests at ten times the usual cost and refills the queue each time, so the
  // address has run up a large charge, spread over its 50 accounts, before Ann comes.
  for (int i = 0; i < 120; ++i) take(), addFlood(i);
  for (int i = 0; i < 3; ++i) {
    turns.Add({"ann", ""}, 'a');
    int before = 0;
    while (take() == 'e') addFlood(++before);
    EXPECT_LE(before, 1);
  }
}

}  // namespace
