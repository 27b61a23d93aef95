#pragma once
#include <functional>
#include <string>
#include <vector>

#include "app/debug/autoplay/Strategies.h"
#include "board/grid/BoardCell.h"
#include "engine/frame/Loop.h"
#include "foundation/enums/BoardState.h"

// Plays the running level with simulated touches and steps the frames itself. Scripts and tests use it.
class AutoPlayer {
 public:
  explicit AutoPlayer(Engine::Loop& world);

  // Returns GameSuccess, OutOfMove, or the state of the board after `atMost` seconds.
  BoardState Play(double atMost = 600);
  bool Move();                                   // false when the strategy finds no move
  void Draw(const std::vector<Vec2Int>& cells);  // one cell per frame
  void Tap(Vec2Int cell) { Draw({cell}); }
  bool TapTutorialControl();  // false when no tutorial waits for a button or shows a hand on one

  static std::vector<Vec2Int> FindLongestLink() { return Strategies::FindLongestLink(); }
  static Vec2 PlaceOf(Vec2Int cell);  // the position on the screen

  std::function<void()> StepFrame;
  Strategies::Strategy Strategy = Strategies::LongestLink;
  bool IsHasty = false;  // also draws while pieces are falling
  int Moves = 0;
  std::string Story;  // start cell and length of each link, for comparing two runs

 private:
  Engine::Loop& _world;
};
