/*
 * Drives the level from OnFrame, which looks at the board state once per frame and either makes a
 * move, ends the run or waits. Start saves the debug flags it changes and begins the first run;
 * FinishRun notes the moves and begins the next run or calls Stop. Stop logs the results, while
 * leaving the level ends everything without a log. Both ways go through Deactivate, which puts the
 * flags and the speed back.
 */
#include "app/debug/ApsManager.h"

#include "app/debug/DebugOptions.h"
#include "app/debug/autoplay/Strategies.h"
#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardSettings.h"
#include "board/level/LevelManager.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "engine/device/DebugOption.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/utils/DisplayTexts.h"

ENGINE_COMPONENT(ApsManager);

using Engine::DebugOption;

namespace {

void StartAutomaticPlayer(const std::string& runs) {
  constexpr int mostRuns = 1000;
  // No text means one run. Text that is not a number becomes 0, which the check below refuses
  // together with 1001 and above.
  const int count = runs.empty() ? 1 : Engine::ParseNumber(runs).value_or(0);
  if (count < 1 || count > mostRuns) throw std::runtime_error(Format("takes a whole number from 1 to {}", mostRuns));
  DebugOptions::RequireMenuOrLevel();
  if (LevelManager::Instance()->CurrentLevel()->IsConnectItems())
    throw std::runtime_error("the automatic player cannot play connect-items levels");
  ApsManager::Instance()->Start(count);
}

constexpr const char* ApsGroup = "Robot player";
const DebugOption apsOptions[] = {
    DebugOption::Command(ApsGroup, "robot", "[RUNS]", StartAutomaticPlayer),
    DebugOption::Button(ApsGroup, "robot-stop", [] { ApsManager::Instance()->Stop(); }),
    DebugOption::Real(ApsGroup, "robot-speed", 0.5f, 20, 0.5f, ApsManager::timeScale),
    DebugOption::Switch(ApsGroup, "robot-follows-hints", ApsManager::followsHints),
    DebugOption::Switch(ApsGroup, "robot-own-streak", ApsManager::overrideWinStreakData),
    DebugOption::Number(
        ApsGroup, "robot-streak", 0, 99, [] { return ApsManager::winStreakCount; },
        [](int count) { ApsManager::winStreakCount = count; }),
    DebugOption::Switch(ApsGroup, "robot-own-boosters", ApsManager::overrideBoosters),
    DebugOption::Switch(ApsGroup, "robot-rocket", ApsManager::boosters[0]),
    DebugOption::Switch(ApsGroup, "robot-bomb", ApsManager::boosters[1]),
    DebugOption::Switch(ApsGroup, "robot-blaster", ApsManager::boosters[2]),
};

}  // namespace

void ApsManager::Start(int runCount) {
  // Ends a session that is still going, so that its saved flags are put back first. Otherwise the
  // exchanges below would save the robot's own true values as the player's.
  Deactivate();
  isActive = true;
  _wasTesterModeActive = std::exchange(BoardSettings::IsTesterModeActive, true);
  _wasReplayingSameLevel = std::exchange(DebugOptions::replaySameLevel, true);
  _levelId = LevelManager::Instance()->CurrentLevel()->id;
  _runCount = runCount;
  _movesOfRuns.clear();
  StartRun();
}

void ApsManager::StartRun() {
  _moves = 0;
  DebugOptions::StartLevel(_levelId);
}

void ApsManager::OnFrame() {
  // While the panel is open the game is paused with a time scale of 0, and setting the scale
  // further down would undo that pause.
  if (!isActive || _runCount == 0 || DebugOptions::IsOpen) return;
  if (GameStatus::CurrentGameState != GameState::Gameplay) return Deactivate();  // the level was left
  // Set again in each frame, so a new robot-speed counts at once.
  Time::SetScale(timeScale);
  const BoardState state = BoardManager::Instance()->BoardState;
  const bool isPlayersTurn = state == BoardState::UserControl;
  // The move limit is checked only on the player's turn, so the last move can still play out and
  // win. A run that is given up is noted with 200 moves.
  if (state == BoardState::GameSuccess || state == BoardState::OutOfMove || (isPlayersTurn && _moves == MostMoves))
    FinishRun();
  else if (isPlayersTurn)
    MakeMove();
}

void ApsManager::MakeMove() {
  constexpr int longestLink = 8;
  const Strategies::Move move = followsHints ? Strategies::FirstHint() : Strategies::ForTheMissions(longestLink)();
  ++_moves;  // also without a move, so that a stuck board ends the run
  if (move.empty()) return;
  // The signal carries no arguments, so the link is handed over in this list, which must be
  // complete before the dispatch.
  CurrentMoveLinkStack.clear();
  for (const Vec2Int location : move) {
    Piece& piece = *BoardUtils::TryGetBoardCellFromLocation(location)->Piece();
    piece.UpdatePieceState(PieceState::Linking);
    CurrentMoveLinkStack.emplace_back(piece);
  }
  Signals::Get<RequestFinishLink>().Dispatch();
  CurrentMoveLinkStack.clear();
}

void ApsManager::FinishRun() {
  _movesOfRuns.push_back(_moves);
  // With three runs asked for, the first and second call start another run and the third stops.
  std::ssize(_movesOfRuns) < _runCount ? StartRun() : Stop();
}

void ApsManager::Stop() {
  if (!isActive) return;
  // Comes before StartLevel so that the player's level starts with the player's own flags and at
  // normal speed. The level id and the noted moves survive it and are used below.
  Deactivate();
  DebugOptions::StartLevel(_levelId);
  const Level& level = *LevelManager::Instance()->CurrentLevel();
  std::string moves;
  for (const int count : _movesOfRuns) moves += Format(" {}", count);
  // A run counts as won when it stayed within the level's own limit: with a limit of 25, runs of
  // 20, 25 and 31 moves give 2 of 3.
  const auto wins = std::count_if(_movesOfRuns.begin(), _movesOfRuns.end(),
                                  [&level](int count) { return count <= level.maxMoveCount; });
  Log::Info("Automatic player on {} ({}): {} of {} runs within {} moves. Moves:{}", _levelId,
            Game::Common::ToDisplayString(level.difficulty), wins, _movesOfRuns.size(), level.maxMoveCount, moves);
}

void ApsManager::Deactivate() {
  // Setting the count to 0 makes a second call do nothing, so OnDestroyed after Stop cannot write
  // old flags over newer ones.
  if (std::exchange(_runCount, 0) == 0) return;
  isActive = false;
  BoardSettings::IsTesterModeActive = _wasTesterModeActive;
  DebugOptions::replaySameLevel = _wasReplayingSameLevel;
  if (DebugOptions::IsOpen) Engine::DebugPanel::Current().SetOpen(false);  // closing it would restore the high speed
  Time::SetScale(1);
}

void ApsManager::OnDestroyed() {
  // The flags are static and outlive this object, so they have to be put back here.
  Deactivate();
  Singleton::OnDestroyed();
}
