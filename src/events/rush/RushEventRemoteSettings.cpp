/*
 * Turns the two remote reward texts into one list, pairing types and amounts by position. An empty
 * list is the sign of failure, on which Rewards() falls back to the default texts.
 */
#include "events/rush/RushEventRemoteSettings.h"

#include "engine/base/Text.h"
#include "events/framework/EventUtils.h"
#include "meta/rewards/RewardGrants.h"
#include "sdk/core/remote_config/RemoteConfigDefinitionClass.h"

namespace {

const RemoteConfigDefinitionClass<RushEventRemoteSettings> RushEventRemote;

// Gives an empty list for lists that cannot be paired.
std::vector<EventTypeAmount> PairRushRewards(std::string_view typesText, std::string_view amountsText) {
  const auto types = Engine::Split(typesText, ','), amounts = Engine::Split(amountsText, ',');
  // "4,6" with "1" splits into two parts and one, so the second type would have no amount.
  if (types.size() != amounts.size()) return {};
  std::vector<EventTypeAmount> rewards;
  for (std::size_t i = 0; i < types.size(); ++i) {
    rewards.push_back({Game::Common::Utils::ParseRewardType(Engine::Trim(types[i])),
                       EventUtils::ParseWholeNumber(amounts[i]).value_or(0)});
    // One bad entry rejects the whole list: an amount that is not a number becomes 0 above and
    // fails the test for less than 1.
    if (rewards.back().EventRewardType == EventRewardType::None || rewards.back().Amount < 1) return {};
  }
  return rewards;
}

}  // namespace

std::vector<EventTypeAmount> RushEventRemoteSettings::Rewards() {
  if (auto rewards = PairRushRewards(RushEventRewardType, RushEventRewardAmount); !rewards.empty()) return rewards;
  Log::Warning("The rush rewards \"{}\" and \"{}\" cannot be read, using the defaults", RushEventRewardType,
               RushEventRewardAmount);
  return PairRushRewards(DefaultRewardTypes, DefaultRewardAmounts);
}
