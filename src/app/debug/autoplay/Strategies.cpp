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
#include "guidance/tutorials/TutorialManager.h"

namespace Strategies {

namespace {

// Enumerates links of all lengths, depth first. The steps per start cell are limited, since a complete search takes too
// long.
class LinkSearch {
 public:
  LinkSearch(std::size_t longest, std::function<void(const Move&)> look)
      : _longest(longest), _look(std::move(look)), _rows(BoardUtils::GetRowCount()) {
    _spots.resize(static_cast<std::size_t>(BoardUtils::GetColumnCount() * _rows));
    for (const auto& cell : BoardUtils::AllBoardCells)
      if (const Piece* piece = cell->Piece();
          piece && piece->PieceState == PieceState::Stationary && cell->CanBeAddedToLink() && !piece->IsSpecial)
        _spots[IndexOf(cell->Location())].Cell = cell.Get();
    for (Spot& spot : _spots)
      if (spot.Cell) FindSteps(spot);
  }

  void Run() {
    for (int y = 0; y < _rows; ++y)
      for (int x = 0; x < BoardUtils::GetColumnCount(); ++x) {
        Spot& start = _spots[IndexOf({x, y})];
        if (!start.Cell) continue;
        _left = StepsFromOneCell;
        Go(start);
      }
  }

 private:
  static constexpr int StepsFromOneCell = 300;

  struct Spot {
    const BoardCell* Cell = nullptr;  // null when it cannot be linked
    std::array<Spot*, 9> Steps{};     // by direction; null where no link leads
    bool IsOnPath = false;
  };

  std::size_t IndexOf(Vec2Int cell) const { return static_cast<std::size_t>(cell.x * _rows + cell.y); }

  void FindSteps(Spot& spot) {
    for (int i = 0; i < 9; ++i) {
      const Vec2Int step(i / 3 - 1, i % 3 - 1);
      const BoardCell* next = BoardUtils::TryGetBoardCellFromLocation(spot.Cell->Location() + step);
      if (!next || next == spot.Cell || !spot.Cell->CanLinkAlike(*next)) continue;
      Spot& other = _spots[IndexOf(next->Location())];
      if (other.Cell) spot.Steps[static_cast<std::size_t>(i)] = &other;
    }
  }

  void Go(Spot& spot) {
    spot.IsOnPath = true;
    _path.push_back(spot.Cell->Location());
    _look(_path);
    for (Spot* next : spot.Steps) {
      if (_path.size() >= _longest || --_left <= 0) break;
      if (next && !next->IsOnPath) Go(*next);
    }
    _path.pop_back();
    spot.IsOnPath = false;
  }

  std::size_t _longest;
  std::function<void(const Move&)> _look;
  int _rows;
  std::vector<Spot> _spots;
  Move _path;
  int _left = 0;
};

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

Strategy ForTheMissions(int sight) {
  return [sight] {
    MoveScores scores;
    Move best;
    float most = -1;
    const auto consider = [&](const Move& move, float worth) {
      if (worth <= most) return;
      best = move;
      most = worth;
    };
    LinkSearch(static_cast<std::size_t>(sight), [&](const Move& link) {
      const float worth = scores.OfLink(link);
      if (Counts(link)) consider(link, worth);
    }).Run();
    for (const auto& cell : BoardUtils::GetAllSpecialPiecesBoardCellsInBoard()) {
      if (cell->HasAnyHidingShield()) continue;
      const auto [move, worth] = scores.BestUseOf(*cell->Piece());
      consider(move, worth);
    }
    return best;
  };
}

}  // namespace Strategies
