#pragma once
#include "board/specials/SpecialPieceController.h"
#include "foundation/enums/ItemTypes.h"

class PropellerController;
class SpecialComboPieceController;
class SpecialComboPropellerPieceController;

// Hands out the one controller of each special piece and each combo.
class SpecialPieceControllerFactory {
 public:
  using ComboType = Game::SpecialPiece::SpecialComboPieceType;

  static SpecialPieceController& GetController(PieceType specialPieceType);
  // For all combos but those in which a propeller carries a rocket, a bomb or another propeller.
  static SpecialComboPieceController& GetController(ComboType specialComboPieceType);
  static SpecialComboPropellerPieceController& GetPropellerComboController(ComboType specialComboPieceType);
  static PropellerController& GetPropellerController();
};
