// What falls when, and how the board knows that all is at rest.
#include "app/game/GameManager.h"
#include "board/effects/ParticleManager.h"
#include "board/grid/BoardGeometry.h"
#include "board/level/LevelManager.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "board/pool/PoolManager.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/utils/Texts.h"

namespace {

bool IsLevelEnd(BoardState state) {
  return state == BoardState::MissionCompleted || state == BoardState::MissionCompletedPieceConversion ||
         state == BoardState::GameSuccess;
}

}  // namespace

void BoardManager::Shift() {
  const Ref<Level> level = LevelManager::Instance()->CurrentLevel();
  if (!level || level->difficulty == Game::Level::LevelDifficulty::CI) return;
  if (BoardState == ::BoardState::Shuffle) {
    Log::Error("{0} Invalid Shifting request! BoardState is Shuffle! , RemainingMoveCount : {1}",
               Game::Common::Utils::GetLevelInfoForErrorLogging(), level->RemainingMoveCount());
    return;
  }
  // A piece that goes through a teleport asks for a pass in the middle of one; that follows it.
  _isShiftOwed = true;
  if (_isShifting) return;
  struct Pass {
    bool& isRunning;
    ~Pass() { isRunning = false; }
  } pass{_isShifting = true};
  while (std::exchange(_isShiftOwed, false)) RunShift();
  pass.isRunning = false;
  if (BoardState != ::BoardState::MissionCompletedPieceConversion) CheckForAllColumnsStabilization();
}

void BoardManager::RunShift() {
  CancelShift();
  if (!IsLevelEnd(BoardState)) ChangeBoardState(::BoardState::Shifting);
  _shiftCellCounts.assign(columnManagers.size(), 0);
  int rows = 0;
  for (const auto& column : columnManagers) rows = std::max(rows, static_cast<int>(column->BoardCells().size()));
  for (int row = 1; row < rows; ++row) ShiftRow(row);
  FillExtras();
}

void BoardManager::ShiftRow(int row) {
  for (std::size_t x = columnManagers.size(); x-- > 0;)
    if (row < static_cast<int>(columnManagers[x]->BoardCells().size())) ShiftCell(columnManagers[x]->GetBoardCell(row));
}

void BoardManager::ShiftCell(BoardCell& boardCell) {
  Piece* piece = boardCell.Piece();
  if (!piece) return;
  const int column = boardCell.Location().x;
  if (!boardCell.CanBeShiftedDown()) {
    piece->ResetMoveTweenTime();
  } else if (!boardCell.IsPivotCell()) {
    RaiseShiftCount(column, piece->Location.x);
  } else {
    for (int k = 1; k < piece->ItemSize().x; ++k) RaiseShiftCount(column, column + k);
    int& count = _shiftCellCounts[static_cast<std::size_t>(column)];
    if (columnManagers[static_cast<std::size_t>(column)]->Shift(boardCell, count))
      ++count;
    else
      piece->ResetMoveTweenTime();
  }
}

void BoardManager::RaiseShiftCount(int column, int other) {
  int& count = _shiftCellCounts[static_cast<std::size_t>(column)];
  count = std::max(count, _shiftCellCounts[static_cast<std::size_t>(other)]);
}

void BoardManager::CancelShift() {
  for (std::size_t x = columnManagers.size(); x-- > 0;) columnManagers[x]->CancelShift();
}

void BoardManager::FillExtras() {
  bool isAnySpawned = false;
  for (std::size_t x = columnManagers.size(); x-- > 0;)
    if (!columnManagers[x]->HasOutPointNavigation() && columnManagers[x]->FillFromTop()) isAnySpawned = true;
  if (isAnySpawned) Shift();
}

void BoardManager::UpdateAllColumns() {
  if (!IsLevelEnd(BoardState) && BoardState != ::BoardState::Shifting) return;
  for (const auto& column : columnManagers) column->PrepareUpdate();
  for (const auto& column : columnManagers) column->Update();
}

void BoardManager::UpdateAllColumnsStabilizedState() {
  AreAllColumnsStabilized = !PoolManager::IsAnyPropellerAnimatorActive() && !PoolManager::IsAnyRocketActive() &&
                            !ParticleManager::IsAnyBombActive() && !PoolManager::IsAnyPropellerProjectileActive() &&
                            !PoolManager::IsAnyPropellerPropellerSpineActive() &&
                            _numberOfWaitingMissionPieceAtBottom <= 0 &&
                            std::all_of(columnManagers.begin(), columnManagers.end(),
                                        [](const auto& column) { return column->AreBoardCellsStabilized(); });
}

void BoardManager::CheckForAllColumnsStabilization() {
  if (GameManager::CurrentGameState != GameState::Gameplay) return;
  UpdateAllColumnsStabilizedState();
  if (!AreAllColumnsStabilized) return;
  Signals::Get<AllColumnsAreStabilized>().Dispatch();
  if (BoardState == ::BoardState::Shifting) ChangeBoardState(::BoardState::UserControl);
}
