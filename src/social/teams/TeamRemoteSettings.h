#pragma once

// The remote keys of teams. STAND-IN: only the unlock level, and not registered
struct TeamRemoteSettings {
  static inline int TeamUnlockLevel = 21;
};
