/*
 * Works out which further cells a propeller's projectile affects around its target, and what a
 * whole row or column is worth as a target. Both read the columns of the current BoardManager, so
 * it must exist. Columns may differ in length, which is why walks along a row check each column's
 * cell count first.
 */
#include "board/specials/PropellerUtils.h"

#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardScans.h"
#include "board/items/Cell.h"
#include "board/play/BoardManager.h"
#include "board/specials/BoardCellExplosionMeta.h"
#include "foundation/config/RemoteConfigs.h"

namespace {

const auto& Columns() { return BoardManager::Instance()->columnManagers; }

// Leaves out the centre and columns that are too short: for y = 7, a column of 7 cells ends at
// index 6 and is skipped.
void AddRow(const BoardCell& center, BoardCells& cells) {
  for (const auto& column : Columns())
    if (column->ColumnIndex() != center.Location().x && center.Location().y < column->BoardCellCount())
      cells.emplace_back(column->GetBoardCell(center.Location().y));
}

// The x of the centre is used directly as the column index, so it must lie on the board.
void AddColumn(const BoardCell& center, BoardCells& cells) {
  const ColumnManager& column = *Columns()[static_cast<std::size_t>(center.Location().x)];
  for (int y = 0; y < column.BoardCellCount(); ++y)
    if (y != center.Location().y) cells.emplace_back(column.GetBoardCell(y));
}

// Sums up what can be hit; an item that covers several cells counts once.
class PriorityTotal {
 public:
  // Compares the item with those already counted, and the first cell met supplies the value. An
  // item worth 5 that covers three cells of a row adds 5, not 15. Cells without an item are added
  // each time.
  void Add(BoardCell& cell) {
    const Cell* item = cell.Cell.Get();
    for (const Cell* counted : _items)
      if (item && !item->CanTakeDamageOtherCellAtSameTime(counted)) return;
    if (item) _items.push_back(item);
    Value += cell.GetPriorityValue();
  }
  int Value = 0;

 private:
  std::vector<const Cell*> _items;
};

}  // namespace

BoardCells PropellerUtils::GetPropellerInDirectlyEffectedBoardCells(const BoardCell& boardCell,
                                                                    ProjectileEffectType projectileEffectType) {
  BoardCells cells;
  switch (projectileEffectType) {
    // The target itself is not part of the result, so a single hit gives an empty list.
    case ProjectileEffectType::Single: break;
    case ProjectileEffectType::Neighbour: return BoardUtils::GetNeighbors4D(boardCell);
    case ProjectileEffectType::Horizontal: AddRow(boardCell, cells); break;
    case ProjectileEffectType::Vertical: AddColumn(boardCell, cells); break;
    // No cell appears twice, because row and column cross only at the centre and both leave it
    // out.
    case ProjectileEffectType::HorizontalAndVertical:
      AddRow(boardCell, cells);
      AddColumn(boardCell, cells);
      break;
    case ProjectileEffectType::BombSquare:
      for (const auto& hit : BoardUtils::GetBombBoardCellExplosionMetas(boardCell.Location(),
                                                                        RemoteConfigs::BombExplosionNerfActive ? 1 : 2))
        cells.push_back(hit.BoardCell);
      break;
  }
  return cells;
}

int PropellerUtils::GetRowTotalPropellerPriorityValue(int row) {
  PriorityTotal total;
  for (const auto& column : Columns())
    if (row < column->BoardCellCount()) total.Add(column->GetBoardCell(row));
  return total.Value;
}

int PropellerUtils::GetColumnTotalPropellerPriorityValue(int column) {
  PriorityTotal total;
  const ColumnManager& cells = *Columns()[static_cast<std::size_t>(column)];
  for (int y = cells.BoardCellCount() - 1; y >= 0; --y) total.Add(cells.GetBoardCell(y));
  return total.Value;
}
