// The rules for which cells can be linked.
#include <cstdlib>

#include "board/grid/BoardCell.h"
#include "board/items/PieceMeta.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "foundation/config/RemoteConfigs.h"

bool BoardCell::IsOpenForLinks() const { return IsActive() && !HasAnyHidingShield(); }

// Diagonal steps count: from (2,3) the cell (3,4) is within reach and (4,3) is not. A hiding
// shield on either end blocks the step.
bool BoardCell::CanLinkStep(const BoardCell& to) const {
  const Vec2Int way = to.Location() - Location();
  return std::abs(way.x) <= 1 && std::abs(way.y) <= 1 && IsOpenForLinks() && to.IsOpenForLinks();
}

bool BoardCell::CanLinkAlike(const BoardCell& to) const {
  const ::Piece *piece = Piece(), *next = to.Piece();
  return piece && next && piece->GetPieceType() == next->GetPieceType() && piece->IsLinkable() && next->IsLinkable() &&
         CanLinkStep(to);
}

// An OccupiedCount of 1 stands for the piece alone, so a cell that an action has also reserved
// cannot join. Pieces that accept no damage type are left out as well.
bool BoardCell::CanBeAddedToLink() const {
  const ::Piece* piece = Piece();
  return piece && OccupiedCount == 1 && (RemoteConfigs::AreSpecialPiecesLinkable || !piece->IsSpecial) &&
         piece->IsLinkable() && piece->PieceMeta() && piece->PieceMeta()->acceptableDamageType != DamageType::None &&
         IsOpenForLinks();
}

// If the configuration allows it, two special pieces link whatever their types are; any other pair
// must be of the same type.
bool BoardCell::IsLinkable(const BoardCell& other) const {
  const ::Piece *piece = Piece(), *next = other.Piece();
  if (RemoteConfigs::AreSpecialPiecesLinkable && piece && next && piece->IsSpecial && next->IsSpecial)
    return CanLinkStep(other);
  return CanLinkAlike(other);
}

bool BoardCell::IsMergeableForBasicPiece(const BoardCell& other) const {
  if (!CanLinkAlike(other)) return false;
  const ::Piece& next = *other.Piece();
  return next.PieceState == PieceState::Stationary ||
         (next.PieceState == PieceState::Linking && BoardManager::Instance()->IsInBoardLinkControllerLinkStack(next));
}

// Relies on the order of PieceType: a value placed between Green and ColorBlasterPurple is
// included.
bool BoardCell::IsCellNotLinkingBasicOrSpecialPiece() const {
  const ::Piece* piece = Piece();
  return piece && piece->GetPieceType() >= PieceType::Green && piece->GetPieceType() <= PieceType::ColorBlasterPurple &&
         piece->PieceState != PieceState::Linking;
}
