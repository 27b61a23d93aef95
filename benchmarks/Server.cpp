/*
 * Measures how long the backend takes to answer GraphQL requests, called directly and not through
 * a socket. A fixture fills a temporary folder with signed-in players and keeps a token for each.
 * The benchmarks then send their bodies through Ask, which signs each request as the next player
 * in turn. Setup is outside the timed loops.
 */
#include <benchmark/benchmark.h>
#include <unistd.h>

#include "engine/base/Log.h"
#include "server/core/Account.h"
#include "server/core/Backend.h"
#include "server/core/Token.h"
#include "server/players/Player.h"

namespace {

// A server that knows many players, who have all signed in.
struct BusyServer {
  // Must stay declared before Backend, which is constructed from it. The process id keeps two runs
  // at the same time out of each other's folder.
  const std::filesystem::path Folder =
      std::filesystem::temp_directory_path() / ("knotwell-server-benchmark-" + std::to_string(getpid()));
  Server::Backend Backend{Folder};
  std::vector<std::string> Tokens;
  // Counts the requests sent so far; its remainder picks the player.
  int Next = 0;

  explicit BusyServer(int playerCount = 1000) {
    Engine::Log::SetConsole(false);
    Server::Call call = Backend.NewCall({}, {});
    // All players are written within one Run on one call, which also supplies the ids and the time
    // for the tokens.
    Backend.Run(call, [&] {
      for (int i = 0; i < playerCount; ++i) {
        const std::string id = call.NewId();
        Server::PlayerLedger ledger;
        for (const char* key : {"coin", "health", "levelv2", "rocketBooster", "bombBooster", "healthTimer"})
          ledger.UserData[key] = i;
        // A player takes three records under the same id: player, ledger and account. Player
        // number 7 has 7 as the value of each ledger key, so the players differ in what they own.
        call.Records.Put(id, Server::Player{.Username = "Player", .Country = "NL"});
        PutLedger(call.Records, id, ledger);
        call.Records.Put(id, Server::Account{});
        Tokens.push_back(Server::MakeToken(call.Records, id, call.Now));
      }
    });
  }
  ~BusyServer() { std::filesystem::remove_all(Folder); }

  void Ask(const std::string& body) {
    // Goes round the players: with 1,000 tokens, request 1,001 uses the first one again. An empty
    // list would divide by zero, so playerCount must be at least 1.
    const std::string& token = Tokens[static_cast<std::size_t>(Next++) % Tokens.size()];
    const Server::Reply reply = Backend.Answer({.Method = "POST",
                                                .Address = "http://server/graphql",
                                                .Headers = {{"Authorization", "Bearer " + token}},
                                                .Body = body});
    // A refused request may be quicker than a real one, so it ends the run instead of counting as
    // a result.
    if (reply.Answer.Status != 200) throw std::runtime_error("The server fails");
  }
};

void ServerReadsUserData(benchmark::State& state) {
  BusyServer server;
  for (auto _ : state) server.Ask(R"({"query": "query GetUserData { getUserData }"})");
  state.SetItemsProcessed(state.iterations());
}
BENCHMARK(ServerReadsUserData);

void ServerStoresAnEconomyChange(benchmark::State& state) {
  BusyServer server;
  // Goes up with every request, whichever player sends it, so no event number is sent twice. The
  // events are a JSON text inside a JSON string, hence the backslashes kept by the raw literals:
  // the first request carries [{\"number\": 1, \"key\": \"coin\", \"value\": 1, \"count\": 5}].
  std::int64_t number = 0;
  for (auto _ : state)
    server.Ask(R"({"query": "mutation SyncEvents($events: AWSJSON!) { syncEvents(events: $events) }",)"
               R"("variables": {"events": "[{\"number\": )" +
               std::to_string(++number) + R"(, \"key\": \"coin\", \"value\": 1, \"count\": 5}]"}})");
  state.SetItemsProcessed(state.iterations());
}
BENCHMARK(ServerStoresAnEconomyChange);

// The parts of the ranks, each asked for by another player.
void ServerAnswersABoard(benchmark::State& state, const char* board) {
  BusyServer server(10'000);
  // Built once, before the timing; the action's name is all that differs between the captures
  // below.
  const std::string body = R"({"query": "mutation L($type: String!) { leaderboardAction(action: $type, page: 2) }",)"
                           R"("variables": {"type": ")" +
                           std::string(board) + R"("}})";
  for (auto _ : state) server.Ask(body);
}
BENCHMARK_CAPTURE(ServerAnswersABoard, players, "playerLeaderboardWorld")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(ServerAnswersABoard, countryPlayers, "playerLeaderboardLocal")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(ServerAnswersABoard, rank, "playerLeaderboardRank")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(ServerAnswersABoard, teams, "teamLeaderboardWorld")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(ServerAnswersABoard, countryTeams, "teamLeaderboardLocal")->Unit(benchmark::kMillisecond);

}  // namespace
