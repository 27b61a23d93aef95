/*
 * Turns the text of a debug command into reward records, grants them and shows them on the menu.
 * The whole text is read before anything is granted, so a word that cannot be read throws while
 * the player's data is still unchanged.
 */
#include <charconv>
#include <stdexcept>

#include "engine/base/Text.h"
#include "engine/data/EnumWords.h"
#include "engine/device/DebugOption.h"
#include "foundation/enums/EconomyWords.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/RewardSignals.h"
#include "meta/rewards/RewardGrants.h"

namespace {

// For "coin:250" the name ends at index 4 and the amount becomes 250. Without a colon, or with
// text such as "coin:x", from_chars writes nothing, the amount stays 0 and the word is refused.
EventTypeAmount ParseDebugReward(std::string_view word) {
  const std::size_t colon = word.find(':');
  EventTypeAmount reward{Game::Common::Utils::ParseRewardType(word.substr(0, colon)), 0};
  if (colon != std::string_view::npos)
    std::from_chars(word.data() + colon + 1, word.data() + word.size(), reward.Amount);
  if (reward.EventRewardType == EventRewardType::None || reward.Amount < 1)
    throw std::runtime_error(Format("{} is no reward", word));
  return reward;
}

// For example "ChestGold coin:250 rocketBooster:2". Without a presentation the rewards fly without the popup.
void GrantAndShowDebugRewards(const std::string& text) {
  Engine::DebugOption::Require(GameStatus::CurrentGameState == GameState::Menu, "Rewards are shown on the menu");
  std::optional<MenuRewardsAcquireType> presentation;
  std::vector<EventTypeAmount> entries;
  for (const std::string_view word : Engine::Split(text, ' ')) {
    if (const auto acquireType = Engine::EnumFromName<MenuRewardsAcquireType>(word))
      presentation = acquireType;
    else
      entries.push_back(ParseDebugReward(word));
  }
  // Amounts of timed rewards are typed in minutes here, as nothing is divided by 60.
  MenuRewardsDatas datas = Game::Common::Utils::GetMenuRewardsDatas(entries, false);
  Game::Common::Utils::SaveRewards(datas, true, DiffInfo{DiffReason::offline_action, DiffReasonAction::free_claim},
                                   false);
  // Wrapped only after the grant, because SaveRewards reads the records themselves and does not
  // open a bundle.
  if (presentation) datas = {MakeBundle(datas, {*presentation, "Your rewards", "", true, true})};
  Signals::Get<RequestShowMenuRewardsDataImmediate>().Dispatch(datas, {});
}

const auto RewardOption =
    Engine::DebugOption::Command("Rewards", "reward", "[PRESENTATION] NAME:AMOUNT ...", GrantAndShowDebugRewards);

}  // namespace
