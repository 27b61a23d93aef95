#pragma once

// The saved inputs of the player value.
// STAND-IN: nothing counts or saves the play time.
struct PlayerValueSystemSaveData {
  static inline float D0PlayTime = 0;  // seconds played on the first day
};

// Reports milestones of the player's value to the attribution service.
// STAND-IN: no milestone is checked or sent.
class PlayerValueSystem {
 public:
  static inline float (*SkanPlayerValueCalculation)() = nullptr;  // set by the game manager

  static void CheckAndSendSkanPlayerValueEvent() {}
};
