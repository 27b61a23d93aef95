#pragma once
#include "foundation/enums/LevelDifficulty.h"

LevelDifficulty CurrentDifficulty();  // of the level being played; normal while there is none
