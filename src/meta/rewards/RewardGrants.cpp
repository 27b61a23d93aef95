/*
 * Turns reward names and amounts into records for the menu, and applies such records to the
 * player's data. A name from the backend becomes a type, a list of types and amounts becomes
 * records, and SaveRewards takes these apart again and passes each reward to Grant. Both public
 * ways to save go through Grant and then write to disk once. The functions that build or show
 * records change no player data, so showing a reward without saving it first gives the player
 * nothing.
 */
#include "meta/rewards/RewardGrants.h"

#include <algorithm>
#include <set>
#include <span>
#include <string>
#include <utility>

#include "engine/data/EnumWords.h"
#include "foundation/signals/CurrencyHudSignals.h"
#include "foundation/signals/ResourceSignals.h"
#include "foundation/signals/RewardSignals.h"
#include "foundation/utils/RewardKinds.h"
#include "player/BoosterUtils.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/save/SaveManager.h"

namespace Game::Common::Utils {

namespace {

// Changes the player's data. Every owner of such data schedules its own save for the end of the frame.
void Grant(EventRewardType type, int amount, const std::optional<DiffInfo>& diffInfo, bool shouldSendSync) {
  const auto addBoosters = [&](BoosterData& booster) {
    booster.IncreaseBoosterCount(amount, diffInfo, shouldSendSync);
  };
  // The amount is in minutes. While the booster is locked, the same minutes are also added to a
  // separate count in the global save.
  const auto addMinutes = [&](BoosterData& booster, void (*keepUntilUnlocked)(int)) {
    booster.AddUnlimitedTime(amount, diffInfo, shouldSendSync);
    if (!booster.isUnlocked) keepUntilUnlocked(amount);
  };
  using Saved = GlobalSaveData;
  using enum EventRewardType;
  // The group at the end changes nothing and logs nothing, so a caller cannot tell from Grant that
  // such a reward had no effect.
  switch (type) {
    case Gold: return Signals::Get<RequestCollectGold>().Dispatch(amount, diffInfo, shouldSendSync);
    case PropellerBooster:
    case PropellerBoosterTimed:
      return Log::Error("{} SaveEventRewardType not implemented yet !", Engine::EnumName(type));
    case RocketBooster: return addBoosters(Saved::RocketBooster);
    case BombBooster: return addBoosters(Saved::BombBooster);
    case ColorBlasterBooster: return addBoosters(Saved::ColorBlasterBooster);
    case RocketBoosterTimed:
      return addMinutes(Saved::RocketBooster, Saved::IncrementPrematureBoughtRocketBoosterMinutes);
    case BombBoosterTimed: return addMinutes(Saved::BombBooster, Saved::IncrementPrematureBoughtBombBoosterMinutes);
    case ColorBlasterBoosterTimed:
      return addMinutes(Saved::ColorBlasterBooster, Saved::IncrementPrematureBoughtColorBlasterBoosterMinutes);
    case TileBreakerPower:
    case RowBreakerPower:
    case ColumnBreakerPower:
      return Signals::Get<RequestIncreaseSuperPowerCount>().Dispatch(ConvertRewardToSuperPowerType(type), amount,
                                                                     diffInfo, shouldSendSync);
    case UnlimitedHealthBooster:
      return Signals::Get<RequestUnlimitedHealthBoost>().Dispatch(amount, diffInfo, shouldSendSync);
    case Health: return Signals::Get<RequestIncreasePlayerHealth>().Dispatch(amount, diffInfo, true);
    case DoubleBoosterTimed:
      return Signals::Get<RequestDoubleRewardsBoost>().Dispatch(amount, diffInfo, shouldSendSync);
    case None:
    case ColorBlaster:
    case Chest:
    case Star:
    case MaxHealth:
    case Move: return;
  }
}

// Serves both directions of the translation. A type without a row, such as Star, can be read
// neither by name nor by number, and has no backend name. The array is static, so the returned
// span stays valid after the call.
std::span<const std::pair<std::string_view, EventRewardType>> BackendRewardNames() {
  using enum EventRewardType;
  static constexpr std::pair<std::string_view, EventRewardType> names[] = {
      {"coin", Gold},
      {"rocketBooster", RocketBooster},
      {"rocketBoosterTimer", RocketBoosterTimed},
      {"bombBooster", BombBooster},
      {"bombBoosterTimer", BombBoosterTimed},
      {"colorBlasterBooster", ColorBlasterBooster},
      {"colorBlasterBoosterTimer", ColorBlasterBoosterTimed},
      {"hammerPower", TileBreakerPower},
      {"rowBreakerPower", RowBreakerPower},
      {"columnBreakerPower", ColumnBreakerPower},
      {"colorBreakerPower", ColorBlaster},
      {"unlimitedHealthBooster", UnlimitedHealthBooster},
      {"chest", Chest},
      {"health", Health},
      {"move", Move},
      {"doubleBoostTimer", DoubleBoosterTimed}};
  return names;
}

// Also writes every class that waits for the end of the frame, so a crash leaves all of a bundle or none of it.
void SaveGrantsNow() { SaveManager::SaveClass<GlobalSaveData>(); }

}  // namespace

EventRewardType ParseRewardType(std::string_view rewardType) {
  // Both comparisons are of exact text: "coin" and the plain decimal value of Gold match, but
  // "Coin" or a number with a leading zero does not.
  for (const auto& [name, type] : BackendRewardNames())
    if (rewardType == name || rewardType == std::to_string(static_cast<int>(type))) return type;
  static std::set<std::string, std::less<>> reported;  // screens ask again and again
  // The second part of emplace's result is true only on the first insertion, so each unknown text
  // is logged once per run. Empty text gives None without a warning.
  if (!rewardType.empty() && reported.emplace(rewardType).second)
    Log::Warning("The reward \"{}\" is unknown and will be left out", rewardType);
  return EventRewardType::None;
}

std::string BackendRewardName(EventRewardType rewardType) {
  for (const auto& [name, type] : BackendRewardNames())
    if (type == rewardType) return std::string(name);
  return {};
}

MenuRewardsDatas GetMenuRewardsDatas(const std::vector<EventTypeAmount>& rAmounts, bool amountInSeconds) {
  MenuRewardsDatas datas;
  std::vector<EventTypeAmount> boardElements;
  for (auto [type, amount] : MergeEventTypeAmounts(rAmounts)) {
    // Division comes after merging, so split seconds are not lost: two entries of 90 seconds give
    // 180 and then 3 minutes, where dividing each first would give 2. A rest below a full minute
    // is dropped.
    if (amountInSeconds && IsTimedReward(type)) amount /= 60;
    if (IsBoardElementReward(type))
      boardElements.push_back({type, amount});
    else if (auto data = GetMenuRewardsData(type, amount))
      datas.push_back(std::move(data));
  }
  // The amount of this record is 0 because the real amounts are in its list, which is also where
  // SaveRewards reads them.
  if (!boardElements.empty())
    datas.push_back(std::make_shared<BoardElementEarnData>(MenuRewardsType::BoardElementEarn, 0, boardElements));
  return datas;
}

std::shared_ptr<MenuRewardsData> GetMenuRewardsData(EventRewardType eventRewardType, int amount) {
  if (IsBoardElementReward(eventRewardType))
    return std::make_shared<BoardElementEarnData>(MenuRewardsType::BoardElementEarn, amount,
                                                  std::vector<EventTypeAmount>{{eventRewardType, amount}});
  switch (eventRewardType) {
    case EventRewardType::None: return nullptr;
    case EventRewardType::UnlimitedHealthBooster:
      return std::make_shared<HudRewardData>(MenuRewardsType::UnlimitedHealth, amount);
    case EventRewardType::Health: return std::make_shared<HudRewardData>(MenuRewardsType::Health, amount);
    case EventRewardType::DoubleBoosterTimed:
      return std::make_shared<DoubleBoosterRewardData>(MenuRewardsType::DoubleBooster, amount);
    default: break;
  }
  // Gold has no case above and gets its record here. The lookup keeps out numbers that the enum
  // does not name; they give null, which GetMenuRewardsDatas skips.
  if (Engine::EnumNames<EventRewardType>().Find(static_cast<std::int64_t>(eventRewardType)))
    return std::make_shared<HudRewardData>(MenuRewardsType::Gold, amount);
  Log::Warning("A reward of the unknown type {} is left out", Engine::EnumName(eventRewardType));
  return nullptr;
}

void SaveRewards(const MenuRewardsDatas& datas, bool checkForGoldAndHealthHistorySwitch,
                 const std::optional<DiffInfo>& diffInfo, bool shouldSendSync) {
  // A single DiffInfo becomes a list of one, which then serves each record. Without one the list
  // stays empty and the rewards are granted with no DiffInfo.
  std::vector<DiffInfo> diffInfos;
  if (diffInfo) diffInfos.push_back(*diffInfo);
  SaveRewards(datas, checkForGoldAndHealthHistorySwitch, diffInfos, shouldSendSync);
}

void SaveRewards(const MenuRewardsDatas& datas, bool checkForGoldAndHealthHistorySwitch,
                 const std::vector<DiffInfo>& diffInfos, bool shouldSendSync) {
  // Returns before the write at the end, so an empty list does not bring forward saves that wait
  // for the end of the frame.
  if (datas.empty()) return;
  // Two separate flags, since each counter is switched at most once per call. std::exchange clears
  // the flag at the first matching record, and the request goes out before Grant changes the
  // amount that the counter shows.
  bool switchesGold = checkForGoldAndHealthHistorySwitch, switchesHealth = checkForGoldAndHealthHistorySwitch;
  for (std::size_t i = 0; i < datas.size(); ++i) {
    std::optional<DiffInfo> diffInfo;
    // Counts records, not single rewards. With three records and two entries the indices are 0, 1
    // and 1; boosters that share one record also share its DiffInfo.
    if (!diffInfos.empty()) diffInfo = diffInfos[std::min(i, diffInfos.size() - 1)];
    // A null record fails each cast below and ends in the error branch, and the loop goes on with
    // the next one.
    const MenuRewardsData* data = datas[i].get();
    if (dynamic_cast<const HudRewardData*>(data)) {
      const MenuRewardsType counter = data->MenuRewardsType;
      if (counter == MenuRewardsType::Gold && std::exchange(switchesGold, false))
        Signals::Get<RequestGoldWidgetUseHistory>().Dispatch();
      if (counter == MenuRewardsType::UnlimitedHealth && std::exchange(switchesHealth, false))
        Signals::Get<RequestHealthWidgetUseHistory>().Dispatch();
      // The reverse of the choice in GetMenuRewardsData. A new counter for HudRewardData needs its
      // own branch here, or it would be granted as unlimited health.
      const EventRewardType type = counter == MenuRewardsType::Gold     ? EventRewardType::Gold
                                   : counter == MenuRewardsType::Health ? EventRewardType::Health
                                                                        : EventRewardType::UnlimitedHealthBooster;
      Grant(type, data->Amount, diffInfo, shouldSendSync);
    } else if (const auto* elements = dynamic_cast<const BoardElementEarnData*>(data)) {
      for (const auto& [type, amount] : elements->EventRewardTypes) Grant(type, amount, diffInfo, shouldSendSync);
    } else if (dynamic_cast<const DoubleBoosterRewardData*>(data)) {
      Grant(EventRewardType::DoubleBoosterTimed, data->Amount, diffInfo, shouldSendSync);
    } else {
      Log::Error("Unhandled case In OnMenuRewardsDataShowRequest !");
    }
  }
  // Written once after the loop, not per record, so that the rewards of one call reach the disk
  // together.
  SaveGrantsNow();
}

// Call this after the last of the separate grants and before the rewards fly. Each history is
// reset before its widget is told to use it, so the order within each pair matters.
void JoinCounterSteps() {
  Signals::Get<ResetGoldHistory>().Dispatch();
  Signals::Get<RequestGoldWidgetUseHistory>().Dispatch();
  Signals::Get<ResetHealthHistory>().Dispatch();
  Signals::Get<RequestHealthWidgetUseHistory>().Dispatch();
}

// Writes to disk on each call and leaves the counters' histories alone. For several rewards
// SaveRewards needs only one write.
void SaveEventRewardType(EventRewardType eventRewardType, int amount, const std::optional<DiffInfo>& diffInfo,
                         bool shouldSendSync) {
  Grant(eventRewardType, amount, diffInfo, shouldSendSync);
  SaveGrantsNow();
}

}  // namespace Game::Common::Utils

// The amount of 1 stands for the bundle itself; what the player gets is in the records.
std::shared_ptr<MenuRewardsData> MakeBundle(MenuRewardsDatas records, PopupShowProperties look) {
  return std::make_shared<PopupRewardEarnData>(MenuRewardsType::PopupRewardEarn, 1, std::move(records),
                                               std::move(look));
}

// Only shows the records, so they must have been saved before. `onComplete` is handed on with the
// request and is not called here.
void ShowBundle(MenuRewardsDatas records, PopupShowProperties look, const Action<>& onComplete) {
  Signals::Get<RequestShowMenuRewardsDataImmediate>().Dispatch({MakeBundle(std::move(records), std::move(look))},
                                                               onComplete);
}
