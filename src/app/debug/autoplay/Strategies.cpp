#include "app/debug/autoplay/Strategies.h"

#include <algorithm>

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
      : _longest(longest), _look(std::move(look)), _size(BoardUtils::GetColumnCount(), BoardUtils::GetRowCount()) {
    _types.resize(static_cast<std::size_t>(_size.x * _size.y));
    for (const auto& cell : BoardUtils::AllBoardCells)
      if (const Piece* piece = cell->Piece();
          piece && piece->PieceState == PieceState::Stationary && cell->CanBeAddedToLink() && !piece->IsSpecial)
        _types[At(cell->Location())] = piece->GetPieceType();
  }

  void Run() {
    for (int y = 0; y < _size.y; ++y)
      for (int x = 0; x < _size.x; ++x) {
        if (_types[At({x, y})] == PieceType::None) continue;
        _left = StepsFromOneCell;
        Go({x, y});
      }
  }

 private:
  static constexpr int StepsFromOneCell = 300;

  std::size_t At(Vec2Int cell) const { return static_cast<std::size_t>(cell.x * _size.y + cell.y); }

  void Go(Vec2Int cell) {
    const PieceType type = std::exchange(_types[At(cell)], PieceType::None);
    _path.push_back(cell);
    _look(_path);
    for (int i = 0; i < 9 && _path.size() < _longest && --_left > 0; ++i) {
      const Vec2Int next = cell + Vec2Int(i / 3 - 1, i % 3 - 1);
      if (next.x >= 0 && next.y >= 0 && next.x < _size.x && next.y < _size.y && _types[At(next)] == type) Go(next);
    }
    _path.pop_back();
    _types[At(cell)] = type;
  }

  std::size_t _longest;
  std::function<void(const Move&)> _look;
  Vec2Int _size;
  std::vector<PieceType> _types;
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
