#pragma once
#include <string>
#include <string_view>

#include "engine/base/Random.h"

namespace Engine {

// Returns the typed prefix of a text; `part` runs from 0 to 1. Tags such as <b> are neither split nor counted.
std::string TypedText(std::string_view text, float part, bool hasMarkup = true);

// Like TypedText, but with random capitals in place of the letters that are not yet reached.
std::string ScrambledText(std::string_view text, float part, bool hasMarkup = true,
                          RandomSource& random = VisualRandom());

}  // namespace Engine
