/*
 * Plays the game's client side against a scripted server: sign-up and sign-in, token renewal,
 * queries, save syncing, choice of region and subscriptions. The fixture builds a new World for
 * each start, routes one address to a FakeServer and calls MarketingSDK::Start; the server object
 * survives, so accounts made in one start are known in the next. Tests set the server's behaviour
 * through members such as NextAnswer, Respond and IsDown, let time pass with World->Run and
 * compare what callbacks put into Results. Behaviour that must hold from the first request has to
 * be set before StartGame.
 */
#include "ModuleTest.h"
#include "engine/base/Text.h"
#include "engine/data/Bytes.h"
#include "engine/input/Touches.h"
#include "sdk/backend/BackendAccounts.h"
#include "sdk/backend/BackendServers.h"
#include "sdk/backend/LeaderboardRecords.h"
#include "sdk/core/iap/IAPManager.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/UserUtils.h"
#include "support/FakeHost.h"
#include "support/FakeServer.h"

using Engine::JsonValue;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct ProgressSave {
  static inline int Level = 1;
  static constexpr MergeRule Merging[] = {{Merge::Grows, "Level"}};
  BOOST_DESCRIBE_CLASS(ProgressSave, (), (Level), (), ())
};
// Nothing refers to this object by name: constructing it ties ProgressSave to
// SaveFieldType::Synced, and the save tests then find the class in the records sent to the server.
const SaveDefinitionClass<ProgressSave> progressSaved(SaveFieldType::Synced);

// Describes the JSON that an answer carries as text inside its board member, so "{\"rank\": 3}" is
// parsed a second time and gives 3.
struct Rank {
  int rank = 0;
  BOOST_DESCRIBE_CLASS(Rank, (), (rank), (), ())
};
// Mirrors the data object itself, unlike Rank: league receives its member's text unparsed, so
// {"league": "{}"} gives the text {}.
struct LeagueFields {
  std::string league;
  BOOST_DESCRIBE_CLASS(LeagueFields, (), (league), (), ())
};

class NetworkBackendTest : public ModuleTest {
 protected:
  static constexpr const char* Address = "https://backend.test";

  // Starts the game as a new process that reaches the same server.
  void StartGame(double seconds = 1) {
    World.reset();
    World.emplace();
    // A server that the test made beforehand, or one left from an earlier start, is kept together
    // with its accounts and counters.
    if (!Server) Server = std::make_shared<FakeServer>();
    // The host and the server list must be in place before Start, which sets off the sign-up or
    // sign-in.
    Engine::Http::Current().SetHost(Address, Server);
    BackendServers::Chosen = std::vector{BackendServer{"eu-west-1", Address, KeepsSaves}};
    MarketingSDK::Start();
    World->Run(seconds);
  }
  void TearDown() override {
    ModuleTest::TearDown();
    // The list is static and would otherwise send the next test's requests to this address.
    BackendServers::Chosen.reset();
  }
  static BackendServiceManager& Backend() { return MarketingSDK::BackendServiceManager(); }
  void AskForRank() {
    Backend().SendQueryForJson<Rank>(
        "board", "query { board }",
        {this,
         [this](bool isRead, const Rank& rank) { Results.push_back(isRead ? std::to_string(rank.rank) : "failed"); }},
        {});
  }
  std::vector<std::string> ResultsAfter(double seconds) {
    World->Run(seconds);
    return std::exchange(Results, {});
  }

  std::shared_ptr<FakeServer> Server;
  // Copied into the server list by StartGame, so a change has no effect until the next start.
  bool KeepsSaves = false;
  std::vector<std::string> Results;
};

