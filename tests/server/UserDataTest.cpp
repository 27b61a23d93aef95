/*
 * Sends numbered changes of a player's balances to the server and checks which of them count and
 * what the balances become. Changes travel as JSON text in `events`; the `counted` part of the
 * answer holds the last number of each device and the totals, and a later request can hand it to a
 * server that lacks them. Sync() returns the last number for one device, and UserData() reads the
 * balances as text. The tests about restored or separate servers use further Player accounts as
 * servers with a different past. Where the exact end of a timer is computed, the clock is fixed
 * before the first request.
 */
#include "engine/data/Record.h"
#include "server/players/Player.h"
#include "support/ServerTest.h"

using Engine::JsonValue;

namespace {

constexpr const char* GetUserData = "query GetUserData($keys: [String!]) { getUserData(keys: $keys) }";
// Both arguments are JSON written as text, so a test can also send something that does not parse.
// `events` is required, while `counted` may be left out, as Sync() does.
constexpr const char* SyncEvents =
    "mutation SyncEvents($events: AWSJSON!, $counted: AWSJSON) { syncEvents(events: $events, counted: $counted) }";
constexpr const char* SetUsername = "mutation SetUsername($username: String!) { setUsername(username: $username) }";

class UserDataTest : public ServerTest {
 protected:
  // Returns the number of the last change that has counted.
  JsonValue Sync(const char* events, const char* device = "") {
    // The totals in the answer are dropped. The caller names the device whose number it wants: a
    // batch from the tablet is confirmed under "tablet", not under the default.
    return Ann.Send(SyncEvents, JsonValue::Members{{"events", events}})["counted"]["last"][device];
  }
  // No keys are given, so the text holds the whole account, and a comparison also fails on a key
  // that should not be there.
  std::string UserData() { return Engine::ToText(Ann.Send(GetUserData)); }

  Player Ann{*this};
};

TEST_F(UserDataTest, EachEconomyChangeCountsOnce) {
  EXPECT_EQ(Sync(R"([{"number": 1, "key": "coin", "consumeType": "none", "value": 1, "count": 500},
                     {"number": 2, "key": "coin", "consumeType": "none", "value": 1, "count": -120}])"),
            2);
  // The response was lost: the game sends both changes again, with a new one.
  EXPECT_EQ(Sync(R"([{"number": 2, "key": "coin", "consumeType": "none", "value": 1, "count": -120},
                     {"number": 3, "key": "levelv2", "consumeType": "none", "value": 12, "count": 1}])"),
            3);
  Restart();
  // 500 - 120 = 380. Number 2 came in both batches; counted twice, it would leave 260. The restart
  // in between makes the balances come from what was stored.
  EXPECT_EQ(UserData(), R"({"coin":"380","levelv2":"12"})");
  EXPECT_EQ(Ann.Send(GetUserData, JsonValue::Members{{"keys", JsonValue::List{"coin"}}}).Size(), 1u);
}

TEST_F(UserDataTest, AClaimCountsForTheFirstDeviceThatReportsIt) {
  const char* phone =
      R"([{"device": "phone", "number": 1, "key": "coin", "claim": "race 7", "value": 1, "count": 100}])";
  // The claim of number 4 already belongs to the phone, so its 100 coins are dropped, but number 5
  // has no claim and adds its 3. Numbers of a device need not begin with 1.
  const char* tablet =
      R"([{"device": "tablet", "number": 4, "key": "coin", "claim": "race 7", "value": 1, "count": 100},
                           {"device": "tablet", "number": 5, "key": "coin", "value": 1, "count": 3}])";
  // A later change of the device that owns the claim still counts. A rule that lets each claim
  // through just once would lose these stars.
  const char* restOfTheClaim =
      R"([{"device": "phone", "number": 2, "key": "star", "claim": "race 7", "value": 1, "count": 2}])";
  Sync(phone);
  EXPECT_EQ(Sync(tablet, "tablet"), 5) << "confirmed, so that the device does not send it again";
  Restart();
  Sync(restOfTheClaim);
  // 100 + 3 = 103; a claim paid to both devices would give 203.
  EXPECT_EQ(UserData(), R"({"coin":"103","star":"2"})");
}

