#pragma once

// Asks now and then how the player likes the game; not yet.
class RateUsController {
 public:
  static void Initialize() {}
  static void ResetStaticVariables() {}
};