TEST_F(NetworkBackendTest, RequestsToAnyServerTryTheNextOne) {
  BackendServers::Chosen = std::vector{BackendServer{"a", "https://down.test"}, BackendServer{"b", "https://up.test"}};
  std::vector<std::string> asked;
  // The inner function copies status, because the parameter is gone by the time a request arrives;
  // asked outlives the requests and is shared by both hosts.
  const auto note = [&asked](int status) {
    return [&asked, status](const Engine::HttpRequest& request, const FakeHost::Answer& answer) {
      asked.push_back(request.Address);
      answer({.Status = status});
    };
  };
  // Status 0 means that no answer came at all, and this is what makes the client turn to the next
  // server.
  const FakeHost down("https://down.test", note(0)), up("https://up.test", note(200));
  std::vector<int> statuses;
  for (int i = 0; i < 2; ++i) {
    BackendServers::Get("/gdpr", 1,
                        {this, [&](const Engine::HttpAnswer& answer) { statuses.push_back(answer.Status); }});
    // The first request has to end before the second is sent, so that the second can go straight
    // to the server that worked. That is why down.test appears once among the three addresses.
    World->Run(0.2);
  }
  EXPECT_THAT(statuses, ElementsAre(200, 200));
  EXPECT_THAT(asked, ElementsAre("https://down.test/gdpr", "https://up.test/gdpr", "https://up.test/gdpr"));
  EXPECT_EQ(BackendServers::Elsewhere("https://up.test/a"), "https://down.test/a");
}

TEST_F(NetworkBackendTest, TheFirstStartSignsUpAndLaterOnesSignIn) {
  ProgressSave::Level = 7;
  int changes = 0;
  UserUtils::OnUserIdChangedTempToConstant.Add(this, [&] { ++changes; });
  // With 0 seconds the test goes on before the sign-up has ended; the default second would let it
  // finish.
  StartGame(0);
  ProgressSave::Level = 7;
  AskForRank();
  EXPECT_THAT(ResultsAfter(0.05), ElementsAre("failed")) << "nothing is sent before the sign-up has ended";
  World->Run(1);
  EXPECT_EQ(UserUtils::UserId(), "player-1");
  EXPECT_EQ(changes, 1);
  EXPECT_EQ(Backend().Region(), "eu-west-1");
  // The next StartGame discards the World, so the account and the level have to be stored by now.
  SaveManager::SaveAll();

  StartGame();
  EXPECT_EQ(Server->SignUps, 1);
  EXPECT_EQ(UserUtils::UserId(), "player-1");
  EXPECT_EQ(ProgressSave::Level, 7) << "the progress belongs to the new id";
  Server->NextAnswer = R"({"data": {"board": "{\"rank\": 3}"}})";
  AskForRank();
  EXPECT_THAT(ResultsAfter(1), ElementsAre("3"));
}

// No server would accept it at the next sign-in.
TEST_F(NetworkBackendTest, AnAccountWithAHugePasswordIsNotSaved) {
  Server = std::make_shared<FakeServer>();
  Server->PasswordEnding = std::string(17'000, 'x');
  // A minute leaves room for repeated sign-ups, and still no account may be kept while the server
  // hands out the long password.
  StartGame(60);
  EXPECT_EQ(BackendAccounts::Present(), nullptr);
  Server->PasswordEnding.clear();
  World->Run(60);
  ASSERT_NE(BackendAccounts::Present(), nullptr);
  // The id is read rather than written out, since the refused sign-ups may already have used up
  // some player numbers.
  EXPECT_EQ(BackendAccounts::Present()->password, "secret of " + UserUtils::UserId());
}

TEST_F(NetworkBackendTest, AnExpiredTokenIsRenewedAndTheRequestRepeatedOnce) {
  StartGame();
  // An answer is not used up by a request: both requests below, and the one at the end of the
  // test, get the same 3.
  Server->NextAnswer = R"({"data": {"board": "{\"rank\": 3}"}})";
  // The game still holds its token but the server no longer knows it. Both queries are refused,
  // they share a single sign-in, and then each is sent once more, which gives the five requests
  // expected below.
  Server->Tokens.clear();
  Server->Requests.clear();
  AskForRank();
  AskForRank();
  EXPECT_THAT(ResultsAfter(0.5), ElementsAre("3", "3"));
  EXPECT_THAT(Server->Requests, ElementsAre("/graphql", "/graphql", "/sign-in", "/graphql", "/graphql"));

  // Without its password the account cannot sign in either, so the game signs up again as player-2
  // and the waiting request is given up instead of being sent in the new player's name.
  Server->Passwords.clear();  // such as a server that lost its data
  Server->Tokens.clear();
  AskForRank();
  EXPECT_THAT(ResultsAfter(0.5), ElementsAre("failed")) << "it was meant for the old account";
  EXPECT_EQ(UserUtils::UserId(), "player-2");
  AskForRank();
  EXPECT_THAT(ResultsAfter(0.5), ElementsAre("3"));
}

