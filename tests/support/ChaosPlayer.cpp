/*
 * Plays a level with random but repeatable input. In each frame of Play, MoveFinger advances a
 * drag along the positions that Plan has queued, Disturb adds interruptions, and Step runs the
 * world and checks the link. LetGo undoes the interruptions and waits for the board to rest, so
 * that a caller can inspect it between two rounds. The random decisions draw from one seeded
 * source, so adding or reordering a draw changes what a seed plays.
 */
#include "support/ChaosPlayer.h"

#include <gtest/gtest.h>

#include "app/debug/autoplay/AutoPlayer.h"
#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardScans.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "engine/device/Application.h"
#include "engine/input/Script.h"
#include "engine/input/Touches.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "player/SuperPowerSaveData.h"

using Engine::Application;
using Engine::Touches;
using UI::Panels::Board::BoardOptionsStateChangeSignal;

namespace {

constexpr int SecondFinger = 1;

BoardManager& TheBoard() { return *BoardManager::Instance(); }

bool IsOver() {
  return TheBoard().BoardState == BoardState::GameSuccess || TheBoard().BoardState == BoardState::OutOfMove;
}

// Linked pieces must be in the Linking state, be known to their cell, occur once in the link and
// lie next to their predecessor. Without a finger on the screen the link must be empty.
void CheckLink(bool isTouched) {
  const auto& link = BoardLinkController::LinkStack;
  EXPECT_TRUE(isTouched || link.empty()) << "a link without a finger";
  for (std::size_t i = 0; i < link.size(); ++i) {
    const Piece& piece = *link[i];
    EXPECT_EQ(piece.PieceState, PieceState::Linking);
    EXPECT_TRUE(piece.CurrentBoardCell && piece.CurrentBoardCell->Cell == &piece);
    EXPECT_EQ(std::count(link.begin(), link.end(), link[i]), 1);
    EXPECT_TRUE(i == 0 || BoardUtils::AreBoardCellsNeighbour(piece, *link[i - 1]));
  }
}

}  // namespace

// On the board or up to three cells beside it.
Vec2 ChaosPlayer::AnyPlace() {
  // On a board 7 cells wide the last x is 6, and the range runs from cell -3 to cell 9.
  const Vec2 low = AutoPlayer::PlaceOf({-3, -3}),
             high = AutoPlayer::PlaceOf(TheBoard().CurrentBoardSize + Vec2Int(2, 2));
  return {_dice.Range(low.x, high.x), _dice.Range(low.y, high.y)};
}

// Fills the way with at least one position, which MoveFinger relies on. Half of the plans try the
// longest link, in either direction; the others, and those that find no link, start from a single
// cell, preferring a special piece half of the time if there is one. Random neighbouring steps may
// follow, even off the board.
void ChaosPlayer::Plan() {
  const auto anyOf = [this](const BoardCells& cells) {
    // The upper bound is exclusive, so the index stays valid, but the list must not be empty.
    return cells[static_cast<std::size_t>(_dice.Range(0, static_cast<int>(cells.size())))]->Location();
  };
  std::vector<Vec2Int> cells;
  const BoardCells specials = BoardUtils::GetAllSpecialPiecesBoardCellsInBoard();
  if (_dice.Chance(0.5f)) {
    cells = AutoPlayer::FindLongestLink();
    if (_dice.Chance(0.5f)) std::reverse(cells.begin(), cells.end());
  }
  if (cells.empty()) cells = {anyOf(!specials.empty() && _dice.Chance(0.5f) ? specials : BoardUtils::AllBoardCells)};
  while (_dice.Chance(0.4f)) cells.push_back(cells.back() + Vec2Int{_dice.Range(-1, 2), _dice.Range(-1, 2)});

  const float tremble = _dice.Chance(0.3f) ? 60 : 0;
  for (const Vec2Int cell : cells)
    _way.push_back(AutoPlayer::PlaceOf(cell) + Vec2{_dice.Range(-tremble, tremble), _dice.Range(-tremble, tremble)});
  // Returning to the start of the drag tries the link's handling of a finger that comes back.
  if (_dice.Chance(0.1f)) _way.push_back(_way.front());
  while (_dice.Chance(0.1f)) _way.push_back(AnyPlace());
}

