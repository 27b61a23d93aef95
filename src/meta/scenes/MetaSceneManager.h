#pragma once

// The places that the player rebuilds between the levels; none as yet.
class MetaSceneManager {
 public:
  static bool CanEarnStar() { return true; }
};