// Its player's devices have played since the backup from which the server was restored, or it has lost everything.
TEST_F(UserDataTest, ARestoredServerLearnsFromTheDevicesWhatItLacks) {
  const char* backup = R"([{"device": "phone", "number": 1, "key": "coin", "value": 1, "count": 1000}])";
  const char* phone = R"([{"device": "phone", "number": 2, "key": "coin", "value": 1, "count": -300},
                          {"device": "phone", "number": 3, "key": "levelv2", "value": 9, "count": 1}])";
  const char* tablet = R"([{"device": "tablet", "number": 7, "key": "coin", "value": 1, "count": 50},
                           {"device": "tablet", "number": 8, "key": "healthTimer", "value": 60, "time": 1000, "count": 1}])";
  const char* laptop = R"([{"device": "laptop", "number": 3, "key": "coin", "value": 1, "count": -20}])";
  // Coins: 1000 - 300 + 50 - 20 = 730. This account saw every batch, so its balances are what the
  // restored ones must reach.
  for (const char* events : {backup, phone, tablet, laptop}) Sync(events);
  const std::string before = UserData();
  // An empty batch changes no balance, but its answer still carries everything that has counted.
  const std::string known =
      ToText(Ann.Send(SyncEvents, JsonValue::Members{{"events", "[]"}})["counted"]);  // by one of them

  // The restored server has either the first batch or nothing. With the backup it already knows
  // the 1000 coins and must add just the missing -270, not the whole total.
  for (const char* left : {backup, "[]"}) {
    Player restored(*this);
    restored.Send(SyncEvents, JsonValue::Members{{"events", left}});
    // In the second round `known` already includes the phone's numbers 2 and 3. Counting these
    // events again would take another 300 coins and leave 430.
    for (const char* events : {"[]", phone})  // the second device sends again what it has no answer for
      restored.Send(SyncEvents, JsonValue::Members{{"events", events}, {"counted", known}});
    EXPECT_EQ(ToText(restored.Send(GetUserData)), before) << left;
  }
}

// The server was restored to a time before the claim was counted, and both devices have granted it.
TEST_F(UserDataTest, ARestoredServerPaysAClaimOnce) {
  const char* phone =
      R"([{"device": "phone", "number": 1, "key": "coin", "claim": "race 7", "value": 1, "count": 100},
          {"device": "phone", "number": 2, "key": "coin", "value": 1, "count": 5}])";
  const char* tablet =
      R"([{"device": "tablet", "number": 4, "key": "coin", "claim": "race 7", "value": 1, "count": 100}])";
  const std::string known = ToText(Ann.Send(SyncEvents, JsonValue::Members{{"events", phone}})["counted"]);

  using Requests = std::vector<std::pair<std::string, std::string>>;  // events, and what has counted before
  // Both orders matter. If the tablet comes first, its 100 coins are counted before the server
  // learns that the phone was paid for the same claim, and they must then give way: 105, not 205.
  for (const Requests& requests : {Requests{{"[]", known}, {tablet, "{}"}}, Requests{{tablet, "{}"}, {"[]", known}}}) {
    Player restored(*this);
    std::string answer = "{}";
    for (const auto& [events, counted] : requests)
      answer =
          ToText(restored.Send(SyncEvents, JsonValue::Members{{"events", events}, {"counted", counted}})["counted"]);
    EXPECT_EQ(ToText(restored.Send(GetUserData)), R"({"coin":"105"})");

    // The merged answer must be enough by itself: an account that gets no events at all, just this
    // state, has to arrive at the same 105 coins.
    Player restoredAgain(*this);
    restoredAgain.Send(SyncEvents, JsonValue::Members{{"events", "[]"}, {"counted", answer}});
    EXPECT_EQ(ToText(restoredAgain.Send(GetUserData)), R"({"coin":"105"})");
  }
}

