#pragma once
#include <array>
#include <cstdint>
#include <vector>

#include "board/grid/BoardCell.h"

namespace Game::HintSystem {

// Enumerates depth first the links that cannot be made longer. It reads the neighbours of each cell once and then works
// on indices without allocating, so the board must not change while it exists.
class LinkEnumerator {
 public:
  using Path = std::vector<int>;  // indices of cells

  LinkEnumerator(bool forceRecalculateNeighbours, const BoardCells* controlGroup);

  int IndexOf(const BoardCell& cell) const { return cell.Location().x * _rows + cell.Location().y; }
  int CellCount() const { return static_cast<int>(_nodes.size()); }
  BoardCells CellsOf(const Path& path) const;

  // Calls `onLeaf(path)` for each finished link that begins with `prefix` and `start`, until it returns false.
  template <class OnLeaf>
  void Run(int counter, int maxLength, const BoardCells& prefix, BoardCell& start, OnLeaf onLeaf) {
    _maxLength = maxLength;
    _isStopped = false;
    for (const auto& cell : prefix) Push(Add(*cell));
    Extend(counter, Add(start), onLeaf);
    while (!_path.empty()) Pop();
  }

  bool IsReversed = false;  // finds the same links in the opposite order

 private:
  static constexpr int HighestCounter = 998;

  struct Node {
    BoardCell* Cell = nullptr;
    std::array<std::int16_t, 8> Neighbours{};
    int NeighbourCount = -1;  // -1 until they have been read
    bool IsAllowed = true, IsOnPath = false;
  };

  int Add(BoardCell& cell);
  void ReadNeighbours(Node& node);
  static void LogRunaway(int counter);
  void Push(int index) {
    _nodes[index].IsOnPath = true;
    _path.push_back(index);
  }
  void Pop() {
    _nodes[_path.back()].IsOnPath = false;
    _path.pop_back();
  }

  template <class OnLeaf>
  void Extend(int counter, int index, OnLeaf& onLeaf) {
    if (counter > HighestCounter) return LogRunaway(counter);
    Node& node = _nodes[index];
    if (!node.IsAllowed) return;
    Push(index);
    bool canGrow = false;
    if (static_cast<int>(_path.size()) < _maxLength) {
      if (node.NeighbourCount < 0) ReadNeighbours(node);
      for (int i = 0; i < node.NeighbourCount && !_isStopped; ++i) {
        const int next = node.Neighbours[IsReversed ? node.NeighbourCount - 1 - i : i];
        if (_nodes[next].IsOnPath || !_nodes[next].IsAllowed) continue;
        canGrow = true;
        Extend(++counter, next, onLeaf);
      }
    }
    if (!canGrow) _isStopped = !onLeaf(_path);
    Pop();
  }

  int _rows;
  bool _recalculatesNeighbours;
  std::vector<Node> _nodes;
  Path _path;
  BoardCells _freshNeighbours;
  int _maxLength = 0;
  bool _isStopped = false;
};

}  // namespace Game::HintSystem
