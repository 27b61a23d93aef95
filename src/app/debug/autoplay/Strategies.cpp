/*
 * Finds the next move of an automatic player among the pieces that lie still. LinkGraph records
 * which cells can be linked and the steps between them; LinkSearch walks it depth first, and
 * WaysThroughGroups draws a single way through each group. ForTheMissions and Casual rate such
 * links with MoveScores and pass them to BestMove, which weighs them against firing a special
 * piece. The remaining strategies go by the tutorial, the hint manager or the length alone. Graph
 * and scores describe one moment, so they are built anew for each move.
 */
#include "app/debug/autoplay/Strategies.h"

#include <algorithm>
#include <array>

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

// The pieces that can be linked now, and where a link may go on from each.
class LinkGraph {
 public:
  struct Spot {
    const BoardCell* Cell = nullptr;  // null when it cannot be linked
    std::array<Spot*, 9> Steps{};     // by direction; null where no link leads
    bool IsUsed = false;
  };

  LinkGraph() : _rows(BoardUtils::GetRowCount()) {
    // The vector gets its full size here and must not grow later, because the steps point at its
    // elements.
    _spots.resize(static_cast<std::size_t>(BoardUtils::GetColumnCount() * _rows));
    for (const auto& cell : BoardUtils::AllBoardCells)
      if (const Piece* piece = cell->Piece();
          piece && piece->PieceState == PieceState::Stationary && cell->CanBeAddedToLink() && !piece->IsSpecial)
        _spots[IndexOf(cell->Location())].Cell = cell.Get();
    // Runs after all cells are entered, since a step is kept only if its target is already known
    // to be linkable.
    for (Spot& spot : _spots)
      if (spot.Cell) FindSteps(spot);
  }

  // Row by row, from the lower left.
  template <class Look>
  void ForEach(Look look) {
    for (int y = 0; y < _rows; ++y)
      for (int x = 0; x < BoardUtils::GetColumnCount(); ++x)
        if (Spot& spot = _spots[IndexOf({x, y})]; spot.Cell) look(spot);
  }

 private:
  std::size_t IndexOf(Vec2Int cell) const { return static_cast<std::size_t>(cell.x * _rows + cell.y); }

  void FindSteps(Spot& spot) {
    for (int i = 0; i < 9; ++i) {
      // Direction 5 becomes (0, 1), up, and 7 becomes (1, 0), right. Direction 4 stands still and
      // is skipped below. `edgesFirst` relies on this numbering.
      const Vec2Int step(i / 3 - 1, i % 3 - 1);
      const BoardCell* next = BoardUtils::TryGetBoardCellFromLocation(spot.Cell->Location() + step);
      if (!next || next == spot.Cell || !spot.Cell->CanLinkAlike(*next)) continue;
      Spot& other = _spots[IndexOf(next->Location())];
      if (other.Cell) spot.Steps[static_cast<std::size_t>(i)] = &other;
    }
  }

  int _rows;
  std::vector<Spot> _spots;
};

// Enumerates links of all lengths, depth first. The steps per start cell are limited, since a complete search takes too
// long.
class LinkSearch {
 public:
  LinkSearch(std::size_t longest, std::function<void(const Move&)> look) : _longest(longest), _look(std::move(look)) {}

  void Run() {
    LinkGraph().ForEach([this](LinkGraph::Spot& start) {
      _left = StepsFromOneCell;
      Go(start);
    });
  }

 private:
  static constexpr int StepsFromOneCell = 300;

  // Each path is reported before its extensions, which is the order that MoveScores::OfLink needs.
  // `_left` is shared by the whole recursion and pays for each direction looked at, even one that
  // leads nowhere. When it runs out, all levels leave their loops by `break`, so that the path and
  // the marks are still restored. With a limit of 4, a path of 4 cells is reported but not
  // extended.
  void Go(LinkGraph::Spot& spot) {
    spot.IsUsed = true;
    _path.push_back(spot.Cell->Location());
    _look(_path);
    for (LinkGraph::Spot* next : spot.Steps) {
      if (_path.size() >= _longest || --_left <= 0) break;
      if (next && !next->IsUsed) Go(*next);
    }
    _path.pop_back();
    spot.IsUsed = false;
  }

