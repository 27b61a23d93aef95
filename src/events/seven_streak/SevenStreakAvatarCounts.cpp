/*
 * Chooses how many avatars to draw before and after the drop-out on a step. Both functions must be
 * changed together, since their difference is the number of avatars seen falling.
 */
#include "events/seven_streak/SevenStreakAvatarCounts.h"

#include <algorithm>

#include "foundation/Names.h"

int SevenStreakAvatarCounts::GetTotalVisualUserCountToDisplayOnStep(int step, int total, int lost) {
  const int survivors = total - lost;
  switch (step) {
    case 0:
    case 1: return 13;
    case 2: return 11;
    case 3: return total > 19 ? 11 : 10;
    case 4: return std::min(total, 10);
    // With 9 players and 5 lost, 4 survive and 7 are shown; the other function gives 4, so three
    // fall.
    case 5: return std::min(lost < 3 ? total : survivors + 3, 8);
    case 6:
      if (total < 7) return total;
      return lost < 3 ? 7 : std::min(survivors + 3, 8);
    default: return survivors;
  }
}

int SevenStreakAvatarCounts::GetTotalVisualUserCountToPassGivenStep(int step, int total, int lost) {
  const int survivors = total - lost, falling = std::min(lost, 3);
  switch (step) {
    case 0:
    case 1: return 10;
    case 2: return 11 - falling;
    case 3: return (total > 19 ? 11 : 10) - falling;
    case 4: return total < 10 ? survivors : 10 - falling;
    case 5:
    case 6: {
      const int room = step == 5 ? 8 : 7;
      if (total < room) return survivors;
      // Step 5 with 9 players and 2 lost goes from 8 avatars to 6.
      return lost < 3 ? room - lost : std::min(survivors, 5);
    }
    default: Log::Error("Must not be called !"); return 0;
  }
}
