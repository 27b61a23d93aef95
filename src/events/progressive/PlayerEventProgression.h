#pragma once
#include <optional>
#include <string>

#include "events/progressive/EventItem.h"

// How far the player is in the progressive event.
class PlayerEventProgression {
 public:
  // STAND-IN: the player is never in an event, and nothing is counted.
  static inline std::optional<EventItem> CurrentEvent;
  static inline std::optional<int> CurrentMission;  // the index of the running step
  static inline int VirtualProgress = 0;            // collected in this level and not committed yet

  static void OnLevelFinished(bool /*success*/, const std::string& /*playedLevelId*/, int /*level*/) {}
};
