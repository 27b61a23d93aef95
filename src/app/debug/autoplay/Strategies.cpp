#include "app/debug/autoplay/Strategies.h"

#include <algorithm>

#include "app/debug/autoplay/MoveScores.h"
#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardScans.h"
#include "board/hints/HintManager.h"
#include "board/pieces/Piece.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/signals/ObstacleSignals.h"
#include "foundation/utils/Lists.h"
#include "guidance/tutorials/TutorialManager.h"

namespace Strategies {

namespace {

// The types of the pieces that can be linked now.
class LinkGrid {
 public:
  LinkGrid() : Size(BoardUtils::GetColumnCount(), BoardUtils::GetRowCount()) {
    _types.resize(static_cast<std::size_t>(Size.x * Size.y));
    for (const auto& cell : BoardUtils::AllBoardCells)
      if (const Piece* piece = cell->Piece();
          piece && piece->PieceState == PieceState::Stationary && cell->CanBeAddedToLink() && !piece->IsSpecial)
        (*this)[cell->Location()] = piece->GetPieceType();
  }

  PieceType& operator[](Vec2Int cell) { return _types[static_cast<std::size_t>(cell.x * Size.y + cell.y)]; }

  // The cells around this one that hold the type. Those that share an edge come first.
  Move Beside(Vec2Int cell, PieceType type) {
    Move cells;
    for (const Vec2Int step : {Vec2Int(0, 1), Vec2Int(1, 0), Vec2Int(0, -1), Vec2Int(-1, 0), Vec2Int(1, 1),
                               Vec2Int(1, -1), Vec2Int(-1, -1), Vec2Int(-1, 1)}) {
      const Vec2Int next = cell + step;
      if (next.x >= 0 && next.y >= 0 && next.x < Size.x && next.y < Size.y && (*this)[next] == type)
        cells.push_back(next);
    }
    return cells;
  }

  Vec2Int Size;

 private:
  std::vector<PieceType> _types;
};

// Enumerates links of all lengths, depth first. The steps per start cell are limited, since a complete search takes too
// long.
class LinkSearch {
 public:
  LinkSearch(std::size_t longest, std::function<void(const Move&)> look) : _longest(longest), _look(std::move(look)) {}

  void Run() {
    for (int y = 0; y < _grid.Size.y; ++y)
      for (int x = 0; x < _grid.Size.x; ++x) {
        if (_grid[{x, y}] == PieceType::None) continue;
        _left = StepsFromOneCell;
        Go({x, y});
      }
  }

 private:
  static constexpr int StepsFromOneCell = 300;

  void Go(Vec2Int cell) {
    const PieceType type = std::exchange(_grid[cell], PieceType::None);
    _path.push_back(cell);
    _look(_path);
    for (int i = 0; i < 9 && _path.size() < _longest && --_left > 0; ++i) {
      const Vec2Int next = cell + Vec2Int(i / 3 - 1, i % 3 - 1);
      if (next.x >= 0 && next.y >= 0 && next.x < _grid.Size.x && next.y < _grid.Size.y && _grid[next] == type) Go(next);
    }
    _path.pop_back();
    _grid[cell] = type;
  }

  std::size_t _longest;
  std::function<void(const Move&)> _look;
  LinkGrid _grid;
  Move _path;
  int _left = 0;
};

// One link for each group of touching equal pieces. It starts at an end of the group, and goes on to any next piece
// until there is none.
std::vector<Move> WaysThroughGroups() {
  LinkGrid grid;
  std::vector<Move> ways;
  for (int y = 0; y < grid.Size.y; ++y)
    for (int x = 0; x < grid.Size.x; ++x) {
      const PieceType type = grid[{x, y}];
      if (type == PieceType::None) continue;
      Move group{{x, y}};
      for (std::size_t i = 0; i < group.size(); ++i)
        for (const Vec2Int next : grid.Beside(group[i], type))
          if (!Game::Common::Contains(group, next)) group.push_back(next);

      Move& way = ways.emplace_back();
      way.push_back(*std::ranges::min_element(group, {}, [&](Vec2Int cell) { return grid.Beside(cell, type).size(); }));
      for (;;) {
        grid[way.back()] = PieceType::None;
        const Move next = grid.Beside(way.back(), type);
        if (next.empty()) break;
        way.push_back(next.front());
      }
      for (const Vec2Int cell : group) grid[cell] = PieceType::None;
    }
  return ways;
}

bool Counts(const Move& link) { return static_cast<int>(link.size()) >= RemoteConfigs::MinAcceptedBasicPieceLinkCount; }

}  // namespace

Move TutorialMove() {
  return TutorialManager::IsRunning() ? TutorialManager::Instance()->TutorialCellLocations : Move();
}

Move FirstHint() {
  Signals::Get<RequestUpdateHintDataInstantly>().Dispatch();
  const HintManager& hints = *HintManager::Instance();
  if (const auto& pairs = hints.TargetSpecialPieceLinkTuples(); !pairs.empty())
    return {pairs.front().first->Location, pairs.front().second->Location};
  Move move;
  if (!hints.TargetLinkList().empty())
    for (const auto& cell : hints.TargetLinkList().front()) move.push_back(cell->Location());
  return move;
}

Move FindLongestLink() {
  Move best;
  LinkSearch(SIZE_MAX, [&best](const Move& link) {
    if (link.size() > best.size()) best = link;
  }).Run();
  return best;
}

Move LongestLink() {
  if (const Move link = FindLongestLink(); Counts(link)) return link;
  const BoardCells specials = BoardUtils::GetAllSpecialPiecesBoardCellsInBoard();
  return specials.empty() ? Move() : Move{specials.front()->Location()};
}

namespace {

// Takes a move and its score.
using Consider = std::function<void(const Move&, float)>;

Move BestMove(MoveScores& scores, const std::function<void(const Consider&)>& findLinks) {
  Move best;
  float most = -1;
  const Consider consider = [&](const Move& move, float worth) {
    if (worth <= most) return;
    best = move;
    most = worth;
  };
  findLinks([&](const Move& link, float worth) {
    if (Counts(link)) consider(link, worth);
  });
  for (const auto& cell : BoardUtils::GetAllSpecialPiecesBoardCellsInBoard()) {
    if (cell->HasAnyHidingShield()) continue;
    const auto [move, worth] = scores.BestUseOf(*cell->Piece());
    consider(move, worth);
  }
  return best;
}

}  // namespace

Strategy ForTheMissions(int sight) {
  return [sight] {
    MoveScores scores;
    return BestMove(scores, [&](const Consider& consider) {
      LinkSearch(static_cast<std::size_t>(sight), [&](const Move& link) { consider(link, scores.OfLink(link)); }).Run();
    });
  };
}

Strategy Casual() {
  return [] {
    MoveScores scores;
    const Move best = BestMove(scores, [&](const Consider& consider) {
      for (const Move& link : WaysThroughGroups()) {
        float worth = 0;
        for (std::size_t length = 1; length <= link.size(); ++length)
          worth = scores.OfLink(Move(link.begin(), link.begin() + static_cast<std::ptrdiff_t>(length)));
        consider(link, worth);
      }
    });
    // A player who finds nothing waits for the hint.
    return best.empty() ? ForTheMissions(RemoteConfigs::MinAcceptedBasicPieceLinkCount)() : best;
  };
}

}  // namespace Strategies
