#include <benchmark/benchmark.h>

#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardScans.h"
#include "board/items/Cell.h"
#include "board/level/LevelJson.h"
#include "board/level/LevelManager.h"
#include "board/play/BoardManager.h"
#include "board/pool/PoolManager.h"
#include "engine/assets/Templates.h"
#include "engine/frame/Loop.h"
#include "foundation/managers/GameStatus.h"

namespace {

// Nine by nine pieces of four colours.
struct FullBoard {
  Engine::Loop World;

  FullBoard() {
    Log::SetConsole(false);
    GameStatus::CurrentGameState = GameState::Gameplay;
    Engine::Templates::Find("board/Levels")->Copy();
    Object& game = Object::New("game");
    game.Add<PoolManager>();
    game.Add<BoardManager>();
    World.RunUntil([] { return PoolManager::Instance()->IsInitialized(); }, 60);

    LevelJson json;
    json.id = "-1";
    json.boardSize = "9,9";
    json.maxMoveCount = 20;
    json.missions = "999_R";  // an open mission keeps the level going
    json.boardCellMetas = "81/X";
    json.defaultPieceWeights = "G:1,Y:1,B:1,R:1";
    json.columnRules = "1,1,1,1,1,1,1,1,1";
    auto& levels = *LevelManager::Instance();
    Level& level = *levels.GetLevelWithTestTxt(LevelJson::DeserializeLevelFromLevelJson(json));
    BoardManager::Instance()->CreateLevel(level, false);
    BoardManager::Instance()->ChangeBoardState(BoardState::UserControl);
    World.Run(5);  // the start of the level is over
  }
  ~FullBoard() {
    GameStatus::CurrentGameState = GameState::None;
    BoardUtils::ResetStaticVariables();  // the next board has other cells
  }
};

// All frames from the removal of the lowest row until the board is at rest again.
void SettleAfterARowIsGone(benchmark::State& state) {
  FullBoard board;
  BoardManager& manager = *BoardManager::Instance();
  std::int64_t frames = 0;
  for (auto _ : state) {
    for (int x = 0; x < 9; ++x) {
      BoardCell& cell = *BoardUtils::TryGetBoardCellFromLocation({x, 0});
      cell.Cell->CurrentHealth = 0;
      cell.FreeBoardCell();
    }
    manager.Shift();
    for (; manager.BoardState != BoardState::UserControl; ++frames) board.World.Step(1.0f / 60);
  }
  state.counters["frames"] = benchmark::Counter(static_cast<double>(frames), benchmark::Counter::kAvgIterations);
}
BENCHMARK(SettleAfterARowIsGone)->Iterations(1000)->Unit(benchmark::kMicrosecond);

void ScanTheBoard(benchmark::State& state) {
  const FullBoard board;
  for (auto _ : state) benchmark::DoNotOptimize(BoardUtils::GetMostOccurringPieceType({}));
}
BENCHMARK(ScanTheBoard);

}  // namespace
