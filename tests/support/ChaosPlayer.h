#pragma once
#include <cstdint>
#include <deque>

#include "engine/base/Math.h"
#include "engine/base/Random.h"
#include "engine/frame/Loop.h"

// Sends random input to a level: valid links, scribbles, taps, a second finger, the back key, lost focus, pauses,
// blocked input and frames of any length. It checks the link's invariants after each frame.
class ChaosPlayer {
 public:
  ChaosPlayer(Engine::Loop& world, std::uint64_t seed) : _world(world), _dice(seed) {}

  void Play(int frames);  // or until the level is over
  // Releases all input and waits. Returns false when the board does not settle.
  bool LetGo();

 private:
  Engine::Vec2 AnyPlace();
  void Plan();
  void MoveFinger();
  void Disturb();
  void Step(float seconds);

  Engine::Loop& _world;
  Engine::RandomSource _dice;
  std::deque<Engine::Vec2> _way;  // the remaining screen positions of the drag
  Engine::Vec2 _finger;
  bool _isDown = false, _isSecondDown = false;
  int _idleFrames = 0;
};
