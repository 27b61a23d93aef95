#pragma once
#include <optional>

#include "board/grid/BoardCell.h"
#include "foundation/enums/GameTypes.h"

class BoardManager;

// The board's side of a super power: selecting it, aiming it, firing it and paying for it.
class SuperPowerSelection : public Tracked {
 public:
  explicit SuperPowerSelection(BoardManager& board) : _board(board) {}

  void Reset() { _forcedSelectionSuperPowerType.reset(); }

  // Returns whether the board accepts the selection now.
  bool SuperPowerSelected(SuperPowerType superPowerType);
  void SuperPowerDeSelected();
  // For tutorials: no link can be made and no other super power selected until this one is.
  void ForceOnlySuperPowerSelection(SuperPowerType type) { _forcedSelectionSuperPowerType = type; }
  bool IsSelectionForced() const { return _forcedSelectionSuperPowerType.has_value(); }
  static bool CanExitSuperPowerSelection();
  bool CanCloseSuperPowerPanel() const;

  // Dragging from a target off the board leaves the selection.
  void CheckAndDisableSuperPowerUsageOnMouseDown(Vec2 mousePosition);
  void ResetSuperPowerSelection(bool isMouseOnBoard, bool isCalledFromUnfocus);
  // The target is the one piece of the link, or else the selected cell.
  void FinishLinkForSuperPower(const std::vector<Ref<Piece>>& linkStack, const Ref<BoardCell>& selectedCell,
                               bool isInTutorialBeforeLink);
  // Nothing is spent on a target that cannot take the damage, or in a tutorial.
  void UseSuperPowerWithSelectedSuperPower(Vec2Int location, bool isInTutorialBeforeLink);

  static bool CanDamageSelectedRow(Vec2Int location);
  static bool CanDamageSelectedColumn(int columnIndex);

 private:
  BoardManager& _board;
  std::optional<SuperPowerType> _forcedSelectionSuperPowerType;
};
