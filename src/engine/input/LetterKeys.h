#pragma once
#include "engine/input/Touches.h"

// The letter keys that developer tools use. Their numbers follow those of Engine::Key.
namespace Engine::LetterKeys {

inline constexpr Key G{8}, H{9};

}  // namespace Engine::LetterKeys
