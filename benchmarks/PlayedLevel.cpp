// Whole levels in the whole game, played by the automatic player.
#include <benchmark/benchmark.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <numeric>
#include <optional>

#include "FreshGame.h"
#include "app/debug/autoplay/AutoPlayer.h"
#include "app/game/GameManager.h"
#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardScans.h"
#include "board/grid/LinkRules.h"
#include "board/hints/HintManager.h"
#include "board/level/LevelJson.h"
#include "board/level/LevelManager.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "engine/base/Random.h"
#include "engine/draw/Drawing.h"
#include "engine/frame/FrameMeter.h"
#include "engine/objects/Scenes.h"
#include "engine/storage/Files.h"
#include "foundation/signals/GameFlowSignals.h"

namespace {

using Engine::Phase;
using Engine::ThreadMilliseconds;

// Records each frame's time in milliseconds, with its draw lists but without the auto player's move search.
class FrameTimes : public Tracked {
 public:
  explicit FrameTimes(Engine::Loop& world) {
    world.In(Phase::Queue).Add(this, [this] { _begin = ThreadMilliseconds(); });
    world.In(Phase::Draw).Add(this, [this] {
      MostCalls = std::max(MostCalls, Engine::Drawing::Current().Collect().CallCount());
    });
    world.In(Phase::Destroy).Add(this, [this] { All.push_back(ThreadMilliseconds() - _begin); });
  }

  std::vector<double> All;
  int MostCalls = 0;

 private:
  double _begin = 0;
};

// Measures the frames of `play`, which must be deterministic. Each frame's best time over all rounds is used.
template <class Prepare, class Play>
void MeasureFrames(benchmark::State& state, Prepare prepare, Play play) {
  std::vector<double> best;
  for (auto _ : state) {
    FreshGame game;
    prepare(game);
    game.World->RunUntil([] { return BoardManager::Instance()->BoardState == BoardState::UserControl; }, 10);
    Engine::Drawing::Current().Collect();
    const FrameTimes times(*game.World);
    AutoPlayer player(*game.World);
    play(game, player);
    if (best.empty()) best = times.All;
    if (best.size() != times.All.size()) return state.SkipWithError("The rounds went different ways");
    for (std::size_t i = 0; i < best.size(); ++i) best[i] = std::min(best[i], times.All[i]);
    state.counters["most_calls"] = times.MostCalls;
  }
  std::sort(best.begin(), best.end());
  state.counters["mean_ms"] = std::accumulate(best.begin(), best.end(), 0.0) / static_cast<double>(best.size());
  state.counters["p99_ms"] = best[best.size() * 99 / 100];
  state.counters["worst_ms"] = best.back();
  state.counters["frames"] = static_cast<double>(best.size());
}

// The auto player plays fast with spare moves, so that many special pieces fire at the end of the level.
void BusiestFrameOfALevel(benchmark::State& state) {
  const auto prepare = [&state](FreshGame& game) {
    game.Start(state.range(0), 1);
    LevelManager::Instance()->CurrentLevel()->SetRemainingMoveCount(60);
  };
  MeasureFrames(state, prepare, [](FreshGame&, AutoPlayer& player) {
    player.IsHasty = true;
    player.Play();
  });
}
BENCHMARK(BusiestFrameOfALevel)->Arg(5)->Arg(14)->Arg(20)->Iterations(3)->Unit(benchmark::kMillisecond);

// A pair of special pieces in the middle of a full board of 8 by 11 cells, from the tap until the board has settled.
void BusiestFrameOfACombo(benchmark::State& state, const char* pair) {
  const auto prepare = [pair](FreshGame& game) {
    LevelJson json;
    json.id = "Combo";
    json.boardSize = "8,11";
    json.maxMoveCount = 20;
    json.missions = "999_R";
    json.defaultPieceWeights = "G:1,Y:1,B:1,R:1,P:1";
    json.columnRules = "1,1,1,1,1,1,1,1";
    std::string cells = "!X";
    for (int cell = 1; cell < 8 * 11 - 1; ++cell) cells += Format(",{}", cell == 43 ? pair : "X");
    json.boardCellMetas = cells;
    game.Start(1, 1);
    BoardManager::Instance()->ResetColumnManagers();
    const Ref<Level> level =
        LevelManager::Instance()->GetLevelWithTestTxt(LevelJson::DeserializeLevelFromLevelJson(json));
    BoardManager::Instance()->CreateLevel(*level, false);
    Signals::Get<LevelLoaded>().Dispatch();
  };
  MeasureFrames(state, prepare, [](FreshGame& game, AutoPlayer& player) {
    player.Tap(BoardUtils::GetAllSpecialPiecesBoardCellsInBoard().at(0)->Location());
    game.World->RunUntil([] { return BoardManager::Instance()->BoardState == BoardState::UserControl; }, 60);
  });
}
BENCHMARK_CAPTURE(BusiestFrameOfACombo, two_blasters, "RB,RB")->Iterations(3)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(BusiestFrameOfACombo, blaster_and_propeller, "RB,Pr")->Iterations(3)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(BusiestFrameOfACombo, blaster_and_bomb, "RB,Bo")->Iterations(3)->Unit(benchmark::kMillisecond);

// Includes the screens and the auto player's move search, but no drawing.
void LevelAgainstRealTime(benchmark::State& state) {
  double played = 0, taken = 0;
  std::uint64_t seed = 0;
  for (auto _ : state) {
    FreshGame game;
    const double start = Time::Now();
    const double begin = ThreadMilliseconds();
    game.Start(state.range(0), ++seed);
    AutoPlayer(*game.World).Play();
    taken += (ThreadMilliseconds() - begin) / 1000;
    played += Time::Now() - start;
  }
  state.counters["times_as_fast"] = played / taken;
}
BENCHMARK(LevelAgainstRealTime)->Arg(5)->Arg(20)->Iterations(5)->Unit(benchmark::kMillisecond);

// The slowest of many random full boards with this many colours. Of each board the best of three rounds counts.
void HintSearchOnAFullBoard(benchmark::State& state) {
  FreshGame game;
  LevelManager::Instance()->isDebugMode = true;  // the test level is a full board
  GameManager::Instance()->StartGameplay("-1");
  game.World->RunUntil([] { return BoardManager::Instance()->BoardState == BoardState::UserControl; }, 10);
  const auto time = [](auto search) {
    double best = 1e9;
    for (int round = 0; round < 3; ++round) {
      const double begin = ThreadMilliseconds();
      search();
      best = std::min(best, ThreadMilliseconds() - begin);
    }
    return best;
  };
  std::vector<double> idleHint, longestLink;
  for (auto _ : state) {
    for (const auto& cell : BoardUtils::AllBoardCells) {
      const int color = Engine::Random().Range(0, static_cast<int>(state.range(0)));
      cell->Piece()->ChangePieceType(BoardUtils::GetBasicPieceTypes()[color], false, false);
    }
    idleHint.push_back(time([] { Game::HintSystem::HintItems().UpdateHintData(); }));
    longestLink.push_back(time([] { HintManager::GetLongestLink(true); }));
  }
  for (auto [name, times] : {std::pair("idle_hint", idleHint), std::pair("longest_link", longestLink)}) {
    std::sort(times.begin(), times.end());
    state.counters[Format("{}_p99_ms", name)] = times[times.size() * 99 / 100];
    state.counters[Format("{}_worst_ms", name)] = times.back();
  }
}
BENCHMARK(HintSearchOnAFullBoard)->DenseRange(1, 4)->Iterations(500)->Unit(benchmark::kMillisecond);

}  // namespace
