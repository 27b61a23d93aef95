/*
 * Sends one kind of query through the backend manager and checks that it completes exactly once,
 * whatever happens on the way. Each test sets up a fake backend with an answer and a latency,
 * sends, and lets the world run for chosen times. Completions are turned into short texts and
 * taken out as they are read, so a second or late completion would show up in the next reading.
 */
#include "engine/data/Record.h"
#include "engine/device/Application.h"
#include "sdk/core/MarketingSDK.h"
#include "support/EngineTest.h"
#include "support/FakeBackend.h"

namespace {

// The defaults mark a record that was never filled: a failed query gives "failure -1 0", which
// can't be mistaken for a status of 0.
struct RaceResult {
  int statusCode = -1;
  int rank = 0;
  BOOST_DESCRIBE_CLASS(RaceResult, (), (statusCode, rank), (), ())
};

class BackendQueryTest : public EngineTest, public Engine::Tracked {
 protected:
  void Send(const QueryOptions& options) {
    MarketingSDK::BackendServiceManager().SendQueryForJson<RaceResult>(
        "race", "mutation race", {this, &BackendQueryTest::OnComplete}, {{"action", "join"}}, options);
  }
  void OnComplete(bool isSuccess, const RaceResult& result) {
    Results.push_back(Engine::Format("{} {} {}", isSuccess ? "success" : "failure", result.statusCode, result.rank));
  }
  std::vector<std::string> ResultsAfter(double seconds) {
    World->Run(seconds);
    // Empties the list while returning it, so each call shows only what arrived since the one
    // before.
    return std::exchange(Results, {});
  }

  static constexpr const char* Third = R"({"statusCode": 0, "rank": 3})";
  const std::vector<std::string> Success{"success 0 3"}, Failure{"failure -1 0"}, Nothing;
  std::vector<std::string> Results;
};

TEST_F(BackendQueryTest, WithoutABackendAQueryFailsInALaterFrame) {
  Send({});
  // Nothing may arrive inside the call itself, so a caller can finish its own work before the
  // callback runs.
  EXPECT_EQ(Results, Nothing);
  EXPECT_EQ(ResultsAfter(0.1), Failure);
}

TEST_F(BackendQueryTest, TheResultTextIsReadAsARecord) {
  FakeBackend backend;
  backend.Answer("race", Third);
  Send({.UsePingTest = true});
  EXPECT_EQ(ResultsAfter(0.1), Success);
  // The ping comes first but isn't counted as a query.
  ASSERT_EQ(backend.Queries.size(), 1u);
  EXPECT_EQ(backend.Queries[0].Text, "mutation race");
  EXPECT_EQ(ToText(backend.Queries[0].Variables), R"({"action":"join"})");
}

TEST_F(BackendQueryTest, AMissingOrUnreadableResultGivesADefaultRecord) {
  FakeBackend backend;
  // A missing result is no error, while broken text, a wrong type and a bare number log one each.
  // In the third case the status 0 is readable, yet the record keeps -1: one bad field discards
  // them all.
  const struct {
    Engine::JsonValue Result;
    std::size_t ErrorCount;
  } cases[] = {{nullptr, 0}, {"{broken", 1}, {R"({"statusCode": 0, "rank": "third"})", 1}, {7, 1}};
  for (const auto& each : cases) {
    SCOPED_TRACE(ToText(each.Result));
    backend.Handle("race", [&](const Engine::JsonValue&) { return each.Result; });
    Send({});
    EXPECT_EQ(ResultsAfter(0.1), Failure);
    EXPECT_THAT(TakeErrors(), testing::AllOf(testing::SizeIs(each.ErrorCount),
                                             testing::Each(testing::HasSubstr("Invalid parsing. Exception : ")),
                                             testing::Each(testing::Not(testing::HasSubstr("third")))))
        << "a value may be a password";
  }
}

TEST_F(BackendQueryTest, AFailedPingSendsNothing) {
  FakeBackend backend;
  backend.IsReachable = false;
  Send({.UsePingTest = true});
  EXPECT_EQ(ResultsAfter(0.1), Failure);
  EXPECT_THAT(backend.Queries, testing::IsEmpty());
}

TEST_F(BackendQueryTest, ATimeOutOrCancellationFailsOnceAndTheLateResponseIsIgnored) {
  FakeBackend backend;
  backend.Answer("race", Third);
  // Longer than the time limit, which lies between 7.9 and 8.1 seconds. The response comes at 9,
  // within the last two seconds of running, and must change nothing.
  backend.Latency = 9;
  Send({});
  EXPECT_EQ(ResultsAfter(7.9), Nothing);
  EXPECT_EQ(ResultsAfter(0.2), Failure);
  EXPECT_EQ(ResultsAfter(2), Nothing);

  backend.Latency = 3;
  Engine::Cancellation cancellation;
  Send({.Cancellation = cancellation});
  cancellation.Cancel();
  EXPECT_EQ(ResultsAfter(0.1), Failure);
  // Four seconds reach past the response due at 3.
  EXPECT_EQ(ResultsAfter(4), Nothing);
}

TEST_F(BackendQueryTest, QuittingFailsEveryQueryOnce) {
  FakeBackend backend;
  backend.Answer("race", Third);
  backend.Latency = 3;
  Send({});
  Engine::Application::Current().Quit();
  World->Step(0.01f);
  EXPECT_EQ(ResultsAfter(0), Failure);
  EXPECT_EQ(ResultsAfter(4), Nothing);
}

TEST_F(BackendQueryTest, ALongResultIsReadBesideTheFramesAndArrivesOnceEvenWhenTheGameQuitsMeanwhile) {
  Engine::Time::UseDeviceClock();
  FakeBackend backend;
  // The leading spaces make the text long without changing the record it holds.
  backend.Answer("race", std::string(100'000, ' ') + Third);
  Send({});
  while (Results.empty()) World->Step(0.01f);
  EXPECT_EQ(ResultsAfter(0.1), Success);

  Send({});
  World->Step(0.01f);  // the result is being read
  Engine::Application::Current().Quit();
  World->Step(0.01f);
  // The result had already arrived when the game quit, so it is delivered as a success and not
  // turned into a failure.
  EXPECT_EQ(ResultsAfter(0.1), Success);
}

TEST_F(BackendQueryTest, GoingToTheBackgroundCancelsOnlyQueriesThatAllowIt) {
  FakeBackend backend;
  backend.Answer("race", Third);
  backend.Latency = 3;
  // Both queries are under way together. The first fails at once, and the second completes when
  // its 3 seconds are over.
  Send({.IsCancelableWhenInBackground = true});
  Send({});
  MarketingSDK::OnApplicationPrePause.Raise(true);
  EXPECT_EQ(ResultsAfter(0.1), Failure);
  EXPECT_EQ(ResultsAfter(4), Success);
}

}  // namespace
