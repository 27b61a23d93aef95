// The configuration of the analytics service, the choice of a region, and the way of the events to the server.
#include <set>

#include "analytics/service/TallymetricLogs.h"
#include "analytics/service/cache/FileSystemEventCacher.h"
#include "analytics/service/client/Client.h"
#include "analytics/service/client/StreamClient.h"
#include "analytics/service/client/Utils.h"
#include "analytics/service/tracker/AmazonEventTracker.h"
#include "app/debug/AnalyticsEventList.h"
#include "engine/device/DebugPanel.h"
#include "engine/objects/Object.h"
#include "engine/storage/Files.h"
#include "server/BuiltInServer.h"
#include "server/core/Host.h"
#include "support/EngineTest.h"
#include "support/FakeHost.h"
#include "support/LiveServer.h"

using namespace Brivanta::Tallymetric::Client;
using Engine::HttpAnswer;
using Engine::JsonValue;
using testing::ElementsAre;

namespace {

class AnalyticsClientTest : public EngineTest {
 protected:
  // Runs a task to its end by moving the world on, for at most 60 seconds, and throws if there is
  // no result by then. The result is written into a local variable, so the wait has to happen in
  // here.
  template <class T>
  T Await(Engine::Task<T> task) {
    std::optional<T> result;
    Engine::RunTask([&]() -> Engine::Task<> { result = co_await task; });
    if (!World->RunUntil([&] { return result.has_value(); }, 60)) throw std::runtime_error("The task does not end");
    return std::move(*result);
  }
};

// Each case plays a list of answers and checks the number of requests and the time that the waits
// between them take.
TEST_F(AnalyticsClientTest, TheConfigurationIsFetchedAgainUntilThereIsAnAnswer) {
  const HttpAnswer found{200, R"({"regions": [{"region": "a"}], "config": {"batchSize": 20}})"};
  const HttpAnswer error{503}, unreachable;
  struct Case {
    std::vector<HttpAnswer> Answers;  // the last one is repeated
    bool IsFound;
    int Requests;
    double Shortest, Longest;  // seconds
  };
  // The bounds fit waits that double from about 0.1 s: 0.09 + 0.18 = 0.27 after two failures, and
  // 0.09 * 255 = 22.95 after eight, so the last failure is followed by a wait as well. A damaged
  // body with status 200 is final and is not asked for again.
  const Case cases[] = {{{found}, true, 1, 0, 0},
                        {{error, unreachable, found}, true, 3, 0.27, 0.298},
                        {{error}, false, 8, 22.95, 25.492},
                        {{{200, "damaged"}}, false, 1, 0, 0}};
  for (const Case& one : cases) {
    int requests = 0;
    const FakeHost host("http://config.test", [&](const auto&, const auto& answer) {
      // The index stops at the last answer, so {error} alone serves all eight requests.
      answer(one.Answers[std::min<std::size_t>(requests++, one.Answers.size() - 1)]);
    });
    const double begin = Engine::Time::Real();
    const auto config = Await(Utils::FetchAnalyticsConfigAsync("http://config.test/"));
    EXPECT_EQ(config.has_value(), one.IsFound);
    EXPECT_EQ(requests, one.Requests);
    EXPECT_GE(Engine::Time::Real() - begin, one.Shortest);
    // Allows four frames for each request, since the world moves in steps: three requests may take
    // 0.298 + 12 / 60 = 0.498 s.
    EXPECT_LE(Engine::Time::Real() - begin, one.Longest + 4 * one.Requests / 60.0);
    if (!config) continue;
    // The batch size comes from the answer; the two values below are not in it and show the
    // defaults.
    EXPECT_EQ(config->config.batchSize, 20);
    EXPECT_EQ(config->config.batchTimeoutMs, 2000);
    EXPECT_EQ(config->config.sessionIdleTimeout, 60);
  }
}

TEST_F(AnalyticsClientTest, TheRegionThatAnswersFirstIsChosen) {
  std::vector<std::string> pings;
  // The handler outlives this call, so it holds its own copy of the given answer but refers to the
  // shared list of pings.
  const auto answerWith = [&pings](HttpAnswer given) {
    return [&pings, given](const Engine::HttpRequest& request, const FakeHost::Answer& answer) {
      pings.push_back(request.Address);
      answer(given);
    };
  };
  // Takes the request and never answers, as a host that hangs would. It records no ping either.
  const auto wait = [](const auto&, const auto&) {};
  const FakeHost silent("http://silent.test", wait), sameHost("http://broken.test", wait);
  const FakeHost failing("http://failing.test", answerWith({}));
  // Differs from sameHost just by its port: this one answers, the one without a port stays silent.
  const FakeHost broken("http://broken.test:81", answerWith({500}));
  const Region a{"silent.test", "a"}, b{"broken.test:81", "b"}, c{"failing.test", "c"}, d{"broken.test", "d"};
  // In the third case the answer comes from b at broken.test:81, yet d wins: the answer is matched
  // to a region by host name without the port, and d is the first in the list with that name. An
  // empty list gives no region at all.
  const std::pair<std::vector<Region>, std::optional<std::string>> cases[] = {
      {{a, b, c}, "b"},  // any status counts
      {{a, c, b}, "a"},  // after a failure it is the first of the list
      {{a, d, b}, "d"},  // the first with this host
      {{a}, "a"},
      {{}, std::nullopt}};
  for (const auto& [regions, name] : cases) {
    AnalyticsConfig config;
    config.regions = regions;
    const std::optional<Region> best = Await(config.FindBestRegionAsync());
    EXPECT_EQ(best ? std::optional(best->region) : std::nullopt, name);
    // The choice is also kept in the configuration, as an empty text when there is none.
    EXPECT_EQ(config.bestRegion, name.value_or(""));
  }
  // Every recorded ping has to end in a parameter of exactly eight letters or digits.
  EXPECT_THAT(pings, testing::Each(testing::ContainsRegex("/ping\\?m=[A-Za-z0-9]{8}$")));
}

// Plays the credentials service and the stream on one fake host and compares the exact order of
// the operations.
TEST_F(AnalyticsClientTest, OldCredentialsAreRenewedAndErrorsTriedAgain) {
  struct Case {
    std::vector<int> Statuses;  // of the stream; the last one is repeated
    std::vector<std::string> Operations;
    bool IsSuccess;
    const char* Expiration = "4e9";
  };
  const std::string id = "GetId", credentials = "GetCredentialsForIdentity", put = "PutRecords";
  // A 403 fetches new credentials but no new identity. A 500 or a missing answer repeats the put
  // with the same credentials, up to four puts in all, and a 400 ends the call at once. With an
  // expiration in the distant past, the credentials are fetched again before the second put;
  // 1e300, too large for an integer time, must still count as the future.
  const Case cases[] = {{{200}, {id, credentials, put}, true},
                        {{403, 200}, {id, credentials, put, credentials, put}, true},
                        {{500, 0, 200}, {id, credentials, put, put, put}, true},
                        {{500}, {id, credentials, put, put, put, put}, false},
                        {{400}, {id, credentials, put}, false},
                        {{500, 200}, {id, credentials, put, credentials, put}, true, "-9223372036854775808"},
                        {{500, 200}, {id, credentials, put, put}, true, "1e300"}};
  // This choice is global, so the last line of the test has to take it back.
  BackendServers::Chosen = std::vector{BackendServer{"test", "http://service.test"}};
  for (const Case& one : cases) {
    std::vector<std::string> operations;
    std::size_t sent = 0;
    const FakeHost host("http://service.test", [&](const Engine::HttpRequest& request, const auto& answer) {
      const std::string& target = request.Headers.at(1).Value;
      // Keeps what follows the dot in the target. Without a dot, npos + 1 wraps to 0 and the whole
      // text is kept.
      operations.push_back(target.substr(target.find('.') + 1));
      if (operations.back() == id) return answer({200, R"({"IdentityId": "me"})"});
      if (operations.back() == credentials)
        return answer({200, Engine::Format(R"({"Credentials": {"AccessKeyId": "key", "SecretKey": "secret",
                                                "SessionToken": "token", "Expiration": {}}})",
                                           one.Expiration)});
      // Just the puts get this far; they must be signed with the token handed out above and the
      // region of the client.
      EXPECT_EQ(request.Signature->Token, "token");
      EXPECT_EQ(request.Signature->Region, "north");
      // Counts puts alone, so requests for credentials do not use up a status.
      answer({one.Statuses[std::min(sent++, one.Statuses.size() - 1)], "{}"});
    });
    StreamClient client({.region = "north"});
    bool isSuccess = true;
    // Await needs a value to wait for, so the coroutine turns the outcome into isSuccess and
    // returns true in either case. The lambda is a temporary that lives until the whole statement
    // ends, which keeps its captures valid while the coroutine runs.
    const bool isEnded = Await([&]() -> Engine::Task<bool> {
      try {
        co_await client.Call("PutRecords", JsonValue::EmptyObject());
      } catch (const std::runtime_error&) {
        isSuccess = false;
      }
      co_return true;
    }());
    EXPECT_TRUE(isEnded);
    EXPECT_EQ(isSuccess, one.IsSuccess);
    EXPECT_EQ(operations, one.Operations);
  }
  BackendServers::Chosen.reset();
}

