/*
 * Plays a level by sending touches to the input and stepping frames between them. Play repeats a
 * loop that first taps a waiting tutorial control and otherwise, on the player's turn, lets Move
 * choose a link and Draw trace it. Every frame goes through StepFrame, which a caller may replace,
 * as the autoplay command does.
 */
#include "app/debug/autoplay/AutoPlayer.h"

#include "board/grid/BoardGeometry.h"
#include "board/level/CurrentDifficulty.h"
#include "board/play/BoardManager.h"
#include "engine/input/Script.h"
#include "engine/input/Seen.h"
#include "engine/input/Touches.h"
#include "guidance/tutorials/TutorialManager.h"

namespace {

// For a connect-items level the first active confirm button decides the result, even when it has
// no touchable point. Otherwise the named controls are tried in order, and the first one that is
// seen gives its centre.
std::optional<Vec2> FindTutorialControl() {
  // Only while it takes touches: a tap through the closing popup would begin a trail.
  if (CurrentDifficulty() == LevelDifficulty::CI)
    for (const Object* button : Engine::FindActive("ConnectItemsGameModeTutorialPopup/confirm"))
      return Engine::TouchablePoint(*button);
  if (!TutorialManager::IsRunning()) return std::nullopt;
  for (const char* name : {"SuperPowerTutorialPopup/tap", "PropellerTutorialPopup/continue", "LevelElement/close"})
    for (const Object* control : Engine::FindActive(name))
      if (const std::optional<Rect> area = Engine::SeenRect(*control)) return area->Center();
  return std::nullopt;
}

}  // namespace

// The default step and the player both keep a reference to the loop, so it must outlive them.
AutoPlayer::AutoPlayer(Engine::Loop& world)
    : StepFrame([&world] { world.Step(Engine::Script::Frame); }), _world(world) {}

Vec2 AutoPlayer::PlaceOf(Vec2Int cell) {
  return BoardManager::Instance()->boardCamera->WorldToScreen(BoardUtils::GetWorldPositionFromLocation(cell));
}

bool AutoPlayer::TapTutorialControl() {
  const std::optional<Vec2> point = FindTutorialControl();
  if (!point) return false;
  auto& touches = _world.Get<Engine::Touches>();
  touches.Press(*point);
  StepFrame();
  touches.Release(*point);
  StepFrame();
  return true;
}

// Needs at least one cell. Each touch event gets its own frame, so a link of 3 cells takes 4
// frames and a single tap takes 2.
void AutoPlayer::Draw(const std::vector<Vec2Int>& cells) {
  auto& touches = _world.Get<Engine::Touches>();
  touches.Press(PlaceOf(cells.front()));
  StepFrame();
  for (std::size_t i = 1; i < cells.size(); ++i) {
    touches.Move(PlaceOf(cells[i]));
    StepFrame();
  }
  touches.Release(PlaceOf(cells.back()));
  StepFrame();
}

bool AutoPlayer::Move() {
  // A move asked for by a tutorial comes first. While a tutorial runs without one, nothing is
  // drawn and the result is false.
  Strategies::Move link = Strategies::TutorialMove();
  if (link.empty() && !TutorialManager::IsRunning())
    link = CurrentDifficulty() == LevelDifficulty::CI ? Strategies::NextTrail() : Strategy();
  if (link.empty()) return false;
  ++Moves;
  // A link of 4 cells from column 2, row 5 adds "2,5:4 ".
  Story += Engine::Format("{},{}:{} ", link.front().x, link.front().y, link.size());
  Draw(link);
  return true;
}

BoardState AutoPlayer::Play(double atMost) {
  const double end = Time::UnscaledNow() + atMost;
  while (Time::UnscaledNow() < end) {
    const BoardState state = BoardManager::Instance()->BoardState;
    if (state == BoardState::GameSuccess || state == BoardState::OutOfMove) return state;
    if (TapTutorialControl()) continue;
    const bool isMyTurn = state == BoardState::UserControl || (IsHasty && state == BoardState::Shifting);
    // Move steps its own frames when it draws, so a frame is added only when it did not.
    if (!isMyTurn || !Move()) StepFrame();
  }
  return BoardManager::Instance()->BoardState;
}
