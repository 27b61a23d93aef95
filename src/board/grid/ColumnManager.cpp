/*
 * Builds one column of the board as a stack of cells indexed by row, with the visible cells at the
 * bottom and spare ones above, where new pieces appear. FillFromTop works out how many visible
 * cells are free and spawns pieces upwards from the first free spare row. What does not fit is
 * remembered in _isSpawnOwed, and SpawnWhatIsOwed tries again once the top cell is empty. A piece
 * that was chosen but found no room stays in _nextPiece between these calls.
 */
#include "board/grid/ColumnManager.h"

#include <cmath>

#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardSettings.h"
#include "board/items/PieceMeta.h"
#include "board/level/LevelManager.h"
#include "board/obstacles/Obstacle.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "board/pool/PoolManager.h"

// Appends to _boardCells, so the column must be empty first; otherwise the index of a cell would
// no longer be its row.
void ColumnManager::CreateBoardCells(int columnIndex, const Level& level) {
  _columnIndex = columnIndex;
  _boardCellCount = BoardUtils::GetTopCellYLocationOnColumn(columnIndex) + 1;
  // Rounded up: with 9 visible cells and a percentage of 0.5, 4.5 becomes 5 spare cells.
  _extraCellCount =
      static_cast<int>(std::ceil(BoardSettings::ExtraPiecePercentage * static_cast<float>(_boardCellCount)));
  _hasOutPointNavigation = false;
  for (int row = 0; row <= TopRow(); ++row) {
    std::shared_ptr<BoardCellMeta> meta;
    if (row < _boardCellCount) {
      meta = level.GetBoardCellMeta(columnIndex, row);
    } else {
      // The level is asked only about visible cells; a spare cell gets blank data with just its
      // location.
      meta = std::make_shared<BoardCellMeta>();
      meta->location = {columnIndex, row};
    }
    _hasOutPointNavigation = _hasOutPointNavigation || meta->HasOutPointNavigationItem();
    _boardCells.push_back(std::make_unique<BoardCell>());
    _boardCells.back()->CreateBoardCell(std::move(meta));
  }
  _movingPieces.reserve(_boardCells.size());
}

void ColumnManager::Init() {
  for (const auto& cell : _boardCells) cell->Init();
}

void ColumnManager::ResetColumnManager() {
  for (const auto& cell : _boardCells) cell->ResetBoardCell();
  _boardCells.clear();
  _boardCellCount = _extraCellCount = 0;
  _movingPieces.clear();
  _hasOutPointNavigation = false;
}

// Looks at visible cells only, so pieces waiting above the board do not count as unrest.
bool ColumnManager::AreBoardCellsStabilized() const {
  for (int row = 0; row < _boardCellCount; ++row)
    if (!GetBoardCell(row).IsStabilized()) return false;
  return true;
}

int ColumnManager::GetPossibleEmptyBoardCellCount() const {
  int top = 0;
  // The highest occupied cell decides. If a 1x1 piece rests in row 5 of 9 visible rows, top is 6
  // and the active cells among rows 6 to 8 are counted.
  for (int row = TopRow(); row >= 0; --row) {
    const BoardCell& cell = GetBoardCell(row);
    if (!cell.Cell) continue;
    if (const Piece* piece = cell.Piece()) {
      // A moving piece counts where it will land, so the room that its fall opens is already
      // included.
      const bool isMoving = piece->PieceState == PieceState::Moving && piece->TargetBoardCell;
      top = (isMoving ? piece->TargetBoardCell->Location() : piece->Location).y + piece->ItemSize().y;
    } else if (const Obstacle* obstacle = cell.Obstacle()) {
      top = obstacle->Location.y + obstacle->CustomSize.y;
    }
    break;
  }
  int count = 0;
  for (int row = top; row < _boardCellCount; ++row) count += GetBoardCell(row).IsActive();
  return count;
}

// Can return TopRow() + 1 when the top cell is taken, so a caller has to check the range.
int ColumnManager::GetLastEmptyBoardCellIndex() const {
  for (int row = TopRow(); row >= _boardCellCount; --row)
    if (GetBoardCell(row).Cell) return row + 1;
  return _boardCellCount;
}

bool ColumnManager::SpawnPieceToBoardCell(int row) {
  if (GetBoardCell(row).Cell) return false;
  if (!_nextPiece) _nextPiece = LevelManager::Instance()->GetNextPieceMeta(_columnIndex, _nextPieceHealth);
  if (!_nextPiece) return false;
  // A wide piece starts above everything in its columns. Without room it is queued, because the level has already
  // counted it.
  const Vec2Int size = _nextPiece->size;
  if (size.x > 1)
    for (int x = _columnIndex; x < std::min(_columnIndex + size.x, BoardUtils::GetColumnCount()); ++x)
      row = std::max(row, BoardUtils::GetColumns()[static_cast<std::size_t>(x)]->GetLastEmptyBoardCellIndex());
  // The range check comes first, because the row may have been raised past the top and
  // GetBoardCell would throw.
  if (row > TopRow() || !GetBoardCell(row).HasRoomFor(size)) return false;

  Piece& piece = PoolManager::GetPiece(*_nextPiece);
  // The exchange empties _nextPiece, so the next spawn asks the level for a new piece.
  piece.Initialize(std::exchange(_nextPiece, nullptr), GetBoardCell(row), false, _nextPieceHealth);
  piece.SetTargetBoardCell(GetBoardCell(row));
  return true;
}

bool ColumnManager::FillFromTop() {
  const int first = GetLastEmptyBoardCellIndex();
  const int end = first + GetPossibleEmptyBoardCellCount();
  int row = first;
  while (row < end && row <= TopRow() && SpawnPieceToBoardCell(row)) ++row;
  // With first 9, 3 free cells and TopRow() 10, rows 9 and 10 are filled and row 11 is still owed.
  // If the level has no piece to give, nothing is owed.
  _isSpawnOwed = row < end && (row > TopRow() || _nextPiece);
  return row > first;
}

void ColumnManager::SpawnWhatIsOwed() {
  if (_isSpawnOwed && !GetBoardCell(TopRow()).Cell && FillFromTop()) BoardManager::Instance()->Gravity.ShiftInPassing();
}

void ColumnManager::CallPiecesToFreeExits() {
  if (!_hasOutPointNavigation) return;
  for (int row = 0; row < _boardCellCount; ++row) GetBoardCell(row).CheckForTeleportOutOnFreeBoardCell();
}

int ColumnManager::GetLowestActiveBoardCellIndex() const {
  for (int row = 0; row < _boardCellCount; ++row)
    if (GetBoardCell(row).IsActive()) return row;
  return 0;
}

::BoardCells ColumnManager::GetHighestPropellerPriorityBoardCellList() const {
  ::BoardCells best;
  int value = -1;
  for (int row = 0; row < _boardCellCount; ++row) {
    BoardCell& cell = GetBoardCell(row);
    if (!cell.IsActive()) continue;
    // Cells with equal priority are kept together: priorities 0, 3, 3, 1 from the bottom give rows
    // 1 and 2. Starting from -1 lets a priority of 0 count.
    const int priority = cell.GetPriorityValue();
    if (priority > value) best.clear();
    if (priority >= value) best.emplace_back(cell);
    value = std::max(value, priority);
  }
  return best;
}

::BoardCells ColumnManager::GetSpecialPiecesBoardCells() const {
  ::BoardCells cells;
  for (int row = 0; row < _boardCellCount; ++row)
    if (const Piece* piece = GetBoardCell(row).Piece(); piece && piece->IsSpecial)
      cells.emplace_back(GetBoardCell(row));
  return cells;
}
