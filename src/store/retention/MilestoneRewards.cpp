/*
 * Parses the configured milestone text into pairs of step and level, and defines the remote
 * settings and the synced save data.
 */
#include "store/retention/MilestoneRewards.h"

#include "engine/base/Text.h"
#include "foundation/Names.h"
#include "sdk/core/remote_config/RemoteConfigDefinitionClass.h"
#include "sdk/core/save/SaveDefinitionClass.h"

namespace {

const RemoteConfigDefinitionClass<MilestoneRewardsRemoteSettings> milestoneSettings;
const SaveDefinitionClass<MilestoneRewardsSaveData> milestoneSave(SaveFieldType::Synced);

}  // namespace

std::vector<MilestoneRewardsRemoteSettings::Milestone> MilestoneRewardsRemoteSettings::Milestones() {
  std::vector<Milestone> milestones;
  for (const std::string_view pair : Engine::Split(MilestoneRewardsLevels, ',')) {
    const std::vector<std::string_view> numbers = Engine::Split(pair, '_');
    // A lone "50" makes front and back the same number, so the size test below is what rejects it.
    // An empty part is skipped without an error.
    const std::optional<int> step = Engine::ParseNumber(numbers.front()), level = Engine::ParseNumber(numbers.back());
    if (numbers.size() == 2 && step && level)
      milestones.push_back({*step, *level});
    else if (!pair.empty())
      Log::Error("MilestoneRewardsLevels: \"{}\" is not a step_level pair", pair);
  }
  return milestones;
}
