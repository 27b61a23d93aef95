#pragma once
#include "foundation/config/RemoteConfigs.h"
#include "foundation/enums/LevelDifficulty.h"

// The number of moves left at which the player is warned. 0 means never: a connect-items level has few moves at all.
inline int LastMovesWarning(LevelDifficulty difficulty) {
  return difficulty == LevelDifficulty::CI ? 0 : RemoteConfigs::LastMovesWarningCount;
}
