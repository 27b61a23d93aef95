// Finds one link of a given length.
#include <array>

#include "board/grid/BoardSearches.h"
#include "foundation/utils/Lists.h"

namespace Game::Common::BoardUtils {

namespace {

// Tried in this order, which decides what a tutorial shows.
constexpr std::array LinkDirections{Direction::Left,      Direction::Top,      Direction::Right,    Direction::Down,
                                    Direction::RightDown, Direction::LeftDown, Direction::RightTop, Direction::LeftTop};

// Remembers at which step a cell was a dead end. This is fast, but can miss a path that has a different beginning.
class QuickSearch {
 public:
  // The length must be at least 1: Find compares it after adding a cell, so 0 would never match.
  QuickSearch(BoardCell& start, std::size_t length) : _start(start), _length(length) {}

  // A depth-first search without recursion. _open is the stack of cells still to try, and _step is
  // the index in _path that the next one fills.
  BoardCells Find() {
    _open = {_start};
    while (!_open.empty()) {
      const Ref<BoardCell> top = _open.back();
      if (_step > 0 && !_path[_step - 1]->CanLinkStep(*top)) {
        // Left over from another branch and not linkable to the cell before it.
        _open.pop_back();
      } else if (_step == 0 && top != _start) {
        // A path has to begin at the start cell, so the search restarts there. The dead ends are
        // kept, which steers it into another branch.
        _open = {_start};
      } else {
        _path.resize(_step);
        _path.push_back(top);
        if (_path.size() == _length) return _path;
        if (Open(*top))
          ++_step;
        else if (_step == 0)
          return {};
        else
          StepBack(top);
      }
    }
    return {};
  }

 private:
  // The step belongs to the key, because the same two cells may still work at another depth.
  struct DeadEnd {
    std::size_t Step;
    Ref<BoardCell> From, To;
    bool operator==(const DeadEnd&) const = default;
  };

  bool Open(const BoardCell& cell) {
    const std::size_t before = _open.size();
    // Pushed in reverse, so that the first direction ends up on top of the stack and is tried
    // first.
    for (std::size_t i = LinkDirections.size(); i-- > 0;) {
      const Ref<BoardCell> next = GetBoardCellWithPieceTypeAtGivenDirection(cell, LinkDirections[i]);
      if (next && !Contains(_path, next) && !Contains(_deadEnds, DeadEnd{_step, _path.back(), next}))
        _open.push_back(next);
    }
    return _open.size() > before;
  }

  void StepBack(const Ref<BoardCell>& top) {
    // Lowered first, so that _path[_step] is the cell before the top: for the path A, B, C this
    // records B to C at step 1.
    --_step;
    _deadEnds.push_back({_step, _path[_step], top});
    _path.pop_back();
    _open.pop_back();
  }

  Ref<BoardCell> _start;
  std::size_t _length, _step = 0;
  BoardCells _path, _open;
  std::vector<DeadEnd> _deadEnds;
};

// Tries every continuation, which can be slow but misses none. On failure the path is left as it
// was passed in.
bool Continue(BoardCells& path, std::size_t length) {
  if (path.size() == length) return true;
  for (const Direction direction : LinkDirections) {
    const Ref<BoardCell> next = GetBoardCellWithPieceTypeAtGivenDirection(*path.back(), direction);
    if (!next || Contains(path, next)) continue;
    path.push_back(next);
    if (Continue(path, length)) return true;
    path.pop_back();
  }
  return false;
}

// Collects connected cells until there are enough. A smaller group cannot hold the link, which
// spares the slow search.
bool IsGroupLargeEnough(BoardCell& start, std::size_t length) {
  BoardCells group{start};
  for (std::size_t i = 0; i < group.size() && group.size() < length; ++i)
    for (const Direction direction : LinkDirections)
      if (BoardCell* next = GetBoardCellWithPieceTypeAtGivenDirection(*group[i], direction))
        AddIfNotExists(group, next);
  return group.size() >= length;
}

}  // namespace

BoardCells TryGetFirstAvailableLinkWithStartingBoardCell(BoardCell& selectedBoardCell, int targetLinkLength) {
  if (targetLinkLength < 1) return {};
  const auto length = static_cast<std::size_t>(targetLinkLength);
  BoardCells link = QuickSearch(selectedBoardCell, length).Find();
  if (!link.empty() || !IsGroupLargeEnough(selectedBoardCell, length)) return link;
  link = {selectedBoardCell};
  // On failure the link still holds the start cell, so an empty list is returned instead.
  return Continue(link, length) ? link : BoardCells();
}

}  // namespace Game::Common::BoardUtils
