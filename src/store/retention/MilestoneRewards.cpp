#include "store/retention/MilestoneRewards.h"

#include <charconv>

#include "engine/base/Text.h"
#include "foundation/Names.h"
#include "sdk/core/remote_config/RemoteConfigDefinitionClass.h"
#include "sdk/core/save/SaveDefinitionClass.h"

namespace {

const RemoteConfigDefinitionClass<MilestoneRewardsRemoteSettings> milestoneSettings;
const SaveDefinitionClass<MilestoneRewardsSaveData> milestoneSave(SaveFieldType::Synced);

bool ParseWholeNumber(std::string_view text, int& number) {
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  return error == std::errc() && end == text.data() + text.size();
}

}  // namespace

std::vector<MilestoneRewardsRemoteSettings::Milestone> MilestoneRewardsRemoteSettings::Milestones() {
  std::vector<Milestone> milestones;
  for (const std::string_view pair : Engine::Split(MilestoneRewardsLevels, ',')) {
    const std::vector<std::string_view> numbers = Engine::Split(pair, '_');
    if (Milestone read;
        numbers.size() == 2 && ParseWholeNumber(numbers[0], read.Step) && ParseWholeNumber(numbers[1], read.Level))
      milestones.push_back(read);
    else if (!pair.empty())
      Log::Error("MilestoneRewardsLevels: \"{}\" is not a step_level pair", pair);
  }
  return milestones;
}
