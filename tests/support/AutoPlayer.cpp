#include "support/AutoPlayer.h"

#include "app/config/RemoteConfigs.h"
#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardScans.h"
#include "board/level/LevelManager.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "engine/input/Script.h"
#include "engine/input/Touches.h"

namespace {

constexpr int MostSteps = 3000;  // of one search; the very longest way may be found only after ages

BoardManager& Board() { return *BoardManager::Instance(); }

class Search {
 public:
  Search() : _size(BoardUtils::GetColumnCount(), BoardUtils::GetRowCount()) {
    _types.resize(static_cast<std::size_t>(_size.x * _size.y));
    for (const auto& cell : BoardUtils::AllBoardCells)
      if (const Piece* piece = cell->Piece();
          piece && piece->PieceState == PieceState::Stationary && cell->CanBeAddedToLink() && !piece->IsSpecial)
        _types[At(cell->Location())] = piece->GetPieceType();
  }

  std::vector<Vec2Int> Find() {
    for (int y = 0; y < _size.y; ++y)
      for (int x = 0; x < _size.x; ++x) {
        if (_types[At({x, y})] == PieceType::None) continue;
        _left = MostSteps / 10;
        Go({x, y});
      }
    return _best;
  }

 private:
  std::size_t At(Vec2Int cell) const { return static_cast<std::size_t>(cell.x * _size.y + cell.y); }

  void Go(Vec2Int cell) {
    const PieceType type = std::exchange(_types[At(cell)], PieceType::None);
    _path.push_back(cell);
    if (_path.size() > _best.size()) _best = _path;
    for (int i = 0; i < 9 && --_left > 0; ++i) {
      const Vec2Int next = cell + Vec2Int(i / 3 - 1, i % 3 - 1);
      if (next.x >= 0 && next.y >= 0 && next.x < _size.x && next.y < _size.y && _types[At(next)] == type) Go(next);
    }
    _path.pop_back();
    _types[At(cell)] = type;
  }

  Vec2Int _size;
  std::vector<PieceType> _types;
  std::vector<Vec2Int> _path, _best;
  int _left = 0;
};

}  // namespace

std::vector<Vec2Int> AutoPlayer::FindLongestLink() { return Search().Find(); }

Vec2 AutoPlayer::PlaceOf(Vec2Int cell) {
  return Board().boardCamera->WorldToScreen(BoardUtils::GetWorldPositionFromLocation(cell));
}

void AutoPlayer::Draw(const std::vector<Vec2Int>& cells) {
  auto& touches = _world.Get<Engine::Touches>();
  touches.Press(PlaceOf(cells.front()));
  _world.Step(Engine::Script::Frame);
  for (std::size_t i = 1; i < cells.size(); ++i) {
    touches.Move(PlaceOf(cells[i]));
    _world.Step(Engine::Script::Frame);
  }
  touches.Release(PlaceOf(cells.back()));
  _world.Step(Engine::Script::Frame);
}

bool AutoPlayer::Move() {
  std::vector<Vec2Int> link = FindLongestLink();
  if (static_cast<int>(link.size()) < RemoteConfigs::MinAcceptedBasicPieceLinkCount) {
    const BoardCells specials = BoardUtils::GetAllSpecialPiecesBoardCellsInBoard();
    if (specials.empty()) return false;
    link = {specials.front()->Location()};
  }
  ++Moves;
  Story += Engine::Format("{},{}:{} ", link.front().x, link.front().y, link.size());
  Draw(link);
  return true;
}

BoardState AutoPlayer::Play(double atMost) {
  const double end = Time::Now() + atMost;
  while (Time::Now() < end) {
    const BoardState state = Board().BoardState;
    if (state == BoardState::GameSuccess || state == BoardState::OutOfMove) return state;
    const bool isMyTurn = state == BoardState::UserControl || (IsHasty && state == BoardState::Shifting);
    if (!isMyTurn || !Move()) _world.Step(Engine::Script::Frame);
  }
  return Board().BoardState;
}
