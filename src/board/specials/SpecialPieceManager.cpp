#include "board/specials/SpecialPieceManager.h"

#include "board/play/BoardManager.h"

namespace {

void Hit(Piece& piece, DamageType damageType, int damageId) {
  BoardManager& board = *BoardManager::Instance();
  const Action<bool> onHit(&board, [&board] { board.Shift(); });
  board.columnManagers[static_cast<std::size_t>(piece.Location.x)]->TakeDamage(damageType, piece.Location.y, onHit,
                                                                               damageId);
}

}  // namespace

bool SpecialPieceManager::Activate(Piece& piece, bool, bool shouldUseTapDamage, int, int damageId) {
  piece.FinishPieceTypeChangeTween(PieceChangeAnimInterruptType::Explode);
  if (shouldUseTapDamage) Hit(piece, DamageType::Tap, damageId);
  return true;
}

void SpecialPieceManager::ActivateWithSpecificList(Piece& centerPiece, const std::vector<Ref<Piece>>& otherPieces,
                                                   int) {
  std::vector<Ref<Piece>> pieces = otherPieces;
  pieces.emplace_back(centerPiece);
  for (const auto& piece : pieces) {
    piece->UpdatePieceState(PieceState::Stationary);
    Hit(*piece, piece->IsSpecial ? DamageType::Tap : DamageType::Link, -1);
  }
}
