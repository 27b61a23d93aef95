#pragma once
#include "board/level/LevelJson.h"
#include "foundation/records/SerializedDictionary.h"

// The levels that the game ships, by their ids.
struct LevelInfos {
  SerializedDictionary<std::string, LevelJson> LevelIdToLevelJsonDictionary;
};

namespace Engine {
template <class T>
struct AssetOf;

// A folder with a file for each level. There "me" may be a drawing of the board: a list of its rows, the top one first,
// with spaces between the cells and "." for a hole.
template <>
struct AssetOf<LevelInfos> {
  static std::shared_ptr<LevelInfos> Read(const std::string& path, std::string& error);
};
}  // namespace Engine