TEST_F(NetworkBackendTest, TheGameOfAnotherPlayerIsOpenedOnlyWithAUsableAccount) {
  StartGame();
  Server->Passwords["player-7"] = "right";
  // The wrong password comes first, while player-1 is still signed in, so that staying with the
  // old account can be seen. With the right one the game moves to player-7.
  for (const char* password : {"wrong", "right"}) {
    // Format fills {} and leaves the other braces alone, so the JSON can be written plainly. The
    // text answers both the linking request and syncEvents, as it stays in place for later
    // requests.
    Server->NextAnswer = Engine::Format(
        R"({"data": {"leaderboardAction": "{\"statusCode\": 0, \"user_id\": \"player-7\", \"password\": \"{}\"}",
                     "syncEvents": "{\"statusCode\": 0}"}})",
        password);
    Backend().ConnectFacebook(
        "ann", {}, {this, [this](bool isLinked, const auto&) { Results.push_back(isLinked ? "linked" : "failed"); }});
    const bool isUsable = password == std::string("right");
    EXPECT_THAT(ResultsAfter(20), ElementsAre(isUsable ? "linked" : "failed"));
    EXPECT_EQ(UserUtils::UserId(), isUsable ? "player-7" : "player-1");
  }
}

TEST_F(NetworkBackendTest, TwoGamesThatPlayTheSameScriptSendDifferentRequests) {
  StartGame();
  Server->Keys.clear();
  for (int game = 0; game < 2; ++game) {
    // The same seed before both requests makes the two games draw the same UUIDs; the keys must
    // differ nevertheless.
    Engine::SeedUuids(1);
    AskForRank();
  }
  // Takes the fixed seed away again, so that nothing after this point draws a repeated sequence.
  Engine::SeedUuids(std::nullopt);
  EXPECT_EQ(Server->Keys.size(), 2u) << "the server would take the second for a repetition of the first";
}

TEST_F(NetworkBackendTest, TheSignInIsRepeatedUntilTheServerIsBack) {
  Server = std::make_shared<FakeServer>();
  Server->IsDown = true;
  StartGame(60);
  EXPECT_FALSE(MarketingSDK::IsConnectedToInternet());
  EXPECT_EQ(Server->SignUps, 0);
  Server->IsDown = false;
  // The next attempt must come within 3 s of the server's return, even after an outage of 60 s.
  // Pauses that kept growing would miss this.
  World->Run(3);
  EXPECT_TRUE(MarketingSDK::IsConnectedToInternet());
  EXPECT_EQ(Server->SignUps, 1);
}

TEST_F(NetworkBackendTest, AnAddressThatCannotBeUsedIsReportedToThePlayerOnce) {
  Server = std::make_shared<FakeServer>();
  Server->IsDown = true;
  // The dialog text is looked up by these keys, so the expected messages show which kind of
  // failure was recognised.
  Assets.Write("text/terms/test.json",
               R"({"Backend/NotTrusted": {"en": "not trusted"}, "Backend/NeedsHttps": {"en": "needs https"}})");
  for (const auto& [failure, message] : {std::pair(Engine::HttpFailure::Certificate, "not trusted"),
                                         std::pair(Engine::HttpFailure::NeedsHttps, "needs https")}) {
    Server->Failure = failure;
    MarketingSDK::InfoDialog = {this, [this](const std::string& text) { Results.push_back(text); }};
    StartGame(10);
    EXPECT_THAT(Results, IsEmpty()) << "the loading screen would hide it";
    MarketingSDK::RemoteConfig().SetLoadingCompleted();
    // The sign-in goes on failing during these 30 s, yet a single message may arrive. Taking the
    // results also leaves the list empty for the next round's check.
    EXPECT_THAT(ResultsAfter(30), ElementsAre(message));
    EXPECT_FALSE(MarketingSDK::IsConnectedToInternet());
  }
}

