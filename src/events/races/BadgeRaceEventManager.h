#pragma once
#include <algorithm>
#include <vector>

// Remote config of the badge race.
// STAND-IN: only the multipliers; it is not registered with the remote config.
struct BadgeRaceEventRemoteSettings {
  static inline std::vector<int> WinStreakMultipliers{1, 2, 4, 6, 10};
};

// Runs the badge race.
// STAND-IN: nobody joins, and no win is counted.
class BadgeRaceEventManager {
 public:
  static inline int WinStreakCount = 0;

  static int GetNextWinStreakMultiplier() {
    const std::vector<int>& multipliers = BadgeRaceEventRemoteSettings::WinStreakMultipliers;
    return multipliers.empty() ? 1 : multipliers[std::clamp<int>(WinStreakCount, 0, multipliers.size() - 1)];
  }
};
