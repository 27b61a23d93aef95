/*
 * Binds a store row to one product and takes it from price to purchase. Initialize builds the
 * purchase handler, and the product data, rewards and visibility all follow from it. A purchase
 * comes back through OnPurchased, which tells the listeners unless the subclass declines to save
 * the rewards.
 */
#include "store/shop/AStoreUIItem.h"

#include <algorithm>

#include "sdk/core/MarketingSDK.h"
#include "sdk/core/iap/IAPManager.h"
#include "sdk/core/iap/IAPManagerSave.h"
#include "store/purchases/StoreUtils.h"

void AStoreUIItem::Initialize(Iap::ItemType itemType, int sortNumber, const std::string& productId, bool isOffer) {
  IAPItemType = itemType;
  IsOffer = isOffer;
  _sortNumber = sortNumber;
  _productId = productId;
  // Initialize may run again on the same row, so the previous handler is disposed of first.
  if (IAPPurchaseHandler) IAPPurchaseHandler->Dispose();
  const Action<IAPProductMeta> showPrice(
      this, [this](const IAPProductMeta& meta) { costText->text = StoreUtils::GetIAPCostText(meta); });
  // Fills the label from an empty record until the handler reports a price.
  showPrice({});
  IAPPurchaseHandler = std::make_shared<::IAPPurchaseHandler>(
      productId, [this](const std::string&) { return OnPurchased(); }, showPrice, nullptr);
  IAPItemRewards = StoreUtils::GetIAPItemRewardsFromIAPProductData(ProductData());
  CheckVisibility();
  OnInitialized();
}

bool AStoreUIItem::OnPurchased() {
  if (!ShouldSaveRewards()) return false;
  OnItemPurchased.Raise(*this);
  return true;
}

std::string AStoreUIItem::Title() const {
  return ProductData() ? StoreUtils::GetBundleContentInfoForLanguage(ProductData()->bundleContent).title : "";
}

bool AStoreUIItem::HasStock() const { return MarketingSDK::IAP().HasStock(_productId); }

bool AStoreUIItem::IsVisible() const {
  if (_isCollapsed || !HasStock()) return false;
  if (!ProductData() || !ProductData()->preRequisiteItemIds) return true;
  // One unsold prerequisite hides the row, while an empty list hides nothing.
  return std::ranges::all_of(*ProductData()->preRequisiteItemIds, [](const std::string& id) {
    IAPItemSoldData sold;
    return IAPManagerSave::TryGetIAPSaveData(id, sold) && sold.PurchasedCount >= 1;
  });
}
