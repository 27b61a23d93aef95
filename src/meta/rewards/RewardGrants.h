#pragma once
#include <optional>
#include <string_view>
#include <vector>

#include "foundation/economy/DiffInfo.h"
#include "meta/rewards/MenuRewardsData.h"

// Granting rewards. A feature grants first and shows afterwards, so closing the game during the animation loses
// nothing:
//
//   const MenuRewardsDatas datas = GetMenuRewardsDatas(entries, false);
//   SaveRewards(datas, true, diffInfo, true);
//   Signals::Get<RequestShowMenuRewardsDataImmediate>().Dispatch(datas, onComplete);
//
// Mark the reward as claimed before granting it, with SaveClassAtFrameEnd: the mark and the reward are then written in
// one transaction.
namespace Game::Common::Utils {

// Reads the name or number that the backend and remote config use. Any other text gives None.
EventRewardType ParseRewardType(std::string_view rewardType);
std::string BackendRewardName(EventRewardType rewardType);  // the reverse; empty if it has no name there
// Adds a reward that the backend names to a list. One that the game does not know is left out, as nothing can show it.
template <class T>
void AddNamedReward(std::vector<T>& rewards, std::string_view name, int amount) {
  if (const EventRewardType type = ParseRewardType(name); type != EventRewardType::None)
    rewards.push_back({type, amount});
}

// Sums equal types and gives one record for each; all boosters and super powers share one record, which comes last.
// Entries of type None are dropped.
MenuRewardsDatas GetMenuRewardsDatas(const std::vector<EventTypeAmount>& rAmounts, bool amountInSeconds);
// Gives null for None. Timed amounts are minutes.
std::shared_ptr<MenuRewardsData> GetMenuRewardsData(EventRewardType eventRewardType, int amount);

// With `checkForGoldAndHealthHistorySwitch` the counters keep their old values until the flying rewards arrive.
void SaveRewards(const MenuRewardsDatas& datas, bool checkForGoldAndHealthHistorySwitch,
                 const std::optional<DiffInfo>& diffInfo, bool shouldSendSync);
// The last DiffInfo also serves the records beyond the end of the list.
void SaveRewards(const MenuRewardsDatas& datas, bool checkForGoldAndHealthHistorySwitch,
                 const std::vector<DiffInfo>& diffInfos, bool shouldSendSync);

// For rewards that were saved one by one and fly as one sum: the counters would stop at the amount after the first.
void JoinCounterSteps();

void SaveEventRewardType(EventRewardType eventRewardType, int amount, const std::optional<DiffInfo>& diffInfo,
                         bool shouldSendSync);

}  // namespace Game::Common::Utils

// Rewards that the reward popup shows first, and then sends to their places.
std::shared_ptr<MenuRewardsData> MakeBundle(MenuRewardsDatas records, PopupShowProperties look);
void ShowBundle(MenuRewardsDatas records, PopupShowProperties look, const Action<>& onComplete = {});
