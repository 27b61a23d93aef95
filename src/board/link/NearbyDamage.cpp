/*
 * Finds the cells beside linked pieces that accept the link's damage type, reserves them for the
 * turn, and later hits the neighbours and lets them go. The type is set first and then stored
 * under the link's damage id, so late hits still find their own type after another link has
 * changed the latest one.
 */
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
  // Drops cells without an item, and items whose accepted types do not cover the link's type.
  std::erase_if(cells, [this](const Ref<BoardCell>& cell) {
    const Cell* item = cell->Cell.Get();
    return !item || !item->ItemMeta || !LiesWithin(_latestLinkNearbyDamageType, item->ItemMeta->acceptableDamageType);
  });
  for (const auto& cell : cells) {
    cell->OccupyBoardCell(turnId);
    _occupiedBoardCellsByNearbyDamaged.emplace_back(cell, turnId);
  }
  if (isShiftNeeded) _board.Shift();
  return cells;
}

void NearbyDamage::OnPieceDamagedByLink(Vec2Int location, int damageId, int turnId) {
  // An id that BeginLink never stored falls back to the latest type.
  const auto ofLink = _typesOfLinks.find(damageId);
  const DamageType type = ofLink != _typesOfLinks.end() ? ofLink->second : _latestLinkNearbyDamageType;
  // Hits all active neighbours, reserved or not; Release ignores those without a reservation.
  for (const auto& cell : GetNearbyBoardCells(location)) {
    const auto onHit = [this, cell, turnId] {
      Release({cell, turnId});
      _board.Shift();
    };
    cell->Hit(type, turnId, damageId, Action<bool>(cell.Get(), onHit));
  }
}

// Removes one matching entry at a time. A box beside two pieces of a link is reserved twice, and
// each hit gives back one reservation.
void NearbyDamage::Release(const Reservation& reservation) {
  auto& occupied = _occupiedBoardCellsByNearbyDamaged;
  const auto found = std::find(occupied.begin(), occupied.end(), reservation);
  if (found == occupied.end()) return;
  occupied.erase(found);
  reservation.first->FreeBoardCellForTurn(reservation.second);
}

void NearbyDamage::Reset() {
  _typesOfLinks.clear();
  _occupiedBoardCellsByNearbyDamaged.clear();
}
