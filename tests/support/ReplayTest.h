#pragma once
#include <cstdint>
#include <string>

#include "support/WholeGameTest.h"

// A fixture that records a level and checks that its replay ends with the same board, moves and missions.
class ReplayTest : public WholeGameTest {
 protected:
  // The level is played with boosters, streak gifts, propellers, a super power and a continue.
  void ExpectSameEndWhenReplayed(const std::string& levelId, std::uint64_t seed, bool isHasty, float replayFrame);
};
