#pragma once
#include <array>
#include <vector>

#include "foundation/Names.h"

class Piece;

// Whether the automatic player of the debug panel (ApsManager) plays, and how the board must treat its levels.
struct ApsStatus {
  static inline bool isActive = false;
  static inline float timeScale = 4;
  static inline std::vector<Ref<Piece>> CurrentMoveLinkStack;
  static inline bool overrideWinStreakData = false;
  static inline int winStreakCount = 0;
  static inline bool overrideBoosters = false;
  static inline std::array<bool, 3> boosters{};  // by BoosterType
};