// A cache whose events go to the server inside the game.
class EventSenderTest : public AnalyticsClientTest {
 protected:
  EventSenderTest() {
    // Keeps the JSON part of each line that starts with "Event ". Such a line must contain a
    // brace, or substr throws.
    _listener = Engine::Log::AddListener([this](Engine::LogLevel, const std::string& line) {
      if (line.starts_with("Event ")) _lines.push_back(line.substr(line.find('{')));
    });
  }
  // The listener refers to this object and must not outlive it.
  ~EventSenderTest() override { Engine::Log::RemoveListener(_listener); }

  void Cache(int from, int to) {
    for (int number = from; number <= to; ++number)
      Cacher->CacheEvent(JsonValue::Members{{"event_uuid", std::to_string(number)}});
  }
  // Sends nothing by itself: it waits until a running tracker has emptied the cache folder, and
  // gives up after 120 seconds.
  bool SendAll() {
    return World->RunUntil([] { return Engine::Files::List("TallymetricCache/Events").empty(); }, 120);
  }
  static void Command(const std::string& line) {
    std::dynamic_pointer_cast<Server::Host>(Engine::Http::Current().HostOf(BuiltInServer::Address))->RunCommand(line);
  }
  // Asks the server to write its events to the log, where the listener picks them up. The list is
  // cleared first, or a second call would return the earlier lines again.
  std::vector<std::string> Received() {
    _lines.clear();
    Command("events 1000");
    World->Run(0.1);
    return _lines;
  }

