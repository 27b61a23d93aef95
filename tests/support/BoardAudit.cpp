/*
 * Checks that the board's cells and pieces agree with each other, from both sides: a cell's item
 * must be live and cover the cell, and a piece under the element container must be the item of the
 * cell it names. The constructor hooks Check to the signal for stabilized columns, so mismatches
 * show up as test failures at that moment.
 */
#include "support/BoardAudit.h"

#include <gtest/gtest.h>

#include "board/items/Shield.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "foundation/signals/BoardSignals.h"

namespace {

std::string At(Vec2Int location) { return Format("cell ({}, {})", location.x, location.y); }

// An item of size 2x2 at (3, 4) covers x 3 to 4 and y 4 to 5. For (5, 4) inside.x is 2, which is
// no longer below the size.
bool Covers(const Cell& item, Vec2Int location) {
  const Vec2Int inside = location - item.Location, size = item.ItemSize();
  return inside.x >= 0 && inside.y >= 0 && inside.x < size.x && inside.y < size.y;
}

void CheckCell(const BoardCell& cell) {
  SCOPED_TRACE(At(cell.Location()));
  EXPECT_EQ(cell.OccupiedCount, cell.Cell ? 1 : 0);
  EXPECT_TRUE(cell.Cell || !cell.IsTargetedFromCell);
  for (const auto& shield : cell.Shields) EXPECT_TRUE(shield && !shield->IsInPool);
  if (!cell.Cell) return;
  EXPECT_FALSE(cell.Cell->IsInPool);
  EXPECT_TRUE(Covers(*cell.Cell, cell.Location()));
  EXPECT_TRUE(cell.Cell->CurrentBoardCell);
}

void CheckPiece(const Piece& piece) {
  SCOPED_TRACE(piece.GetObject().Name());
  const Ref<BoardCell> cell = piece.CurrentBoardCell;
  // Leaves only this function on failure, so the null cell is not used and the other pieces are
  // still checked.
  ASSERT_TRUE(cell) << "lies in no cell";
  EXPECT_EQ(cell->Cell, &piece) << At(cell->Location()) << " does not know it";
}

}  // namespace

BoardAudit::BoardAudit() { Signals::Get<AllColumnsAreStabilized>().AddListener(this, &BoardAudit::Check); }

void BoardAudit::Check() {
  ++_count;
  const BoardManager& board = *BoardManager::Instance();
  if (board.BoardState == BoardState::Shuffle) return;  // a late timer asks while the pieces change their cells
  EXPECT_TRUE(board.TurnIdDict.empty());
  for (const auto& column : board.columnManagers)
    for (const auto& cell : column->BoardCells()) CheckCell(*cell);
  if (board.boardElementContainer)
    for (const Piece* piece : board.boardElementContainer->GetAllInChildren<Piece>()) CheckPiece(*piece);
}
