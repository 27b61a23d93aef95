#pragma once
#include <string>
#include <string_view>

#include "engine/base/Random.h"

namespace Engine {

// How many 16-bit units a text is long; lengths and typing speeds count them.
int CountUnits(std::string_view text);

// The first part of a text that is being typed, from 0 to 1. Marks such as <b> are never cut nor counted.
std::string TypedText(std::string_view text, float part, bool hasMarkup = true);

// The same, with random capitals in place of the letters that are not yet reached.
std::string ScrambledText(std::string_view text, float part, bool hasMarkup = true,
                          RandomSource& random = LooksRandom());

}  // namespace Engine