void ChaosPlayer::MoveFinger() {
  // With 2 idle frames, two calls return here and the third one acts.
  if (_idleFrames-- > 0) return;
  Touches& touches = _world.Get<Touches>();
  // Lifting takes a call of its own, so the last position has been through a frame before the
  // finger leaves it.
  if (_isDown && _way.empty()) {
    touches.Push({_dice.Chance(0.05f) ? Engine::RawInput::Kind::Cancel : Engine::RawInput::Kind::Up, 0, _finger});
    _isDown = false;
    _idleFrames = _dice.Range(0, _dice.Chance(0.8f) ? 8 : 90);
    return;
  }
  if (!_isDown) Plan();
  // One frame in five gets a further position, and so on, as from a fast finger.
  do {
    _finger = _way.front();
    _way.pop_front();
    // The exchange returns the former state: the first position of a drag presses, and the later
    // ones move.
    if (std::exchange(_isDown, true))
      touches.Move(_finger);
    else
      touches.Press(_finger);
  } while (!_way.empty() && _dice.Chance(0.2f));
  _idleFrames = _dice.Chance(0.05f) ? _dice.Range(0, 60) : 0;
}

void ChaosPlayer::Disturb() {
  Touches& touches = _world.Get<Touches>();
  Application& application = _world.Get<Application>();
  // A disturbance begins in about one of 250 frames and ends in about one of 10, so the game
  // mostly runs undisturbed. For the focus, its loss is the disturbance, hence the negation in the
  // next line.
  const auto toggles = [this](bool isOn) { return _dice.Chance(isOn ? 0.1f : 0.004f); };
  if (toggles(!application.HasFocus())) application.ChangeFocus(!application.HasFocus());
  if (toggles(application.IsPaused())) application.Pause(!application.IsPaused());
  if (toggles(_isSecondDown)) {
    _isSecondDown = !_isSecondDown;
    touches.Push({_isSecondDown ? Engine::RawInput::Kind::Down : Engine::RawInput::Kind::Up, SecondFinger, AnyPlace()});
  }
  if (_dice.Chance(0.1f)) TheBoard().SetInputBlocking("chaos", _dice.Chance(0.05f));
  if (_dice.Chance(0.02f) && TheBoard().IsLinkStackEmpty()) {
    const auto power = static_cast<SuperPowerType>(_dice.Range(0, 3));
    // One power is granted only when the selection was accepted and none is left.
    if (TheBoard().SuperPowers.SuperPowerSelected(power) && SuperPowerSaveData::GetSuperPowerCount(power) == 0)
      SuperPowerSaveData::IncreaseSuperPowerCount(power, 1, DiffInfo(), false);
  }
  if (_dice.Chance(0.02f)) touches.Press(Engine::Key::Back);
  if (TheBoard().BoardState == BoardState::Options && _dice.Chance(0.1f))
    Signals::Get<BoardOptionsStateChangeSignal>().Dispatch(false);
}

void ChaosPlayer::Step(float seconds) {
  _world.Step(seconds);
  CheckLink(_world.Get<Touches>().IsButtonHeld());
}

void ChaosPlayer::Play(int frames) {
  constexpr float oddFrames[] = {0, 0.001f, 0.004f, 0.033f, 0.05f, 0.1f, 0.3f, 1};
  // Drawn once per call, so some rounds run almost evenly and others have up to 30 percent odd
  // frames.
  const float oddness = _dice.Range(0.0f, 0.3f);
  for (int i = 0; i < frames && !IsOver() && !testing::Test::HasFailure(); ++i) {
    MoveFinger();
    Disturb();
    Step(_dice.Chance(oddness) ? oddFrames[_dice.Range(0, std::size(oddFrames))] : Engine::Script::Frame);
  }
}

bool ChaosPlayer::LetGo() {
  Touches& touches = _world.Get<Touches>();
  // Both fingers are released whether or not they are down, and the way is cleared, so that the
  // next Play starts with a new plan.
  touches.Release(_finger);
  touches.Release(_finger, SecondFinger);
  _isDown = _isSecondDown = false;
  _way.clear();
  _world.Get<Application>().Pause(false);
  _world.Get<Application>().ChangeFocus(true);
  TheBoard().SetInputBlocking("chaos", false);

  // The board must stay settled long enough for all animations to end.
  constexpr int restFrames = 150, mostFrames = 6000;
  for (int frame = 0, atRest = 0; frame < mostFrames; ++frame) {
    // The options may have been opened by the back key or during a pause, and the board cannot
    // come to rest while they are open.
    if (TheBoard().BoardState == BoardState::Options) Signals::Get<BoardOptionsStateChangeSignal>().Dispatch(false);
    Step(Engine::Script::Frame);
    TheBoard().SuperPowers.SuperPowerDeSelected();
    // A single busy frame starts the count again: 149 quiet frames followed by a shift count for
    // nothing.
    atRest = TheBoard().BoardState == BoardState::UserControl || IsOver() ? atRest + 1 : 0;
    if (atRest == restFrames) return true;
  }
  return false;
}
