#pragma once
#include <vector>

#include "engine/frame/Time.h"

// Gives a gift to a player who returns after a long absence.
// STAND-IN: there are no gifts, so no notification announces one.
class WelcomeBackGiftManager {
 public:
  static bool CanArrangeNotification() { return false; }
  static std::vector<Engine::DateTime> GetNextWelcomeBackGiftsDateTimes() { return {}; }
};
