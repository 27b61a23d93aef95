#include "board/link/NearbyDamage.h"

#include "board/grid/BoardGeometry.h"
#include "board/grid/LinkRules.h"
#include "board/items/Cell.h"
#include "board/items/ItemMeta.h"
#include "board/play/BoardManager.h"

void NearbyDamage::ChangeLatestLinkNearbyDamageType(PieceType pieceType) {
  _latestLinkNearbyDamageType = BoardUtils::GetNearbyDamageTypeFromPieceType(pieceType);
}

BoardCells NearbyDamage::GetNearbyBoardCells(Vec2Int location) {
  BoardCells cells;
  for (const Direction direction : {Direction::Left, Direction::Down, Direction::Top, Direction::Right})
    if (BoardCell* cell = BoardUtils::TryGetBoardCellFromDirection(location, direction); cell && cell->IsActive())
      cells.emplace_back(cell);
  return cells;
}

BoardCells NearbyDamage::FindAndOccupyBoardCellsTakingNearbyDamage(Vec2Int location, int turnId, bool isShiftNeeded) {
  BoardCells cells = GetNearbyBoardCells(location);
  std::erase_if(cells, [this](const Ref<BoardCell>& cell) {
    const Cell* item = cell->Cell.Get();
    return !item || !item->ItemMeta || !LiesWithin(_latestLinkNearbyDamageType, item->ItemMeta->acceptableDamageType);
  });
  for (const auto& cell : cells) cell->OccupyBoardCell(turnId);
  if (isShiftNeeded) _board.Shift();
  _occupiedBoardCellsByNearbyDamaged.insert(_occupiedBoardCellsByNearbyDamaged.end(), cells.begin(), cells.end());
  return cells;
}

void NearbyDamage::OnPieceDamagedByLink(Vec2Int location, int damageId) {
  const auto ofLink = _typesOfLinks.find(damageId);
  const DamageType type = ofLink != _typesOfLinks.end() ? ofLink->second : _latestLinkNearbyDamageType;
  for (const auto& cell : GetNearbyBoardCells(location)) {
    const auto onHit = [this, hit = cell.Get()] {
      Release(*hit);
      _board.Shift();
    };
    _board.columnManagers[static_cast<std::size_t>(cell->Location().x)]->TakeDamage(
        type, cell->Location().y, Action<bool>(cell.Get(), onHit), damageId);
  }
}

void NearbyDamage::Release(const BoardCell& boardCell) {
  auto& occupied = _occupiedBoardCellsByNearbyDamaged;
  const auto found = std::find(occupied.rbegin(), occupied.rend(), &boardCell);
  if (found == occupied.rend()) return;
  const Ref<BoardCell> cell = *found;
  occupied.erase(std::next(found).base());
  cell->FreeBoardCell();
}

void NearbyDamage::Reset() {
  _typesOfLinks.clear();
  _occupiedBoardCellsByNearbyDamaged.clear();
}
