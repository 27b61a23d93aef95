/*
 * Keeps the list of paid purchases that still await their grant, and saves it after each change.
 * An id is added when a purchase completes and removed when its reward is given.
 */
#include "store/purchases/IAPManagerSaveData.h"

#include <algorithm>

#include "foundation/utils/Lists.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"

static const SaveDefinitionClass<IAPManagerSaveData> saved(SaveFieldType::Synced, "Quillmoor.Store.StoreSaveData");

void IAPManagerSaveData::ReceivePurchaseCompletedEvent(const std::string& productId) {
  PurchasedProductIds.push_back(productId);
  SaveManager::SaveClass<IAPManagerSaveData>();
}

void IAPManagerSaveData::GivenRewardsForPurchase(const std::string& productId) {
  // Erases a single entry, so a product bought twice stays pending once.
  const auto found = std::find(PurchasedProductIds.begin(), PurchasedProductIds.end(), productId);
  if (found != PurchasedProductIds.end()) PurchasedProductIds.erase(found);
  SaveManager::SaveClass<IAPManagerSaveData>();
}

bool IAPManagerSaveData::IsPending(const std::string& productId) {
  return Game::Common::Contains(PurchasedProductIds, productId);
}
