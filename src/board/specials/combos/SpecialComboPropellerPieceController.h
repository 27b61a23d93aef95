#pragma once
#include "board/specials/combos/SpecialComboPieceController.h"
#include "board/specials/propeller/PropellerAnimationType.h"

// The base of the combos in which a propeller carries the other piece; the animation type says which piece that is.
class SpecialComboPropellerPieceController : public SpecialComboPieceController {
 public:
  using SpecialComboPieceController::Activate;
  void Activate(Vec2Int location, const Pieces& otherPieces, PropellerAnimationType propellerAnimationType, int turnId,
                int damageId);

 protected:
  virtual void OnActivate(const ComboPtr& combo, PropellerAnimationType propellerAnimationType) = 0;
  // These combos need the animation type, so the other ways to start one do nothing.
  void OnActivate(const ComboPtr&) override {}
  void OnActivate(BoardCell&, const BoardCellExplosionMetas&, int, int) override {}
};

// A propeller carries a rocket or a bomb to its target. Two propellers launch a wave of projectiles.
class PropellerWithOtherSpecialPieceController : public SpecialComboPropellerPieceController {
 public:
  BoardCellExplosionMetas GetBoardCellExplosionMetas(Vec2Int location) override;  // the take-off hits

 protected:
  using SpecialComboPropellerPieceController::OnActivate;
  void OnActivate(const ComboPtr& combo, PropellerAnimationType propellerAnimationType) override;

 private:
  static void TakeOff(const ComboPtr& combo, PropellerAnimationType type);
  static void PropellerWithOthers(BoardCell& explodingBoardCell, PropellerAnimationType type, int turnId);
  // Returns the delay before the take-off hits.
  static float PropellerWithPropeller(BoardCell& explodingBoardCell, int turnId);
};
