#pragma once
#include "board/specials/SpecialPieceController.h"
#include "foundation/enums/ItemTypes.h"

// Knows who plays each special piece.
class SpecialPieceControllerFactory {
 public:
  static SpecialPieceController& GetController(PieceType specialPieceType);
};
