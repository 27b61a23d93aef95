#pragma once
#include "analytics/events/KnotwellData.h"

class LevelMission;

// Fills the target map of the level record from the level's missions and the board.
namespace TallymetricHelper::Events {

// Missions with the same item id share one entry, which has the sum of their counts.
TargetSpecs CreateTargetSpecsDict(const Level& level);
// Sets what remains of each mission at the end of the level.
void CompleteTargetSpecs(TargetSpecs& targets, const Level& level);
// Creates the entry when it is missing.
Target& TargetOfItem(TargetSpecs& targets, int itemId);

// Empty for an unknown id.
std::string GetItemNameWithId(int id);
// Counts the mission's items on the board by their health. Gives nothing for a completed mission.
std::optional<std::vector<TargetDetail>> GetTargetDetailsForMission(const LevelMission& mission);

}  // namespace TallymetricHelper::Events
