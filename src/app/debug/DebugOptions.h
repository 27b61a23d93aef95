#pragma once

// The panel on which testers bend the rules; there is none yet.
class DebugOptions {
 public:
  static inline bool IsOpen = false;
  static inline bool areBoostersDisabled = false;
  static inline bool replaySameLevel = false;
};
