/*
 * Loads a playable board into an engine loop and plays single levels on it, with a strategy in
 * place of the player. LoadBoard has to succeed before Play is called, because Play reaches the
 * level and the board through the managers that it sets up. Play then takes turns between running
 * the loop until the board accepts a move and handing over the strategy's answer, and it notes the
 * mission counts before each move.
 */
#include "app/debug/autoplay/LevelTrials.h"

#include "board/effects/particles/ParticleManager.h"
#include "board/grid/BoardGeometry.h"
#include "board/level/LevelManager.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "board/pool/PoolManager.h"
#include "board/specials/propeller/PropellerConfiguration.h"
#include "board/specials/propeller/PropellerSpawnController.h"
#include "engine/assets/Templates.h"
#include "engine/base/Random.h"
#include "engine/frame/Loop.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/constants/Constants.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/BoardSignals.h"

namespace LevelTrials {

namespace {

// Each location must hold a piece, as neither the cell nor the piece is checked. The pieces enter
// the shared link stack in the order of the move, and FinishLink takes them from there. A tap is a
// stack of one.
void HandOver(const Strategies::Move& move) {
  for (const Vec2Int location : move) {
    Piece& piece = *BoardUtils::TryGetBoardCellFromLocation(location)->Piece();
    piece.UpdatePieceState(PieceState::Linking);
    BoardLinkController::LinkStack.emplace_back(piece);
  }
  BoardManager::Instance()->FinishLink();
}

}  // namespace

bool LoadBoard(Engine::Loop& world) {
  Engine::Templates::Find("play/Board")->Copy();
  const auto isLoaded = [] {
    return LevelManager::Instance()->IsInitialized() && PoolManager::Instance()->IsInitialized();
  };
  if (!world.RunUntil(isLoaded, 60)) return false;
  Game::Common::Constants::InitWithConfiguration();
  RemoteConfigs::LevelOrder = "DL1";
  LevelManager::Instance()->LoadLevels();
  PropellerConfiguration::InitWithConfiguration();
  PropellerSpawnController::Initialize();
  BoardManager::Instance()->InitializeAfterRemote();
  ParticleManager::Instance()->Initialize();
  GameStatus::CurrentGameState = GameState::Gameplay;
  return true;
}

Result Play(Engine::Loop& world, const std::string& levelId, std::uint64_t seed, int moveLimit,
            const Strategies::Strategy& strategy, float frame) {
  constexpr double longestTurn = 60;
  LevelManager& levels = *LevelManager::Instance();
  BoardManager& board = *BoardManager::Instance();
  levels.CreateLevel(levelId);  // ends what is left of the last game, which may draw random numbers
  // Seeding between the two creations gives the same seed the same start, whatever was played
  // before.
  Engine::Random().Seed(seed);
  levels.CreateLevel(levelId);
  Level& level = *levels.CurrentLevel();
  level.maxMoveCount = moveLimit + 1;  // the spare move keeps the level from ending by itself
  level.SetRemainingMoveCount(level.maxMoveCount);
  board.CreateLevel(level, false);

  const bool isBonus = level.IsBonus();
  // A bonus level is not won through its missions: it runs up to the move limit and is then
  // reported as Won.
  const auto isWon = [&] { return !isBonus && level.IsAllMissionsCompleted() && !levels.HasOpenMission(); };
  Strategies::Move move;
  // Also fills `move`. The strategy is asked only when the board is at rest, and an empty answer
  // keeps the loop running until a move turns up or the time is over. On a win `move` stays stale,
  // but the loop below returns before it is used.
  const auto isReady = [&] {
    if (isWon()) return true;
    if (board.BoardState != BoardState::UserControl || !board.AreAllColumnsStabilized) return false;
    move = strategy();
    return !move.empty();
  };
  int shuffles = 0;
  Engine::Tracked listener;
  Signals::Get<BoardStateChanged>().AddListener(
      &listener, [&shuffles](BoardState, BoardState state) { shuffles += state == BoardState::Shuffle; });
  std::vector<std::vector<int>> counts;
  for (int moves = 0;; ++moves) {
    if (!world.RunUntil(isReady, longestTurn, frame)) return {End::Stalled, moves, shuffles, counts};
    std::vector<int>& left = counts.emplace_back();
    // A game of 5 moves yields 6 rows, but a stalled one returns before its last row is added.
    for (const auto& mission : level.missions) left.push_back(mission->count);
    if (isWon()) return {End::Won, moves, shuffles, counts};
    if (moves == moveLimit) return {isBonus ? End::Won : End::OutOfMoves, moves, shuffles, counts};
    HandOver(move);
    world.Step(frame);
  }
}

}  // namespace LevelTrials