TEST_F(NetworkBackendTest, FreshCatalogueEntriesReplaceThoseOfTheirPlacements) {
  StartGame();
  std::vector<std::string> placements;
  MarketingSDK::IAP().OnIAPInfoUpdated.Add(this, [&](const std::vector<std::string>& names) { placements = names; });
  // The quotes are escaped because the item is placed inside a JSON text that is itself a string
  // value of the answer.
  const std::string item = R"({\"key\": \"a\", \"iapData\": {\"id\": \"a\", \"iapKey\": {\"android_key\": \"a\"}}})";
  // A map is walked in key order, and "7" sorts before "{", so the unreadable item is tried first
  // and the valid one second. The catalogue therefore ends with one item, and the single error
  // comes from the first round.
  for (const auto& [items, count] : std::map<std::string, std::size_t>{{item, 1}, {"7", 0}}) {
    Server->NextAnswer =
        R"({"data": {"getIapInfo": "{\"offerList\": [{\"placement\": \"rescue_offers\", \"items\": [)" + items +
        R"(]}]}"}})";
    placements.clear();
    Backend().RequestIAPInfoUpdate("rescue_offers");
    World->Run(0.5);
    EXPECT_EQ(placements.size(), count) << items;
  }
  EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("Invalid parsing")));
  EXPECT_EQ(MarketingSDK::IAP().IAPInfo().offerList.at(0).items.size(), 1u);
}

TEST_F(NetworkBackendTest, OnlyADeviceInUseLooksForTheSavesOfOthers) {
  Server = std::make_shared<FakeServer>();
  int checks = 0, puts = 0;
  Server->Respond = [&](const JsonValue& query, const FakeServer::Answers& answer) {
    const bool isCheck = query["query"].AsText()->find("getSave") != std::string::npos;
    // The counter rises before the answer is built, so the first put returns revision 1, and a
    // check after two puts returns 2. The server thus never reports a change made by another
    // device.
    ++(isCheck ? checks : puts);
    // The check's answer contains an empty {} that Format would take for a placeholder; replacing
    // just {0} leaves it alone.
    const std::string result =
        isCheck ? R"({"revision": {0}, "records": {}})" : R"({"statusCode": 0, "revision": {0}})";
    answer({200, ToText(JsonValue::Members{
                     {"data", JsonValue::Members{{isCheck ? "getSave" : "putSave",
                                                  Engine::Replace(result, "{0}", std::to_string(puts))}}}})});
  };
  KeepsSaves = true;
  StartGame(10);
  EXPECT_EQ(checks, 1);
  EXPECT_GT(puts, 0);
  World->Run(300);
  EXPECT_EQ(checks, 1) << "or two open games would reload each other without end";
  // A tap marks the device as in use, after which one more check is due; 300 s without a touch
  // brought none.
  Engine::Touches::Current().Press({10, 10});
  Engine::Touches::Current().Release({10, 10});
  World->Run(10);
  EXPECT_EQ(checks, 2);
}

TEST_F(NetworkBackendTest, SavesAreSentOnceTheServerTakesThem) {
  Server = std::make_shared<FakeServer>();
  KeepsSaves = true;
  int attempts = 0;
  std::string stored;
  Server->Respond = [&](const JsonValue& query, const FakeServer::Answers& answer) {
    if (query["query"].AsText()->find("getSave") != std::string::npos)
      return answer({200, R"({"data": {"getSave": "{\"revision\": 0, \"records\": {}}"}})"});
    // The first four puts are refused and the fifth is taken. Exactly five attempts also means
    // that nothing is sent again after the success.
    if (++attempts < 5) return answer({503});
    stored = *query["variables"]["records"].AsText();
    answer({200, R"({"data": {"putSave": "{\"statusCode\": 0, \"revision\": 1}"}})"});
  };
  StartGame(3);
  // Changed while puts are still being refused, so the retries must send the current state and not
  // a copy from the first attempt.
  ProgressSave::Level = 9;
  SaveManager::SaveClass<ProgressSave>();
  World->Run(60);  // nothing changes any more
  EXPECT_EQ(attempts, 5) << "the last one also has what changed meanwhile";
  EXPECT_THAT(stored, testing::HasSubstr(R"("Level":"9")"));
}

