#pragma once
#include "board/grid/BoardCell.h"
#include "foundation/enums/GameTypes.h"

class BoardManager;

// The player has chosen a super power and looks for its target. None can be chosen yet.
class SuperPowerSelection : public Tracked {
 public:
  explicit SuperPowerSelection(BoardManager&) {}

  bool SuperPowerSelected(SuperPowerType /*superPowerType*/) { return false; }
  void SuperPowerDeSelected() {}
  bool IsSelectionForced() const { return false; }
  void Reset() {}
  void CheckAndDisableSuperPowerUsageOnMouseDown(Vec2 /*mousePosition*/) {}
  void ResetSuperPowerSelection(bool /*isMouseOnBoard*/, bool /*isCalledFromUnfocus*/) {}
  // The cell is the target where no piece could be linked.
  void FinishLinkForSuperPower(const std::vector<Ref<Piece>>& /*linkStack*/, const Ref<BoardCell>& /*selectedCell*/,
                               bool /*isInTutorialBeforeLink*/) {}
};