// Each has counted something that the other one has not.
TEST_F(UserDataTest, TwoServersComeToTheSameBalances) {
  Engine::Time::UseSteppedClock(Engine::DateTime(std::chrono::seconds(1010)));
  // The middle row shows how debts work: a balance does not fall below 0, so -10 and then 5 leaves
  // 5, and merging must not bring the dropped 10 back. In the last row the timer runs from 1000 by
  // 600 and 60 seconds to 1660; the phone's 60 is known to both sides and must be added once.
  const struct {
    const char *Description, *Here, *There, *Balances;
  } cases[] = {
      {"a claim counts here for the tablet, and there for the phone",
       R"([{"device": "tablet", "number": 4, "key": "coin", "claim": "race 7", "value": 1, "count": 100}])",
       R"([{"device": "phone", "number": 1, "key": "coin", "claim": "race 7", "value": 1, "count": 100},
           {"device": "tablet", "number": 4, "key": "coin", "claim": "race 7", "value": 1, "count": 100},
           {"device": "tablet", "number": 5, "key": "star", "value": 1, "count": 2}])",
       R"({"coin":"100","star":"2"})"},
      {"each has dropped another debt",
       R"([{"device": "phone", "number": 1, "key": "coin", "value": 1, "count": -10},
           {"device": "phone", "number": 2, "key": "coin", "value": 1, "count": 5}])",
       R"([{"device": "tablet", "number": 1, "key": "star", "value": 1, "count": -10},
           {"device": "tablet", "number": 2, "key": "star", "value": 1, "count": 5}])",
       R"({"coin":"5","star":"5"})"},
      {"the phone has extended a timer here, and there that of the tablet",
       R"([{"device": "phone", "number": 1, "key": "healthTimer", "value": 60, "time": 1000, "count": 1}])",
       R"([{"device": "tablet", "number": 1, "key": "healthTimer", "value": 600, "time": 1000, "count": 1},
           {"device": "phone", "number": 1, "key": "healthTimer", "value": 60, "time": 1000, "count": 1}])",
       R"({"healthTimer":"1660"})"},
  };
  for (const auto& row : cases) {
    SCOPED_TRACE(row.Description);
    Player here(*this), there(*this);  // each account stands for a server of its own
    here.Send(SyncEvents, JsonValue::Members{{"events", row.Here}});
    JsonValue answer = there.Send(SyncEvents, JsonValue::Members{{"events", row.There}});
    // The state goes from `there` to `here`, and the merged answer of `here` then goes back to
    // `there`. `answer` is replaced at each step, so `here` has to come first; otherwise `there`
    // would just get its own state again.
    for (Player* server : {&here, &there}) {
      answer = server->Send(SyncEvents, JsonValue::Members{{"events", "[]"}, {"counted", ToText(answer["counted"])}});
      EXPECT_EQ(ToText(server->Send(GetUserData)), row.Balances);
    }
  }
}

TEST_F(UserDataTest, TimersAreExtendedFromTheLaterOfTheirEndAndTheChange) {
  Engine::Time::UseSteppedClock(Engine::DateTime(std::chrono::seconds(1010)));
  Sync(R"([{"number": 1, "key": "healthTimer", "value": 60, "count": 1, "time": 1000}])");
  EXPECT_EQ(UserData(), R"({"healthTimer":"1060"})");
  // The timer still runs until 1060, which is later than the change at 1010, so the 60 seconds are
  // added to 1060. Counted from the change, it would end at 1070.
  Sync(R"([{"number": 2, "key": "healthTimer", "value": 60, "count": 1, "time": 1010}])");
  EXPECT_EQ(UserData(), R"({"healthTimer":"1120"})");
}

