/*
 * Brings purchases and milestone rewards from older builds into the current save data. Each
 * migration is skipped for newer build numbers or when its saved flag is set, and sets that flag
 * once its work is done.
 */
#include "app/game/OldPlayers.h"

#include "app/game/GameManager.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/iap/IAPManager.h"
#include "sdk/core/iap/IAPManagerSave.h"
#include "sdk/core/save/SaveManager.h"
#include "store/purchases/IAPManagerSaveData.h"
#include "store/retention/MilestoneRewards.h"

namespace {

// Both limits are inclusive: 495 still has its bundles migrated, 496 does not.
constexpr int LastBuildWithBundles = 495, LastBuildWithoutMilestones = 527;

// The store provides no exchange rates, so prices in other currencies count as 0.
double DollarsOf(const std::string& productId) {
  // A product that is not found also counts as 0.
  Brivanta::MarketingSDK::Core::IAP::ProductInfo info;
  return MarketingSDK::IAP().TryGetProductInfo(productId, info) && info.meta.currencyCode == "USD" ? info.meta.price
                                                                                                   : 0;
}

}  // namespace

void OldPlayers::CheckIAPPaymentsForOldUsers() {
  if (GameManager::InstalledBuildNumber() > LastBuildWithBundles || GlobalSaveData::OldIAPPaymentsChecked) return;
  for (const auto& [id, bundle] : IAPManagerSaveData::SavedBundles) {
    if (bundle.soldCount < 1) continue;
    IAPItemSoldData& sold = IAPManagerSave::SoldItems[id];
    sold.Id = id;
    // Adds to what is already recorded. Three sales at 4.99 USD add 3 and 14.97; in another
    // currency they add 3 and 0. Running it twice would double the figures, hence the flag.
    sold.PurchasedCount += bundle.soldCount;
    sold.TotalPayment += bundle.soldCount * DollarsOf(id);
  }
  GlobalSaveData::OldIAPPaymentsChecked = true;
  SaveManager::SaveClassAtFrameEnd<IAPManagerSave>();
  SaveManager::SaveClassAtFrameEnd<GlobalSaveData>();
}

void OldPlayers::CheckMilestoneRewardsForOldUsers() {
  if (GameManager::InstalledBuildNumber() > LastBuildWithoutMilestones || GlobalSaveData::OldMilestoneRewardsChecked)
    return;
  // The last match in the list wins. With steps 1, 2 and 3 at levels 10, 20 and 50, a player on
  // level 25 gets 2.
  for (const auto& milestone : MilestoneRewardsRemoteSettings::Milestones())
    if (milestone.Level <= GlobalSaveData::Level()) MilestoneRewardsSaveData::LastWonMilestoneReward = milestone.Step;
  GlobalSaveData::OldMilestoneRewardsChecked = true;
  SaveManager::SaveClassAtFrameEnd<MilestoneRewardsSaveData>();
  SaveManager::SaveClassAtFrameEnd<GlobalSaveData>();
}