TEST_F(NetworkBackendTest, SavesThatArriveLateDoNotTakeBackWhatWasSavedMeanwhile) {
  Server = std::make_shared<FakeServer>();
  KeepsSaves = true;
  std::string records = "{}";
  std::function<void()> late;
  bool isLate = false;
  Server->Respond = [&](const JsonValue& query, const FakeServer::Answers& answer) {
    const bool isLoad = query["query"].AsText()->find("getSave") != std::string::npos;
    const std::string* stored = query["variables"]["records"].AsText();
    // A load has no records variable, so the pointer is null there. Puts without ProgressSave
    // leave the stored records as they are.
    if (stored && stored->find("ProgressSave") != std::string::npos) records = *stored;
    // The number of queries so far serves as the revision, so a later request gets a higher one
    // and its answer looks newer.
    const std::string result = Engine::Format(R"({"statusCode": 0, "revision": {0}, "records": {1}})",
                                              Server->Queries.size(), isLoad ? records : "{}");
    const JsonValue data = JsonValue::Members{{isLoad ? "getSave" : "putSave", result}};
    // Captures by value, because a held answer is sent long after this call has returned. It also
    // fixes the records as they were when the load was asked for.
    const auto send = [=] { answer({200, ToText(JsonValue::Members{{"data", data}})}); };
    if (isLoad && isLate)
      late = send;
    else
      send();
  };
  StartGame(10);
  // Set after the first ten seconds, so that the loads of the start itself are answered normally.
  isLate = true;
  SaveManager::Restore({});
  World->Run(1);
  ASSERT_TRUE(late);
  ProgressSave::Level = 9;
  SaveManager::SaveClass<ProgressSave>();
  World->Run(5);
  // Delivers records from before Level became 9. Both the game and the server must still have 9
  // afterwards.
  late();
  World->Run(5);
  EXPECT_EQ(ProgressSave::Level, 9);
  EXPECT_THAT(records, testing::HasSubstr(R"("Level":"9")"));
}

TEST_F(NetworkBackendTest, ChangesOfAnotherDeviceThatCannotBeLoadedAreFoundAgain) {
  Server = std::make_shared<FakeServer>();
  KeepsSaves = true;
  bool isRefusing = false;
  int revision = 1;
  Server->Respond = [&](const JsonValue& query, const FakeServer::Answers& answer) {
    // Puts are refused throughout, so a new revision can come only from the test, which plays the
    // other device.
    if (query["query"].AsText()->find("getSave") == std::string::npos || isRefusing) return answer({503});
    const std::string save =
        Engine::Format(R"({"revision": {0}, "records": {"ProgressSave": {"Level": "{0}"}}})", revision);
    answer({200, ToText(JsonValue::Members{{"data", JsonValue::Members{{"getSave", save}}}})});
  };
  int changes = 0;
  SaveManager::OnChangedElsewhere.Add(this, [&changes] { ++changes; });
  const auto countAfterUse = [&] {
    Engine::Touches::Current().Press({10, 10});
    Engine::Touches::Current().Release({10, 10});
    World->Run(40);
    return std::exchange(changes, 0);
  };
  StartGame(10);
  // Drops what the start itself reported when it loaded revision 1.
  changes = 0;
  revision = 2;
  EXPECT_EQ(countAfterUse(), 1);
  isRefusing = true;
  // This load fails, and the revision remains 2 afterwards. If the game still counted 2 as loaded,
  // the next check would see nothing new and the expected change would never be reported.
  SaveManager::Restore({});
  World->Run(20);
  isRefusing = false;
  EXPECT_EQ(countAfterUse(), 1);
}

