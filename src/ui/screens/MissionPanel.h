#pragma once

// The missions over the board; nothing flies to them yet.
class MissionPanel {
 public:
  static inline float CurrentMissionAnimDelayAmount = 0;  // seconds until the last piece has arrived
};
