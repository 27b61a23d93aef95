#pragma once
#include <string>

#include "board/level/CurrentDifficulty.h"
#include "engine/canvas/Image.h"

// Helpers for screens whose skin follows the level's difficulty.

std::string LevelTitle(const std::string& levelWord);  // "Level 12", the round of the league, or "Knot puzzle"

enum class LevelSkin { Normal, Hard, VeryHard };
LevelSkin SkinOf(LevelDifficulty difficulty);  // normal for all but hard and very hard
inline LevelSkin CurrentSkin() { return SkinOf(CurrentDifficulty()); }

// Does nothing when the template has no such image, or no sprite for this skin.
void ApplySprite(const Engine::Ref<Engine::Image>& image, const Engine::Sprite& sprite);

template <class T>
const T& ForSkin(LevelSkin skin, const T& normal, const T& hard, const T& veryHard) {
  return skin == LevelSkin::VeryHard ? veryHard : skin == LevelSkin::Hard ? hard : normal;
}