TEST_F(UserDataTest, ATimerFollowsTheServersClockIfThatOfTheDeviceIsWrong) {
  Engine::Time::UseSteppedClock(Engine::DateTime(std::chrono::seconds(1'000'000)));
  // The server dates a change by its own clock less the age: 1000000 - 600 = 999400, and 3600 more
  // gives 1003000. In the third row the device's 999390 is just 10 seconds off and is kept, which
  // gives 1002990. A negative age counts as 0. The extreme numbers must not overflow when they are
  // subtracted.
  const struct {
    const char *Description, *Event, *End;
  } cases[] = {
      {"the device is 5 days ahead", R"("time": 1432000, "age": 600)", "1003000"},
      {"it is behind", R"("time": 5000, "age": 600)", "1003000"},
      {"both agree, and the request took 10 seconds", R"("time": 999390, "age": 600)", "1002990"},
      {"an absurd age", R"("time": -9223372036854775808, "age": 9223372036854775807)", "3600"},
      {"a negative age", R"("time": 5000, "age": -9223372036854775808)", "1003600"},
  };
  for (const auto& each : cases) {
    SCOPED_TRACE(each.Description);
    Player player(*this);
    const std::string events =
        std::string(R"([{"number": 1, "key": "healthTimer", "value": 3600, "count": 1, )") + each.Event + "}]";
    const JsonValue answer = player.Send(SyncEvents, JsonValue::Members{{"events", events}});
    EXPECT_EQ(answer["userData"]["healthTimer"], each.End);
    EXPECT_EQ(answer["now"], 1'000'000);
  }
}

TEST_F(UserDataTest, BalancesStayWithinWhatTheGameCanRead) {
  Sync(R"([{"number": 1, "key": "coin", "value": 2147483647, "count": 2147483647},
           {"number": 2, "key": "coin", "value": 2147483647, "count": 2147483647}])");
  // Each of these 127 changes asks for 9 times 2147483647 seconds, about 19 billion, so the
  // ceiling of 253402300799 is passed after 14 of them and must hold for the rest. The device's
  // time is the largest 64-bit number, to which nothing can be added.
  for (int number = 3; number < 130; ++number)
    Sync(Engine::Format(
             R"([{"number": {}, "key": "healthTimer", "value": 2147483647, "count": 9, "time": 9223372036854775807}])",
             number)
             .c_str());
  EXPECT_EQ(UserData(), R"({"coin":"2147483647","healthTimer":"253402300799"})");
}

TEST_F(UserDataTest, NoTotalIsHigherThanTheGameAccepts) {
  // The device hands over totals that already stand at both limits. Its last number is 1, so the
  // changes 2 and 3 are new and push each total outwards by 5.
  const char* counted = R"({"last": {"phone": 1}, "totals": {"phone": {"coin": 253402300799, "star": -253402300799}}})";
  const char* events = R"([{"device": "phone", "number": 2, "key": "coin", "value": 1, "count": 5},
                           {"device": "phone", "number": 3, "key": "star", "value": 1, "count": -5}])";
  const JsonValue answer = Ann.Send(SyncEvents, JsonValue::Members{{"events", events}, {"counted", counted}});
  const JsonValue& totals = answer["counted"]["totals"];
  EXPECT_EQ(ToText(totals["phone"]), R"({"coin":253402300799,"star":-253402300799})");
  // A total below zero is made up for by an entry under "(debts)", which has to obey the same
  // limit.
  EXPECT_EQ(totals["(debts)"]["star"], 253402300799);
}

TEST_F(UserDataTest, UnreadableEventsChangeNothing) {
  // In the third text the first change is valid, yet its 5 coins must not count: a batch is taken
  // whole or not at all. The count in the last one does not fit into 32 bits.
  for (const char* events : {"", "{", R"([{"number": 1, "key": "coin", "value": 1, "count": 5}, {"number": "x"}])",
                             R"([{"number": 1, "key": "coin", "value": 1, "count": 5000000000}])"}) {
    Sync(events);
    EXPECT_EQ(Ann.ErrorType, "BadRequest") << events;
  }
  EXPECT_EQ(UserData(), "{}");
}

TEST_F(UserDataTest, TheNameIsStored) {
  EXPECT_EQ(Ann.Send(SetUsername, JsonValue::Members{{"username", "Ann"}})["username"], "Ann");
}

}  // namespace
