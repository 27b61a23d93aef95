#pragma once
#include <string>
#include <vector>

#include "board/grid/BoardCell.h"
#include "engine/frame/Loop.h"
#include "foundation/enums/BoardState.h"
#include "support/Strategies.h"

// Plays the level on the board with a finger.
class AutoPlayer {
 public:
  explicit AutoPlayer(Engine::Loop& world) : _world(world) {}

  // How it ended: GameSuccess, OutOfMove, or whatever state it hangs in.
  BoardState Play(double atMost = 600);
  void Draw(const std::vector<Vec2Int>& cells);  // one cell a frame
  void Tap(Vec2Int cell) { Draw({cell}); }

  static std::vector<Vec2Int> FindLongestLink() { return Strategies::FindLongestLink(); }
  static Vec2 PlaceOf(Vec2Int cell);  // on the screen

  Strategies::Strategy Strategy = Strategies::LongestLink;
  bool IsHasty = false;  // draws while other pieces still fall
  int Moves = 0;
  std::string Story;  // the links as they were drawn, to be compared

 private:
  bool Move();

  Engine::Loop& _world;
};
