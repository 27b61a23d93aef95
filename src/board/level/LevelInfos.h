#pragma once
#include "board/level/LevelJson.h"
#include "foundation/records/SerializedDictionary.h"

// The levels that the game ships, by their ids.
struct LevelInfos {
  SerializedDictionary<std::string, LevelJson> LevelIdToLevelJsonDictionary;
};
