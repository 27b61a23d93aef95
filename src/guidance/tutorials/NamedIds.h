#pragma once
#include <string>
#include <utility>
#include <vector>

#include "engine/data/EnumWords.h"

// The names and numbers of the ids that a field of a tutorial asset can hold, for whoever writes or checks such assets.
using NamedIds = std::vector<std::pair<std::string, int>>;

template <class... Enums>
NamedIds NamedIdsOf() {
  NamedIds ids;
  for (const Engine::EnumWordList names : {Engine::EnumNames<Enums>()...})
    for (std::size_t i = 0; i < names.Count; ++i)
      ids.emplace_back(names.First[i].Word, static_cast<int>(names.First[i].Value));
  return ids;
}
