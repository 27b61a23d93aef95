#pragma once
#include <cstdint>

#include "engine/base/Random.h"
#include "support/PlayTest.h"

// A level in the hands of the chaotic player, under rules that the seed chooses.
class ChaosTest : public PlayTest {
 protected:
  // Whenever the player lets go, the board has to be as if nothing but moves had happened to it.
  void Play(std::uint64_t seed);

 private:
  static void ChooseRules(Engine::RandomSource& dice);
  static void CheckThatNothingIsLeft();
};
