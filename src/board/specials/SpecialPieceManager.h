#pragma once
#include "board/pieces/Piece.h"

// Fires special pieces, alone or with those that touch them. They have no effect yet.
class SpecialPieceManager {
 public:
  // Gives whether the piece is fired alone. A damage id of -1 takes a new one.
  static bool Activate(Piece& piece, bool /*shouldCheckNeighbours*/, bool /*shouldUseTapDamage*/, int /*turnId*/,
                       int /*damageId*/) {
    piece.FinishPieceTypeChangeTween(PieceChangeAnimInterruptType::Explode);
    return true;
  }
};
