#pragma once
#include "engine/base/Describe.h"
#include "foundation/Names.h"

namespace Game::Enum {

// The kind of a level, by the letters of the level files: normal, hard, very hard, bonus (collects gold until the moves
// are used up), connect items (a puzzle of its own, without links or gravity) and medium (shown and paid like normal).
// The remote config and analytics use the numbers.
BOOST_DEFINE_ENUM_CLASS(LevelDifficulty, N, H, VH, B, CI, M)

}  // namespace Game::Enum
