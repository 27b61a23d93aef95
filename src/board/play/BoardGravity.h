#pragma once
#include <vector>

#include "foundation/Names.h"

class BoardCell;
class BoardManager;

// Lets everything fall that can, and fills the columns from above.
class BoardGravity {
 public:
  explicit BoardGravity(BoardManager& board) : _board(board) {}

  // While nothing may fall this is owed until the player's turn.
  void Shift();
  // For what happens in the middle of something else, such as a teleport: whether the board is at rest is decided after
  // that.
  void ShiftInPassing();
  void CancelShift();
  void FillExtras();
  void UpdateAllColumns();  // each frame

  bool IsShiftOwed = false;
  void Reset(std::size_t columns);

 private:
  bool RunPasses();
  void RunPass();
  void ShiftRow(int row);
  void ShiftCell(BoardCell& boardCell);
  void RaiseShiftCount(int column, int other);

  BoardManager& _board;
  std::vector<int> _shiftCellCounts;  // by column: how many pieces have begun to fall in this pass
  bool _isPassing = false, _isPassOwed = false, _isDecisionOwed = false;
};
