#pragma once

class BoardCell;
class Cell;

// What the board tells when its bookkeeping does not add up.
namespace BoardReports {

void MultiplePlacement(const BoardCell& taken, const Cell& item);
void FreedTooOften(const BoardCell& boardCell);
void MissingMeta(const BoardCell& boardCell);

}  // namespace BoardReports
