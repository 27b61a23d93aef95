#pragma once
#include "foundation/enums/LevelDifficulty.h"

// Screens of a level dress by its difficulty.
Game::Level::LevelDifficulty CurrentDifficulty();  // normal while there is no level

enum class LevelSkin { Normal, Hard, VeryHard };

template <class T>
const T& ForSkin(LevelSkin skin, const T& normal, const T& hard, const T& veryHard) {
  return skin == LevelSkin::VeryHard ? veryHard : skin == LevelSkin::Hard ? hard : normal;
}
