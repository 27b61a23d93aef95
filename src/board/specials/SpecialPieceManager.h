#pragma once
#include <vector>

#include "board/pieces/Piece.h"

// Fires special pieces, alone or with those that touch them. They have no effect yet but to go.
class SpecialPieceManager {
 public:
  // Gives whether the piece is fired alone. A damage id of -1 takes a new one.
  static bool Activate(Piece& piece, bool shouldCheckNeighbours, bool shouldUseTapDamage, int turnId, int damageId);
  // A link of special pieces: one combination, where the last one stands.
  static void ActivateWithSpecificList(Piece& centerPiece, const std::vector<Ref<Piece>>& otherPieces, int turnId);
};
