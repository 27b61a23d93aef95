/*
 * Prepares the data on which the search in the header runs: one node for each board cell, found by
 * an index made of column and row. Nodes get their cell pointer through Add and their neighbours
 * when the search first needs them, and CellsOf turns a finished path back into cells.
 */
#include "board/hints/LinkEnumerator.h"

#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardSearches.h"

namespace Game::HintSystem {

LinkEnumerator::LinkEnumerator(bool forceRecalculateNeighbours, const BoardCells* controlGroup)
    : _rows(BoardUtils::GetRowCount()),
      _recalculatesNeighbours(forceRecalculateNeighbours),
      _nodes(static_cast<std::size_t>(_rows * BoardUtils::GetColumnCount()), {.IsAllowed = !controlGroup}) {
  // With a control group all nodes start out barred, and its own cells are then allowed one by
  // one.
  if (controlGroup)
    for (const auto& cell : *controlGroup) _nodes[Add(*cell)].IsAllowed = true;
}

int LinkEnumerator::Add(BoardCell& cell) {
  const int index = IndexOf(cell);
  _nodes.at(static_cast<std::size_t>(index)).Cell = &cell;
  return index;
}

void LinkEnumerator::ReadNeighbours(Node& node) {
  _freshNeighbours.clear();
  if (_recalculatesNeighbours) BoardUtils::GetSameBasicPieceTypeMergeableNeighbors(*node.Cell, _freshNeighbours);
  // Leaving -1 marks the node as read, even when it has no neighbours.
  node.NeighbourCount = 0;
  for (const auto& cell : _recalculatesNeighbours ? _freshNeighbours : node.Cell->NeighbourMergeablePiecesBoardCells)
    node.Neighbours.at(static_cast<std::size_t>(node.NeighbourCount++)) = static_cast<std::int16_t>(Add(*cell));
}

BoardCells LinkEnumerator::CellsOf(const Path& path) const {
  BoardCells cells;
  cells.reserve(path.size());
  for (const int index : path) cells.emplace_back(_nodes[index].Cell);
  return cells;
}

void LinkEnumerator::LogRunaway(int counter) {
  Log::Error("Possible Problem for HintUtils FindLongestLinkableBoardCellList : {}", counter);
}

}  // namespace Game::HintSystem
