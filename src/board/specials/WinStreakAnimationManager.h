#pragma once
#include "foundation/Names.h"

// Brings the gifts of a win streak to the board; none as yet.
class WinStreakAnimationManager {
 public:
  static void Reset() {}
  static void Play(const Action<>& onComplete) { onComplete(); }
  static bool ShouldDelayWinStreakBoosters() { return false; }
};
