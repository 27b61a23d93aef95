#pragma once

struct PlayerValueSystemSaveData {
  static inline float D0PlayTime = 0;  // seconds on the first day; nobody counts them yet
};

// Tells the attribution service how much the game means to the player.
// STAND-IN: play time is not counted and no value is sent to an attribution service.
class PlayerValueSystem {
 public:
  static inline float (*SkanPlayerValueCalculation)() = nullptr;  // the game knows its score

  static void CheckAndSendSkanPlayerValueEvent() {}
};
