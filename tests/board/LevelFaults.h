#pragma once
#include <set>
#include <string>

class LevelJson;

// The design rules that a level breaks, one sentence for each; empty for a sound level. The metas must be loaded.
// Whether the pairs of a connect-items level can be joined is left to ConnectLevelsTest, which plays them.
std::set<std::string> FindLevelFaults(const LevelJson& record);
