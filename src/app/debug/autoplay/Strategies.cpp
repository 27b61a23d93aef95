#include "app/debug/autoplay/Strategies.h"

#include <algorithm>

#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardScans.h"
#include "board/grid/LinkRules.h"
#include "board/hints/HintManager.h"
#include "board/items/Shield.h"
#include "board/level/LevelManager.h"
#include "board/pieces/Piece.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/extensions/Lists.h"
#include "foundation/signals/ObstacleSignals.h"
#include "guidance/tutorials/TutorialManager.h"

namespace Strategies {

namespace {

// Enumerates links of all lengths. The steps per start cell are limited, since a complete search takes too long.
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

// The scores of moves; one piece that a mission needs scores 1.
constexpr float AnyPiece = 0.1f, WantedPiece = 1, WantedBlocker = 3, NewSpecialPiece = 2;

bool IsWanted(const Item& item) { return LevelManager::Instance()->IsAnyActiveMissionWithItem(item.ItemId()); }

float ScoreOfHit(const BoardCell& cell, DamageType type) {
  float worth = 0;
  if (const Shield* shield = cell.GetShieldHighestPriority()) {
    if (shield->CanTakeDamage(type, -1, true)) worth += IsWanted(*shield) ? WantedBlocker : WantedPiece;
    if (cell.HasAnyHidingShield()) return worth;
  }
  if (!cell.Cell || !cell.Cell->CanTakeDamage(type, -1, true)) return worth;
  const bool isBasic = cell.Piece() && cell.Piece()->IsBasic;
  return worth + (!IsWanted(*cell.Cell) ? AnyPiece : isBasic ? WantedPiece : WantedBlocker);
}

float ScoreOfLink(const Move& link) {
  const PieceType color = BoardUtils::TryGetBoardCellFromLocation(link.front())->Piece()->GetPieceType();
  const DamageType nearby = BoardUtils::GetNearbyDamageTypeFromPieceType(color);
  float worth = 0;
  Move beside;
  for (const Vec2Int place : link) {
    worth += ScoreOfHit(*BoardUtils::TryGetBoardCellFromLocation(place), DamageType::Link);
    for (const Vec2Int step : {Vec2Int(1, 0), Vec2Int(-1, 0), Vec2Int(0, 1), Vec2Int(0, -1)})
      Game::Common::AddIfNotExists(beside, place + step);
  }
  for (const Vec2Int place : beside)
    if (const BoardCell* cell = BoardUtils::TryGetBoardCellFromLocation(place)) worth += ScoreOfHit(*cell, nearby);
  for (const int length : BoardUtils::SpecialActiveMinList)
    if (static_cast<int>(link.size()) >= length) worth += NewSpecialPiece;
  return worth;
}

bool Reaches(const Piece& special, const BoardCell& cell) {
  const Vec2Int way = cell.Location() - special.Location;
  switch (special.GetPieceType()) {
    case PieceType::RocketHorizontal: return way.y == 0;
    case PieceType::RocketVertical: return way.x == 0;
    case PieceType::Bomb: return std::max(std::abs(way.x), std::abs(way.y)) <= 2;
    default: return cell.Piece() && cell.Piece()->GetPieceType() == BoardUtils::GetMostOccurringPieceType({});
  }
}

float ScoreOfFiring(const Piece& special) {
  float worth = 0;
  for (const auto& cell : BoardUtils::AllBoardCells)
    if (Reaches(special, *cell)) worth += ScoreOfHit(*cell, DamageType::SpecialPieceBomb);
  return worth;
}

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
    Move best;
    float most = -1;
    const auto consider = [&](const Move& move, float worth) {
      if (worth <= most) return;
      best = move;
      most = worth;
    };
    LinkSearch(static_cast<std::size_t>(sight), [&](const Move& link) {
      if (Counts(link)) consider(link, ScoreOfLink(link));
    }).Run();
    for (const auto& cell : BoardUtils::GetAllSpecialPiecesBoardCellsInBoard())
      if (!cell->HasAnyHidingShield()) consider({cell->Location()}, ScoreOfFiring(*cell->Piece()));
    return best;
  };
}

}  // namespace Strategies
