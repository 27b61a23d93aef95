#pragma once
#include <cstdint>

#include "engine/base/Random.h"
#include "support/PlayTest.h"

// A fixture in which ChaosPlayer plays a level, with remote settings chosen by the seed.
class ChaosTest : public PlayTest {
 protected:
  // Checks that the board is in a clean state whenever all input has been released.
  void Play(std::uint64_t seed);

 private:
  static void ChooseRules(Engine::RandomSource& dice);
  static void CheckThatNothingIsLeft();
};
