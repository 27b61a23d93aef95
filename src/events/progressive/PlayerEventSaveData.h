#pragma once

// The player's saved progress in the progressive event.
// STAND-IN: only the value that analytics report as experience exists; nothing changes or saves it.
struct PlayerEventSaveData {
  static inline int _progressAmount = 0;
};