TEST_F(NetworkBackendTest, TheFastestRegionIsKept) {
  // No speeds are simulated; servers are switched off instead. With 2, region-2 alone is up; with
  // 1, region-1 and region-2 both are, so the game could move but has to stay with its account.
  // StartGame is not used because it would set a list of one server.
  const auto start = [&](int fastest) {
    World.reset();
    World.emplace();
    BackendServers::Chosen.emplace();
    std::vector<std::shared_ptr<FakeServer>> servers;
    for (int i = 0; i < 3; ++i) {
      const std::string address = Engine::Format("https://{0}.test", i);
      BackendServers::Chosen->push_back({"region-" + std::to_string(i), address});
      servers.push_back(std::make_shared<FakeServer>());
      Engine::Http::Current().SetHost(address, servers[i]);
      servers[i]->IsDown = i == 0;
    }
    servers[1]->IsDown = fastest == 2;
    MarketingSDK::Start();
    World->Run(1);
  };
  start(2);
  EXPECT_EQ(Backend().Region(), "region-2");
  start(1);
  EXPECT_EQ(Backend().Region(), "region-2") << "the account is there";
}

TEST_F(NetworkBackendTest, AnswersAreReadInAllForms) {
  StartGame();
  // Both calls get the same body and report in the order of sending: SendQuery the data or the
  // first error type, then SendAction the league field or "none". Valid JSON is not enough: {} and
  // [] count as Unreadable because they hold neither data nor errors.
  const struct {
    int Status;
    const char* Body;
    const char* Plain;   // what SendQuery gets
    const char* Action;  // what SendAction gets
  } cases[] = {
      {200, R"({"data": {"league": "{}"}})", "{\"league\":\"{}\"}", "{}"},
      {200, R"({"data": null, "errors": [{"message": "no", "errorType": "1061"}]})", "1061", "none"},
      {400, R"({"data": null, "errors": [{"message": "no"}]})", "", "none"},
      {200, R"({"data": {"league": "{)", "Unreadable", "none"},
      {200, "<html>", "Unreadable", "none"},
      {200, "", "Unreadable", "none"},
      {200, "[]", "Unreadable", "none"},
      {200, "{}", "Unreadable", "none"},
      {500, "", "Unreadable", "none"},
      {0, "", "ConnectionError", "none"},
  };
  for (const auto& each : cases) {
    SCOPED_TRACE(each.Body);
    Server->Respond = [&](const JsonValue&, const auto& answer) { answer({each.Status, each.Body}); };
    Backend().SendQuery("query { league }", {}, 8,
                        {this, [this](const BackendResponse& response) {
                           Results.push_back(response.IsSuccess() ? ToText(response.Data) : response.ErrorTypes.at(0));
                         }});
    Backend().SendAction<LeagueFields>("mutation { league }", "join",
                                       {this,
                                        [this](bool isRead, const std::optional<LeagueFields>& fields) {
                                          // The flag and the optional must agree, so a callback
                                          // may rely on either.
                                          EXPECT_EQ(isRead, fields.has_value());
                                          Results.push_back(fields ? fields->league : "none");
                                        }},
                                       {{"score", 2}});
    EXPECT_THAT(ResultsAfter(0.5), ElementsAre(each.Plain, each.Action));
    EXPECT_EQ(ToText(Server->Queries.back()["variables"]), R"({"action":"join","score":2})");
  }
}

TEST_F(NetworkBackendTest, UserDataIsFetchedOnceThePlayerIsSignedIn) {
  Server = std::make_shared<FakeServer>();
  Server->NextAnswer =
      R"({"data": {"syncEvents": "{\"statusCode\": 0, \"userData\": {\"coin\": \"50\", \"levelv2\": 12}}"}})";
  StartGame(0);
  EXPECT_EQ(Backend().UserDataDictionary(), nullptr);
  Backend().OnUserDataUpdated.Add(this, [this](const std::vector<std::string>& keys) { Results = keys; });
  // Asked for before the sign-in has ended. Unlike a query from AskForRank, which fails at that
  // point, this request waits and is sent later.
  Backend().GetUserDataRequestWithAllKeys();
  // The answer has just coin and levelv2; level is reported as well because of levelv2. The number
  // 12 is kept as text.
  EXPECT_THAT(ResultsAfter(1), testing::UnorderedElementsAre("coin", "level", "levelv2"));
  EXPECT_EQ(Backend().UserDataDictionary()->at("levelv2"), "12");
}