  // A new cacher takes over the events that an earlier one left in the files, which the test with
  // the kills relies on.
  static std::shared_ptr<EventCacherManager> NewCacher() {
    return std::make_shared<EventCacherManager>(std::make_shared<FileSystemEventCacher>("seventeen letters"));
  }

  // Optional, so that a test can end the server and start another one. It refers to the world and
  // has to go before it.
  std::optional<LiveServer> Server{*World};
  std::shared_ptr<EventCacherManager> Cacher = NewCacher();

 private:
  std::vector<std::string> _lines;
  int _listener;
};

// Follows 40 events through a tracker without configuration, refused events and a failed request,
// and expects each of them exactly once.
TEST_F(EventSenderTest, EachEventArrivesOnce) {
  Cache(1, 30);
  AmazonEventTracker early(Cacher);
  World->Run(3);
  EXPECT_THAT(Received(), testing::IsEmpty());  // not before there is a configuration
  // Stopped before the second tracker starts, since both work on the same cache.
  early.StopTracking();
  ASSERT_TRUE(Await(Client::Initialize(Client::Environment::Production)));
  EXPECT_EQ(Client::Region->region, "local");

  // Two kinds of trouble: single events that are refused, and a request that fails as a whole.
  Command("refuse-events 5");
  Command("answer /analytics/stream 503");
  AmazonEventTracker tracker(Cacher, 100);
  ASSERT_TRUE(SendAll());
  Cache(31, 40);
  ASSERT_TRUE(SendAll());
  std::vector<std::string> expected;
  for (int number = 1; number <= 40; ++number)
    expected.push_back(R"({"event_uuid":")" + std::to_string(number) + R"("})");
  // The order is left open, because events that are tried again may arrive after later ones.
  EXPECT_THAT(Received(), testing::UnorderedElementsAreArray(expected));

  tracker.StopTracking();
  // Gives the tracker time to come to rest before event 41 is cached. That event must stay unsent,
  // so the server still has 40.
  World->Run(1);
  Cache(41, 41);
  World->Run(5);
  EXPECT_EQ(Received().size(), 40u);
}

