#pragma once
#include <vector>

#include "foundation/Names.h"

class BoardCell;
class BoardManager;

// Lets everything fall that can, and fills the columns from above.
class BoardGravity {
 public:
  explicit BoardGravity(BoardManager& board) : _board(board) {}

  // In a state in which nothing may fall, the shift is postponed until the player's turn.
  void Shift();
  // Shifts in the middle of another operation, such as a teleport. The check whether the board has settled follows
  // later.
  void ShiftInPassing();
  void CancelShift();
  void FillExtras();
  void UpdateAllColumns();  // each frame

  bool IsShiftPostponed = false;
  void Reset(std::size_t columns);

 private:
  bool RunPasses();
  void RunPass();
  void ShiftRow(int row);
  void ShiftCell(BoardCell& boardCell);
  void RaiseShiftCount(int column, int other);

  BoardManager& _board;
  std::vector<int> _shiftCellCounts;  // by column: how many pieces have begun to fall in this pass
  bool _isPassing = false, _isPassRequested = false, _isSettleCheckPending = false;
};
