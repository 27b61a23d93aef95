#pragma once
#include <string>
#include <vector>

#include "board/level/LevelJson.h"

// A level drawn like the level files: the top row first, cell codes separated by spaces, "." for a hole and "N" for an
// empty cell. Without weights no new pieces fall in.
LevelJson LevelFromRows(const std::vector<std::string>& rows, const std::string& missions,
                        const std::string& weights = "");
