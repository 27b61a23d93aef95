#pragma once
#include <string>

#include "engine/base/Random.h"
#include "engine/text/Characters.h"

// Helpers for generating bot names. They never split a character.
namespace NameParts {

inline int RandomInRange(int from, int to) { return Engine::Random().Range(from, to); }

inline int CountCharacters(const std::string& name) { return static_cast<int>(Engine::SplitCharacters(name).size()); }

inline std::string FirstCharacters(const std::string& name, int count) {
  std::string first;
  for (const std::string_view character : Engine::SplitCharacters(name))
    if (count-- > 0) first += character;
  return first;
}

}  // namespace NameParts
