/*
 * Makes pieces fall in passes and refills the columns from above. Shift and ShiftInPassing both go
 * through RunPasses, which refuses or postpones a request by board state and folds requests made
 * during a pass into one more pass. A pass cancels the running shift, walks the rows upwards and
 * then fills from the top. UpdateAllColumns advances the columns each frame and makes the settle
 * check that either entry has left pending. Reset must size the counts to the number of columns
 * before the first pass.
 */
#include "board/play/BoardGravity.h"

#include "board/level/LevelErrorPrefix.h"
#include "board/level/LevelManager.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"

void BoardGravity::Reset(std::size_t columns) {
  _shiftCellCounts.assign(columns, 0);
  IsShiftPostponed = _isSettleCheckPending = false;
}

void BoardGravity::Shift() {
  if (!RunPasses()) return;
  // In the level-end sequence the check waits for the next update. It is needed when an effect outlasts the last
  // special piece and nothing falls afterwards.
  _isSettleCheckPending = _board.BoardState == BoardState::MissionCompletedPieceConversion;
  if (!_isSettleCheckPending) _board.CheckForAllColumnsStabilization();
}

void BoardGravity::ShiftInPassing() {
  if (RunPasses()) _isSettleCheckPending = true;
}

// Returns false when the passes were refused or postponed.
bool BoardGravity::RunPasses() {
  const Ref<Level> level = LevelManager::Instance()->CurrentLevel();
  if (!level || level->IsConnectItems()) return false;
  if (_board.BoardState == BoardState::Shuffle) {
    Log::Error("{0} Invalid Shifting request! BoardState is Shuffle! , RemainingMoveCount : {1}",
               Game::Common::Utils::GetLevelInfoForErrorLogging(), level->RemainingMoveCount());
    return false;
  }
  // Once the level end has begun, pieces fall without a change of state, so the transition is not
  // asked for.
  if (!LevelEnd::HasBegun(_board.BoardState) && !_board.States.CanBecome(BoardState::Shifting)) {
    IsShiftPostponed = true;
    return false;
  }
  // A teleporting piece requests a pass in the middle of another one; it runs after that one.
  _isPassRequested = true;
  // The nested caller gets false and so makes no settle check of its own; the loop of the outer
  // call picks up the flag and runs the extra pass.
  if (_isPassing) return false;
  // Clears _isPassing on every way out, exceptions included. If it stayed set, all later requests
  // would be turned away by the check above.
  struct Pass {
    bool& isRunning;
    ~Pass() { isRunning = false; }
  } pass{_isPassing = true};
  while (std::exchange(_isPassRequested, false)) RunPass();
  return true;
}

void BoardGravity::RunPass() {
  CancelShift();
  if (!LevelEnd::HasBegun(_board.BoardState)) _board.ChangeBoardState(BoardState::Shifting);
  std::fill(_shiftCellCounts.begin(), _shiftCellCounts.end(), 0);
  int rows = 0;
  for (const auto& column : _board.columnManagers) rows = std::max(rows, static_cast<int>(column->BoardCells().size()));
  // Row 0 is the bottom and cannot fall. Going upwards means that a column's count already
  // includes the pieces lower down when a higher one is shifted.
  for (int row = 1; row < rows; ++row) ShiftRow(row);
  for (const auto& column : _board.columnManagers) column->CallPiecesToFreeExits();
  FillExtras();
}

void BoardGravity::ShiftRow(int row) {
  const auto& columns = _board.columnManagers;
  for (std::size_t x = columns.size(); x-- > 0;)
    if (row < static_cast<int>(columns[x]->BoardCells().size())) ShiftCell(columns[x]->GetBoardCell(row));
}

void BoardGravity::ShiftCell(BoardCell& boardCell) {
  Piece* piece = boardCell.Piece();
  if (!piece || _board.End.IsFixed(*piece)) return;
  const int column = boardCell.Location().x;
  if (!boardCell.CanBeShiftedDown()) {
    piece->ResetMoveTweenTime();
  } else if (!boardCell.IsPivotCell()) {
    // Only the pivot cell shifts a big piece. Its other cells just bring their column's count up
    // to that of the pivot column.
    RaiseShiftCount(column, piece->Location.x);
  } else {
    // A wide piece takes the highest count among its columns. With 1 in the pivot column and 3 in
    // the next, count is 3 when Shift is called, and 4 afterwards if the piece begins to fall.
    for (int k = 1; k < piece->ItemSize().x; ++k) RaiseShiftCount(column, column + k);
    int& count = _shiftCellCounts[static_cast<std::size_t>(column)];
    if (_board.columnManagers[static_cast<std::size_t>(column)]->Shift(boardCell, count))
      ++count;
    else
      piece->ResetMoveTweenTime();
  }
}

void BoardGravity::RaiseShiftCount(int column, int other) {
  int& count = _shiftCellCounts[static_cast<std::size_t>(column)];
  count = std::max(count, _shiftCellCounts[static_cast<std::size_t>(other)]);
}

void BoardGravity::CancelShift() {
  const auto& columns = _board.columnManagers;
  for (std::size_t x = columns.size(); x-- > 0;) columns[x]->CancelShift();
}

void BoardGravity::FillExtras() {
  const auto& columns = _board.columnManagers;
  bool isAnySpawned = false;
  for (std::size_t x = columns.size(); x-- > 0;)
    if (!columns[x]->HasOutPointNavigation() && columns[x]->FillFromTop()) isAnySpawned = true;
  // Within a pass this only requests another one; called from outside, it starts one. The
  // repetition ends when no column spawns anything.
  if (isAnySpawned) Shift();
}

void BoardGravity::UpdateAllColumns() {
  const auto mayFall = [this] {
    return _board.BoardState == BoardState::Shifting || LevelEnd::HasBegun(_board.BoardState);
  };
  if (!mayFall()) return;
  for (const auto& column : _board.columnManagers) column->PrepareUpdate();
  for (const auto& column : _board.columnManagers)
    if (mayFall()) column->Update();  // a landing may settle the board and change its state
  const bool isFiring =
      _board.BoardState == BoardState::MissionCompletedPieceConversion && !_board.End.HasFiringEnded();
  // The exchange is evaluated first, so the flag is cleared even while special pieces are still
  // firing; the check is then dropped, not kept for the next frame.
  if (std::exchange(_isSettleCheckPending, false) && !isFiring) _board.CheckForAllColumnsStabilization();
}