TEST_F(NetworkBackendTest, ARefusedNameReportsItsErrorType) {
  StartGame();
  // A refusal can come as a GraphQL error or as a statusCode inside the answer; a statusCode of 0,
  // or none at all, means accepted.
  const std::pair<const char*, const char*> cases[] = {
      {R"({"data": null, "errors": [{"errorType": "1061"}]})", "1061"},
      {R"({"data": {"setUsername": "{\"statusCode\": 1061}"}})", "1061"},
      {R"({"data": {"setUsername": "{\"statusCode\": 0}"}})", "accepted"},
      {R"({"data": {"setUsername": "{}"}})", "accepted"},
      {R"({"data": )", "Unreadable"},
  };
  for (const auto& [answer, result] : cases) {
    Server->NextAnswer = answer;
    Backend().SetUsername("name", {this, [this](bool isAccepted, const std::vector<std::string>& errors, const auto&) {
                                     Results.push_back(isAccepted ? "accepted" : errors.at(0));
                                   }});
    EXPECT_THAT(ResultsAfter(0.5), ElementsAre(result)) << answer;
    // The last case follows two accepted ones, so a failed request must also make a name unknown
    // that was known before.
    EXPECT_EQ(Backend().IsUsernameKnown("name"), result == std::string("accepted")) << "it is sent again";
  }
}

class SubscriptionTest : public NetworkBackendTest {
 protected:
  // The first callback gets pushed data, whose chat member must be text. The second is called when
  // a lost connection is back, as messages may have been missed, and not for the first connection.
  int Subscribe() {
    return Backend().Subscribe({"subscription { chat }",
                                {},
                                {this, [this](const JsonValue& data) { Results.push_back(*data["chat"].AsText()); }},
                                {this, [this] { Results.push_back("fetch"); }}});
  }
};

TEST_F(SubscriptionTest, ALostConnectionComesBackWithGrowingPauses) {
  StartGame();
  EXPECT_EQ(Server->Connections, 0) << "nobody listens";
  const int id = Subscribe();
  World->Run(1);
  EXPECT_THAT(Server->Messages, ElementsAre("connection_init", "subscribe 1"));
  Server->Push("1", R"({"chat": "hello"})");
  EXPECT_THAT(ResultsAfter(0.1), ElementsAre("hello"));

  // The server goes down before the connection is closed, so that the first new attempt already
  // fails.
  Server->IsDown = true;
  Server->Client->Close(0, "");
  // Attempts count even while the server is down, so the count starts again here. The pauses
  // double from 1 s to 16 s, and the sixth attempt is due at 63 s, after the check but within the
  // 30 s that follow.
  Server->Connections = 0;
  World->Run(60);  // attempts after 1, 3, 7, 15 and 31 s
  EXPECT_EQ(Server->Connections, 5);
  Server->IsDown = false;
  Server->Messages.clear();
  EXPECT_THAT(ResultsAfter(30), ElementsAre("fetch"));
  EXPECT_THAT(Server->Messages, testing::Contains("subscribe 1"));

  Backend().Unsubscribe(id);
  World->Run(0.1);
  EXPECT_EQ(Server->Messages.back(), "closed");
}

TEST_F(SubscriptionTest, ASilentConnectionIsReplacedAndAnExpiredTokenRenewed) {
  StartGame();
  Subscribe();
  World->Run(1);
  Server->Tokens.clear();
  World->Run(35);  // the server does not answer the ping
  // The first connection fell silent, the second was refused for its old token, and the third came
  // after the renewal. The refused one must not cause a fetch, so just one is expected.
  EXPECT_EQ(Server->Connections, 3) << "the second one had the old token";
  EXPECT_EQ(Server->Messages.back(), "subscribe 1");
  EXPECT_THAT(Results, ElementsAre("fetch"));
}

}  // namespace
