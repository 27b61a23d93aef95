#pragma once

class BoardCell;
class Cell;

// Error reports for inconsistent bookkeeping on the board.
namespace BoardReports {

void MultiplePlacement(const BoardCell& taken, const Cell& item);
void FreedTooOften(const BoardCell& boardCell);
void MissingMeta(const BoardCell& boardCell);

}  // namespace BoardReports