  std::size_t _longest;
  std::function<void(const Move&)> _look;
  Move _path;
  int _left = 0;
};

// One link for each group of touching equal pieces. It starts at an end of the group, and goes on to any next piece
// until there is none.
std::vector<Move> WaysThroughGroups() {
  using Spot = LinkGraph::Spot;
  constexpr std::size_t edgesFirst[] = {5, 7, 3, 1, 8, 6, 0, 2};  // directions: up, right, down, left, then diagonally
  LinkGraph graph;
  std::vector<Move> ways;
  graph.ForEach([&](Spot& first) {
    // The mark serves two purposes: it keeps the way from crossing itself, and it keeps a finished
    // group from being started again.
    if (first.IsUsed) return;
    std::vector<Spot*> group{&first};
    // The group grows while it is being read, so the loop uses an index, which stays valid when
    // the vector moves its elements.
    for (std::size_t i = 0; i < group.size(); ++i)
      for (const std::size_t step : edgesFirst)
        if (Spot* next = group[i]->Steps[step]; next && !Game::Common::Contains(group, next)) group.push_back(next);

    Move& way = ways.emplace_back();
    // Nine minus the empty directions is the number of steps from a spot. In a straight row of
    // three the outer pieces have one and the middle has two, so the way starts at an outer one.
    // The first found wins a tie.
    Spot* spot = *std::ranges::min_element(
        group, {}, [](const Spot* each) { return 9 - std::ranges::count(each->Steps, nullptr); });
    // The way takes the first free direction and never turns back, so it may miss side branches
    // and be shorter than the group.
    while (spot) {
      spot->IsUsed = true;
      way.push_back(spot->Cell->Location());
      const auto next = std::ranges::find_if(
          edgesFirst, [spot](std::size_t step) { return spot->Steps[step] && !spot->Steps[step]->IsUsed; });
      spot = next == std::end(edgesFirst) ? nullptr : spot->Steps[*next];
    }
    // Pieces that the way missed are marked too, or they would start a second way through the same
    // group.
    for (Spot* each : group) each->IsUsed = true;
  });
  return ways;
}

bool Counts(const Move& link) { return static_cast<int>(link.size()) >= RemoteConfigs::MinAcceptedBasicPieceLinkCount; }

}  // namespace

Move TutorialMove() {
  return TutorialManager::IsRunning() ? TutorialManager::Instance()->TutorialCellLocations : Move();
}

Move FirstHint() {
  // Has the hint manager renew its data right away, so that the lists read below fit the present
  // board.
  Signals::Get<RequestUpdateHintDataInstantly>().Dispatch();
  const HintManager& hints = *HintManager::Instance();
  // A pair of special pieces goes before any link. If both lists are empty, so is the move.
  if (const auto& pairs = hints.TargetSpecialPieceLinkTuples(); !pairs.empty())
    return {pairs.front().first->Location, pairs.front().second->Location};
  Move move;
  if (!hints.TargetLinkList().empty())
    for (const auto& cell : hints.TargetLinkList().front()) move.push_back(cell->Location());
  return move;
}

Move FindLongestLink() {
  Move best;
  // Without a length limit only the budget of steps ends the search, so on a crowded board a
  // longer link may exist. The first of equally long ones is kept.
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

// The start of -1 lets a move worth 0 win over none. On a tie the earlier move stays, so links go
// before special pieces.
Move BestMove(MoveScores& scores, const std::function<void(const Consider&)>& findLinks) {
  Move best;
  float most = -1;
  const Consider consider = [&](const Move& move, float worth) {
    if (worth <= most) return;
    best = move;
    most = worth;
  };
  // Links that are too short are dropped only here, after they were scored, because the longer
  // ones build on their scores.
  findLinks([&](const Move& link, float worth) {
    if (Counts(link)) consider(link, worth);
  });
  for (const auto& cell : BoardUtils::GetAllSpecialPiecesBoardCellsInBoard()) {
    // MoveScores rates such a cell as a blocker, so the piece under the shield is no move.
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
        // Only the complete way is offered as a move, but OfLink has to see each prefix first. For
        // 4 cells it is called with the lengths 1 to 4, and the last result counts.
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
