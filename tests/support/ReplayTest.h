#pragma once
#include <cstdint>
#include <string>

#include "support/WholeGameTest.h"

// A fixture that records a level and checks that its replay has the same board and missions at each move and at the
// end.
class ReplayTest : public WholeGameTest {
 protected:
  // The level is played with boosters, streak gifts, propellers, a super power and a continue.
  void ExpectSameCourseWhenReplayed(const std::string& levelId, std::uint64_t seed, bool isHasty, float replayFrame,
                                    int moves = 4);
};