// SendEvent reports a refused event as false and does not try again by itself, so the second call
// brings the only event that arrives.
TEST_F(EventSenderTest, OneEventIsSentAlone) {
  ASSERT_TRUE(Await(Client::Initialize(Client::Environment::Production)));
  Command("refuse-events 1");
  std::vector<bool> results;
  for (int n = 0; n < 2; ++n)
    Engine::RunTask(Client::SendEvent(JsonValue::Members{{"event_uuid", "1"}},
                                      [&results](bool isSuccess) { results.push_back(isSuccess); }));
  World->Run(1);
  EXPECT_THAT(results, testing::ElementsAre(false, true));
  EXPECT_THAT(Received(), testing::ElementsAre(R"({"event_uuid":"1"})"));
}

TEST_F(EventSenderTest, TheDebugPanelListsTheEventsOfThisGameOnly) {
  ASSERT_TRUE(Await(Client::Initialize(Client::Environment::Production)));
  const AmazonEventTracker tracker(Cacher, 100);
  Cacher->CacheEvent(JsonValue::Members{
      {"event_name", "click"}, {"event_data", JsonValue::Members{{"screen_name", "menu"}, {"button_name", "play"}}}});
  ASSERT_TRUE(SendAll());
  Engine::Object::New("debug").Add<AnalyticsEventList>();
  Engine::DebugPanel::Current().SetOpen(true);
  World->Run(0.5);
  const auto line = Engine::DebugPanel::Current().Find("click");
  ASSERT_TRUE(line);
  // The line is found by the name of the event; its text joins the screen and the button.
  EXPECT_EQ(line->text, "menu play");

  // Asks the server as a device with another address would. The answer has to come within the 0.1
  // s, because the callback writes into a local variable.
  const auto answerToOthers = [this](const std::string& path) {
    HttpAnswer answer;
    Engine::Http::Current()
        .HostOf(BuiltInServer::Address)
        ->Answer({.Address = BuiltInServer::Address + path, .ClientAddress = "192.168.0.7"},
                 [&answer](const HttpAnswer& given) { answer = given; });
    World->Run(0.1);
    return answer;
  };
  // Another device is refused the list of events but still gets the configuration, which tells it
  // its own address.
  EXPECT_FALSE(answerToOthers("/analytics/events").IsSuccess());
  EXPECT_THAT(answerToOthers("/analytics/config").Body, testing::HasSubstr(R"("requestIp":"192.168.0.7")"));
}

// Ends the world and the server ten times while events are on their way; an eleventh round lets
// everything arrive.
TEST_F(EventSenderTest, NoEventIsLostWhenTheGameIsKilled) {
  constexpr int kills = 10, eventsEach = 30, batchSize = 11;
  for (int kill = 0; kill <= kills; ++kill) {
    ASSERT_TRUE(Await(Client::Initialize(Client::Environment::Production)));
    // Every round has numbers of its own: round 0 caches 1 to 30, round 1 caches 31 to 60.
    Cache(kill * eventsEach + 1, (kill + 1) * eventsEach);
    const AmazonEventTracker tracker(Cacher, 100);
    if (kill == kills) {
      ASSERT_TRUE(SendAll());
      break;
    }
    // Each round runs one frame longer than the one before, from 0 to 9, so the kill hits a
    // different point of the sending.
    for (int frame = 0; frame < kill; ++frame) World->Step(1.0f / 60);
    // The server goes before the world it refers to and is created after the new one. The new
    // cacher then finds the events that were left in the files.
    Server.reset();
    World.reset();
    World.emplace();
    Server.emplace(*World);
    Cacher = NewCacher();
  }
  const std::vector<std::string> received = Received();
  // The set removes repeated events: 11 * 30 = 330 different ones must have arrived.
  const std::set<std::string> different(received.begin(), received.end());
  EXPECT_EQ(different.size(), std::size_t((kills + 1) * eventsEach));
  // Only a batch whose answer was lost comes twice.
  EXPECT_LE(received.size(), different.size() + kills * batchSize);
}

}  // namespace
