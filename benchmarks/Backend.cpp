#include <benchmark/benchmark.h>

#include <optional>

#include "engine/base/Log.h"
#include "engine/data/Record.h"
#include "engine/net/NetHost.h"
#include "engine/storage/Files.h"
#include "sdk/backend/BackendServers.h"
#include "sdk/backend/LeaderboardRecords.h"
#include "sdk/core/MarketingSDK.h"

namespace {

// Answers every query with the same leaderboard.
struct LeaderboardHost : Engine::NetHost {
  explicit LeaderboardHost(std::int64_t rows) {
    LeaderboardFriendsData board;
    for (int i = 0; i < rows; ++i) {
      LeaderboardFriend row;
      row.userID = row.fbID = "a1b2c3d4-0000-4000-8000-" + std::to_string(100'000'000'000 + i);
      row.username = row.tN = "Somebody";
      row.level = row.score = 1000 - i;
      board.friendList.push_back(row);
    }
    const Engine::JsonValue data = Engine::JsonValue::Members{{"leaderboardAction", Engine::WriteJson(board)}};
    Body = ToText(Engine::JsonValue::Members{{"data", data}});
  }
  void Answer(Engine::HttpRequest request, std::function<void(Engine::HttpAnswer)> answer) override {
    if (request.Address.ends_with("/sign-up"))
      return answer({201, R"({"user_id": "1", "password": "2", "token": "3"})"});
    answer({200, Body});
  }
  std::shared_ptr<Engine::SocketPeer> Connect(const Engine::HttpRequest&,
                                              std::shared_ptr<Engine::SocketPeer>) override {
    return nullptr;
  }
  std::string Body;
};

// Runs a signed-in game without a scene.
class SignedInGame {
 public:
  explicit SignedInGame(std::int64_t rows) {
    constexpr const char* address = "https://benchmark.test";
    Engine::Log::SetConsole(false);
    Engine::SetDataRoot(_folder);
    BackendServers::Chosen = std::vector{BackendServer{"benchmark", address, false}};
    World.emplace();
    Engine::Http::Current().SetHost(address, std::make_shared<LeaderboardHost>(rows));
    MarketingSDK::Start();
    World->Run(2);
  }
  ~SignedInGame() {
    World.reset();
    BackendServers::Chosen.reset();
    remove_all(_folder);
  }
  std::optional<Engine::Loop> World;

 private:
  const std::filesystem::path _folder = std::filesystem::temp_directory_path() / "knotwell-benchmark-backend";
};

// What a request costs the main thread: writing it and reading a leaderboard of so many rows.
void RequestALeaderboard(benchmark::State& state) {
  SignedInGame game(state.range(0));
  const Engine::Tracked owner;
  bool hasFailed = false;
  for (auto _ : state) {
    bool hasEnded = false;
    MarketingSDK::BackendServiceManager().GetFriendsLeaderboardData(
        {&owner, [&](bool isRead, const LeaderboardFriendsData& board) {
           hasEnded = true;
           hasFailed |= !isRead || std::ssize(board.friendList) != state.range(0);
         }});
    while (!hasEnded) game.World->Step(1.0f / 60);
  }
  if (hasFailed) state.SkipWithError("the leaderboard was not read");
}
BENCHMARK(RequestALeaderboard)->Arg(1)->Arg(50)->Unit(benchmark::kMicrosecond);

// The frame cost of an economy change: saving it for the backend and logging it.
void RecordAnEconomyChange(benchmark::State& state) {
  SignedInGame game(0);
  for (auto _ : state) {
    MarketingSDK::BackendServiceManager().SyncData("coin", "none", "level_end", 1, 10, true);
    game.World->Step(1.0f / 60);
  }
}
BENCHMARK(RecordAnEconomyChange)->Iterations(2000)->Unit(benchmark::kMicrosecond);

}  // namespace
