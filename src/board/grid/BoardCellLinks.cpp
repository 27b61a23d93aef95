// The rules for which cells can be linked.
#include <cstdlib>

#include "board/grid/BoardCell.h"
#include "board/items/PieceMeta.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "foundation/config/RemoteConfigs.h"

bool BoardCell::CanBeAddedToLink() const {
  const ::Piece* piece = Piece();
  return piece && OccupiedCount == 1 && (RemoteConfigs::AreSpecialPiecesLinkable || !piece->IsSpecial) &&
         piece->IsLinkable() && piece->PieceMeta() && piece->PieceMeta()->acceptableDamageType != DamageType::None &&
         !HasAnyHidingShield();
}

bool BoardCell::IsLinkable(const BoardCell& other) const {
  const Vec2Int apart = other.Location() - Location();
  const ::Piece *piece = Piece(), *next = other.Piece();
  if (std::abs(apart.x) > 1 || std::abs(apart.y) > 1 || !piece || !next) return false;
  if (RemoteConfigs::AreSpecialPiecesLinkable && piece->IsSpecial && next->IsSpecial) return true;
  return piece->IsLinkable() && next->IsLinkable() && piece->GetPieceType() == next->GetPieceType();
}

bool BoardCell::IsMergeableForBasicPiece(const BoardCell& other) const {
  const ::Piece *piece = Piece(), *next = other.Piece();
  if (!piece || !next || !next->IsLinkable() || piece->GetPieceType() != next->GetPieceType()) return false;
  if (HasAnyHidingShield() || other.HasAnyHidingShield()) return false;
  return next->PieceState == PieceState::Stationary ||
         (next->PieceState == PieceState::Linking && BoardManager::Instance()->IsInBoardLinkControllerLinkStack(*next));
}

bool BoardCell::AreBothHaveBasicSamePieces(const BoardCell* other) const {
  const ::Piece *piece = Piece(), *next = other ? other->Piece() : nullptr;
  return piece && next && next->PieceState != PieceState::InPool && piece->GetPieceType() == next->GetPieceType();
}

bool BoardCell::IsCellNotLinkingBasicOrSpecialPiece() const {
  const ::Piece* piece = Piece();
  return piece && piece->GetPieceType() >= PieceType::Green && piece->GetPieceType() <= PieceType::ColorBlasterPurple &&
         piece->PieceState != PieceState::Linking;
}
