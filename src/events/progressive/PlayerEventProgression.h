#pragma once
#include <string>

// How far the player is in the progressive event.
class PlayerEventProgression {
 public:
  static void OnLevelFinished(bool /*success*/, const std::string& /*playedLevelId*/, int /*level*/) {}
};
