#pragma once

// Remote settings of the team battle.
// STAND-IN: only the unlock level, and it is not registered as a remote key.
struct TeamBattleEventRemoteConfigs {
  static inline int TeamBattleUnlockLevel = 23;
};
