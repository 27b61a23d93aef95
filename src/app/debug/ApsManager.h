#pragma once
#include <array>
#include <vector>

#include "foundation/Names.h"

class Piece;

// Plays levels by itself for tests on the device; not yet.
class ApsManager {
 public:
  static inline bool isActive = false;
  static inline std::vector<Ref<Piece>> CurrentMoveLinkStack;  // the link that it has chosen
  static inline bool overrideWinStreakData = false;
  static inline int winStreakCount = 0;
  static inline float timeScale = 4;
  static inline bool overrideBoosters = false;
  static inline std::array<bool, 3> boosters{};  // by kind
};
