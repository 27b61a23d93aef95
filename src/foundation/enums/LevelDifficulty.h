#pragma once
#include "engine/base/Describe.h"

namespace Game::Level {

BOOST_DEFINE_ENUM_CLASS(LevelDifficulty, N, H, VH, B, CI, M)

}  // namespace Game::Level
