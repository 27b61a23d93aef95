/*
 * Plays a level through simulated touches. Move asks the chosen strategy for a link, and Draw
 * turns its cells into screen positions and presses, drags and releases over them, stepping the
 * world after each touch. Play repeats this while the board state allows drawing, and otherwise
 * lets single frames pass until the level ends or the time is up.
 */
#include "support/AutoPlayer.h"

#include "board/grid/BoardGeometry.h"
#include "board/play/BoardManager.h"
#include "engine/input/Script.h"
#include "engine/input/Touches.h"

namespace {

BoardManager& Board() { return *BoardManager::Instance(); }

}  // namespace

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
  const Strategies::Move link = Strategy();
  if (link.empty()) return false;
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
    // Move steps the world itself while it draws. When it finds no link, this step keeps the board
    // running.
    if (!isMyTurn || !Move()) _world.Step(Engine::Script::Frame);
  }
  return Board().BoardState;
}
