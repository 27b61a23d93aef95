/*
 * Works out the price, moves and extra items of the next continue, and keeps the counters behind
 * them. Paid continues raise Level::MoveGoldPurchaseCount, which picks the entry in the configured
 * lists; ad continues use up a separate count in AdSaveData that refills after a time window. The
 * caller reads the offer first and counts it afterwards, since counting changes what the next
 * reading gives.
 */
#include "ui/level/out_of_moves/ContinueOffer.h"

#include <algorithm>

#include "board/level/CurrentDifficulty.h"
#include "board/level/Level.h"
#include "engine/base/Text.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/enums/LevelDifficulty.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/TimeManager.h"
#include "store/ads/AdSaveData.h"

namespace {

using Game::EventSystem::ProgressiveEvent::EventRewardType;

// The shipped lists, which take the place of an empty remote one. They are copied at the start of the program, before
// remote config can change them.
const std::vector<int> ShippedCosts = RemoteConfigs::MoveGoldPurchaseCosts;
const std::vector<int> ShippedAmounts = RemoteConfigs::MoveGoldPurchaseAmounts;
const std::string ShippedSpecials = RemoteConfigs::MoveGoldPurchaseSpecials;

// The entry for the present continue. Each list is held to its own last entry, since they may differ in length.
template <class T>
T EntryForContinue(const std::vector<T>& list) {
  // With 3 entries, counts 0, 1 and 2 pick their own entry and a count of 5 picks index 2 again.
  // The list must not be empty, as there would be no last entry.
  return list[std::clamp<int>(Level::MoveGoldPurchaseCount, 0, list.size() - 1)];
}

// Serves vectors and strings alike, as it needs just empty(). It returns a reference to one of the
// two arguments, so both must outlive the result.
template <class List>
const List& ListOrDefault(const List& remote, const char* key, const List& shipped) {
  if (!remote.empty()) return remote;
  Log::Warning("{} is empty; its default is used", key);
  return shipped;
}

const std::vector<int>& ContinueAmounts() {
  return ListOrDefault(RemoteConfigs::MoveGoldPurchaseAmounts, "MoveGoldPurchaseAmounts", ShippedAmounts);
}

EventRewardType GetEventRewardTypeForString(std::string_view code) {
  if (code == "1") return EventRewardType::RocketBooster;
  if (code == "3") return EventRewardType::ColorBlasterBooster;
  // An unknown code is logged but still yields a bomb, so the offer keeps its item.
  if (code != "2") Log::Error("Unhandled case at GetSpriteForAdditionalItemString for : {}", code);
  return EventRewardType::BombBooster;
}

}  // namespace

int ContinueOffer::Cost() {
  return EntryForContinue(ListOrDefault(RemoteConfigs::MoveGoldPurchaseCosts, "MoveGoldPurchaseCosts", ShippedCosts));
}

int ContinueOffer::MoveCount() {
  const std::vector<int>& amounts = ContinueAmounts();
  // The bonus starts at the configured fail: if that is 3, a counter of 3 gives 1 step and 5 gives
  // 3 steps, while 2 gives 0 and no bonus.
  const int bonusSteps =
      Level::ConsecutiveLevelFailBonusMoveCounter - RemoteConfigs::ConsecutiveFailBonusMoveActiveFail + 1;
  if (!RemoteConfigs::ConsecutiveFailBonusMoveActive ||
      GlobalSaveData::Level() < RemoteConfigs::ConsecutiveFailBonusMoveLevel || bonusSteps < 1)
    return EntryForContinue(amounts);
  // The bonus builds on the first amount, not on the one for the present continue. With a first
  // amount of 5, 2 moves per step, 3 steps and a maximum of 10, 5 + 6 = 11 is cut to 10.
  return std::min(RemoteConfigs::ConsecutiveFailBonusMoveMax,
                  amounts.front() + RemoteConfigs::ConsecutiveFailBonusMoveCount * bonusSteps);
}

ContinueOffer::Specials ContinueOffer::GetCurrentExtraMoveAdditionalRewards() {
  if (CurrentDifficulty() == LevelDifficulty::CI) return {};
  const std::string& list =
      ListOrDefault(RemoteConfigs::MoveGoldPurchaseSpecials, "MoveGoldPurchaseSpecials", ShippedSpecials);
  // Commas part the continues and underscores the items of one continue. From "0,1,1_2" a count of
  // 0 gives nothing, 1 a rocket, and 2 a rocket and a bomb.
  const std::string_view entry = EntryForContinue(Engine::Split(list, ','));
  Specials specials;
  if (entry == "0") return specials;
  for (const std::string_view code : Engine::Split(entry, '_'))
    if (specials.size() < 2) specials.push_back(GetEventRewardTypeForString(code));
  return specials;
}

bool ContinueOffer::IsFree() {
  return RemoteConfigs::FreeFirstPlayOnActive && GlobalSaveData::Level() < RemoteConfigs::FreeFirstPlayOnMaxLevel &&
         !GlobalSaveData::_freeFirstPlayUsed;
}

void ContinueOffer::CountPaidContinue() {
  // The number of amounts limits the counter for all lists: with 3 amounts it stays at 2.
  Level::MoveGoldPurchaseCount = std::clamp<int>(Level::MoveGoldPurchaseCount + 1, 0, ContinueAmounts().size() - 1);
}

bool ContinueOffer::HasAdLeft() {
  DateTime& last = AdSaveData::LastMoveAdWatchTime;
  if (const DateTime now = TimeManager::GetUtcTime(); last > now) {  // the clock was ahead
    // Otherwise the refill would wait until the clock had caught up with the future time and the
    // interval had passed as well.
    last = now;
    SaveManager::SaveClassAtFrameEnd<AdSaveData>();
  }
  if (TimeManager::GetUtcTime() - last >= std::chrono::minutes(RemoteConfigs::RewardedMoveADInterval))
    AdSaveData::MoveAdCurrentCount = RemoteConfigs::RewardedMoveADLimit;
  return AdSaveData::MoveAdCurrentCount > 0;
}

void ContinueOffer::CountAdContinue() {
  // The window starts with the first ad taken from a full count, so this test must precede the
  // decrement. With a limit of 3 and an interval of 60 minutes, ads at 12:00 and 12:30 leave 1,
  // and from 13:00 the count is 3 again.
  if (AdSaveData::MoveAdCurrentCount == RemoteConfigs::RewardedMoveADLimit)
    AdSaveData::LastMoveAdWatchTime = TimeManager::GetUtcTime();
  --AdSaveData::MoveAdCurrentCount;
  SaveManager::SaveClassAtFrameEnd<AdSaveData>();
}
