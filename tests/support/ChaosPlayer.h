#pragma once
#include <cstdint>
#include <deque>

#include "engine/base/Math.h"
#include "engine/base/Random.h"
#include "engine/frame/Loop.h"

// Does to a level whatever a player and a device can, at any moment: good links and scribbles, taps, a second finger,
// the back key, lost focus, pauses, blocked input, and frames of any length. After each frame it looks whether the link
// is sound.
class ChaosPlayer {
 public:
  ChaosPlayer(Engine::Loop& world, std::uint64_t seed) : _world(world), _dice(seed) {}

  void Play(int frames);  // or until the level is over
  // Gives everything back and waits. False: the board does not come to rest.
  bool LetGo();

 private:
  Engine::Vec2 AnyPlace();
  void Plan();
  void MoveFinger();
  void Disturb();
  void Step(float seconds);

  Engine::Loop& _world;
  Engine::RandomSource _dice;
  std::deque<Engine::Vec2> _way;  // what the finger is still to pass, on the screen
  Engine::Vec2 _finger;
  bool _isDown = false, _isSecondDown = false;
  int _idleFrames = 0;
};
