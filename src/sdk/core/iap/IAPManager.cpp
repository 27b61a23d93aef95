/*
 * Keeps the purchase catalogue, registers its products with the store and turns store purchases
 * into granted, recorded sales. Catalogue updates from remote config pass through UpdateInfo,
 * which stamps, prepares and merges them and then fetches products that the store does not know. A
 * purchase goes from OnBought to Deliver, or waits in _undelivered until loading is complete and
 * someone listens for it. Deliver uses the saved receipts to tell new purchases from repeated
 * ones, and confirms to the store after saving. Lookups by product id compare with androidKey, the
 * id under which Products() registers a product.
 */
#include "sdk/core/iap/IAPManager.h"

#include "engine/base/Text.h"
#include "engine/objects/Routine.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/MarketingSettings.h"
#include "sdk/core/analytics/AnalyticsManager.h"
#include "sdk/core/analytics/AppTrackingManager.h"
#include "sdk/core/iap/IAPManagerSave.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/TimeManager.h"

using Engine::ProductStore;

namespace Brivanta::MarketingSDK::Core::IAP {

namespace {

constexpr std::size_t RememberedReceipts = 100;

// Copies the first match in list order. Without a match the item stays untouched, so a caller's
// defaults survive.
template <class Lists, class Item>
bool Find(const Lists& lists, const std::string& productId, Item& item, bool includeInactive) {
  for (const auto& list : lists)
    for (const Item& each : list.items)
      if (each.iapData.iapKey.androidKey == productId && (includeInactive || each.iapData.isActive)) {
        item = each;
        return true;
      }
  return false;
}

template <class Lists, class Item>
bool FindPlacement(const Lists& lists, const std::string& placement, std::vector<Item>& items, bool includeInactive) {
  // Cleared first, so a failed search leaves an empty vector and not the caller's old items.
  items.clear();
  for (const auto& list : lists) {
    if (list.placement != placement) continue;
    for (const Item& item : list.items)
      if (includeInactive || item.iapData.isActive) items.push_back(item);
    // The first list with this placement decides. The result is true even if its items are all
    // inactive and the vector is empty.
    return true;
  }
  return false;
}

// Replaces the lists of the named placements with the new ones.
template <class Lists>
void Merge(Lists& lists, const Lists& fresh, const std::vector<std::string_view>& placements) {
  // A named placement that is absent from the new lists is thereby removed. With "home" and "shop"
  // stored and a new "shop" arriving under that name, "home" stays and the new "shop" goes to the
  // end.
  std::erase_if(lists, [&](const auto& list) {
    return std::find(placements.begin(), placements.end(), list.placement) != placements.end();
  });
  lists.insert(lists.end(), fresh.begin(), fresh.end());
}

template <class Lists>
void NoteArrival(Lists& lists) {
  // remainingTime counts from the arrival, so an update restarts it for the products it brings.
  for (auto& list : lists)
    for (auto& item : list.items) item.iapData.arrivalTime = TimeManager::GetUtcTime();
}

// Takes the title of the first language listed, whichever that is, and the internal name if there
// is none.
const std::string& StoreTitleOf(const IAPProductData& data) {
  return data.bundleContent.empty() ? data.name : data.bundleContent.front().title;
}

ProductInfo InfoOf(const Engine::StoreProduct& product) {
  return {product.id, {product.title, product.description, product.currency, product.price}};
}

}  // namespace

IAPManager::IAPManager(Engine::Loop& loop) : ManagerBase(loop) {
  ::MarketingSDK::RemoteConfig().OnIAPInfoUpdated.Add(
      this, [this](const std::shared_ptr<const ::Brivanta::MarketingSDK::Core::IAP::IAPInfo>& info,
                   const std::string& placements, auto) { UpdateInfo(*info, placements); });
  // Posted instead of called directly, so that waiting purchases are not delivered from inside the
  // loading event.
  const Engine::Action<> deliver(this, &IAPManager::DeliverWaiting);
  ::MarketingSDK::RemoteConfig().OnLoadingCompleted.Add(this, [deliver] { Engine::PostToMain(deliver); });
  ProductStore& store = ProductStore::Current();
  store.Initialized.Add(this, [this] {
    FetchUnknownProducts();
    OnInitialized.Raise();
  });
  store.Bought.Add(this, &IAPManager::OnBought);
  store.Failed.Add(this, [this](const std::string& productId, PurchaseFailureReason reason) {
    OnPurchaseFailed.Raise(productId, reason, "");
  });
  store.Restored.Add(this, [this](bool isSuccess) { OnTransactionsRestored.Raise(isSuccess); });
  store.Fetched.Add(this, [this] {
    FetchUnknownProducts();
    OnAdditionalProductsFetched.Raise();
  });
  store.FetchFailed.Add(this, [this](AdditionalProductsFetchingFailureReason reason) {
    OnAdditionalProductsFetchingFailed.Raise(reason);
  });
}

// Does nothing unless the settings ask for the test store.
void IAPManager::Initialize(const UnifiedConsentStatus&, bool, Engine::DateTime) {
  if (::MarketingSDK::Settings().useTestStore) ProductStore::Current().Initialize(Products());
}

std::vector<Engine::StoreProduct> IAPManager::Products() const {
  std::vector<Engine::StoreProduct> products;
  const auto add = [&products](const auto& lists) {
    for (const auto& list : lists)
      for (const auto& item : list.items) {
        const IAPProductData& data = item.iapData;
        // The cast relies on ProductType and Engine::ProductKind having the same values in the
        // same order. Change them together.
        products.push_back({data.iapKey.androidKey, StoreTitleOf(data), "", data.iapKey.usdPrice, "USD",
                            static_cast<Engine::ProductKind>(data.productType)});
      }
  };
  add(_info.marketList);
  add(_info.offerList);
  return products;
}

void IAPManager::UpdateInfo(const ::Brivanta::MarketingSDK::Core::IAP::IAPInfo& arrived,
                            const std::string& placements) {
  ::Brivanta::MarketingSDK::Core::IAP::IAPInfo info = arrived;
  NoteArrival(info.marketList);
  NoteArrival(info.offerList);
  // The hook sees only the part that has just arrived, already stamped with its arrival time, and
  // may edit it before it is merged.
  if (PrepareInfo) PrepareInfo(info);
  // The names are views into the placements string, which must outlive them; the event below gets
  // copies. "shop,offers" replaces two placements, while an empty string replaces the whole
  // catalogue and gives listeners an empty list.
  const std::vector<std::string_view> names =
      placements.empty() ? std::vector<std::string_view>() : Engine::Split(placements, ',');
  if (names.empty()) {
    _info = info;
  } else {
    Merge(_info.marketList, info.marketList, names);
    Merge(_info.offerList, info.offerList, names);
  }
  FetchUnknownProducts();
  OnIAPInfoUpdated.Raise(std::vector<std::string>(names.begin(), names.end()));
}

// The catalogue may arrive while the store is initializing or fetching, so this runs again after both.
void IAPManager::FetchUnknownProducts() {
  ProductStore& store = ProductStore::Current();
  std::vector<Engine::StoreProduct> products = Products();
  // Dropping known products is what ends the cycle: the Fetched event calls this method again, and
  // it stops once nothing is left to fetch.
  std::erase_if(products, [&store](const Engine::StoreProduct& product) { return store.Find(product.id); });
  if (IsInitialized() && !products.empty()) store.Fetch(std::move(products));
}

void IAPManager::PurchaseProduct(const std::string& productId, const std::string& screenName) {
  // Kept for Deliver, which runs later and takes the screen name from here. The next purchase call
  // overwrites it.
  _screenName = screenName;
  ProductStore::Current().Buy(productId);
}

// Nobody can grant a purchase while the game is loading, at the start or when its scene is reloaded.
void IAPManager::OnBought(const Engine::Purchase& purchase) {
  if (::MarketingSDK::RemoteConfig().IsLoadingCompleted() && !OnPurchaseCompleted.IsEmpty())
    Deliver(purchase);
  else
    _undelivered.push_back(purchase);
}

void IAPManager::DeliverWaiting() {
  // The member is emptied before the loop, because OnBought may put a purchase back into it.
  // Looping over the member itself would then break the iteration.
  for (const Engine::Purchase& purchase : std::exchange(_undelivered, {})) OnBought(purchase);
}

// Handles three cases: a new receipt is recorded and granted, a known one that is restored is
// granted again without being counted, and any other known one is reported as a duplicate. Each
// case ends with the confirmation.
void IAPManager::Deliver(const Engine::Purchase& purchase) {
  std::vector<std::string>& handled = IAPManagerSave::HandledReceipts;
  // The store redelivers purchases that were not confirmed before the game quit.
  const bool isHandled = std::find(handled.begin(), handled.end(), purchase.receipt) != handled.end();
  if (!isHandled || purchase.isRestored) {
    IAPProductData data;
    // Inactive products count too, since one may be withdrawn between sale and delivery. If the
    // product is not found, the data keeps its defaults and the payment grows by 0.
    TryGetIAPProductData(purchase.productId, data, true);
    if (!isHandled) {
      IAPItemSoldData& sold = IAPManagerSave::SoldItems[purchase.productId];
      sold.Id = purchase.productId;
      ++sold.PurchasedCount;
      sold.TotalPayment += data.iapKey.usdPrice;
      handled.push_back(purchase.receipt);
      // Drops the oldest receipt: the 101st pushes out the first. New ones must therefore be added
      // at the end.
      if (handled.size() > RememberedReceipts) handled.erase(handled.begin());
    }
    SaveManager::SaveClassAtFrameEnd<IAPManagerSave>();  // a listener may flush the saves immediately
    ProductInfo info;
    TryGetProductInfo(purchase.productId, info);
    // A restored purchase with an unknown receipt is counted above but not reported as revenue, as
    // the player paid for it earlier.
    if (!isHandled && !purchase.isRestored) {
      ::MarketingSDK::Analytics().Send(&AnalyticsPlatformBase::LogPurchaseEvent, data, info, purchase.receipt,
                                       _screenName);
      ::MarketingSDK::AppTracking().TrackPurchaseRevenueEvent(info.id, info.meta.price, info.meta.currencyCode);
    }
    // Raised before the last save request, so that rewards which listeners add to their saves can
    // be written before the confirmation.
    OnPurchaseCompleted.Raise(purchase.productId, info, purchase.receipt, _screenName, purchase.isRestored);
  } else {  // ends the wait of a buyer, if there is one
    OnPurchaseFailed.Raise(purchase.productId, PurchaseFailureReason::DuplicateTransaction, "");
  }
  // Confirm only after the sale and its rewards are on disk, so that the store redelivers it after a crash.
  SaveManager::SaveClassAtFrameEnd<IAPManagerSave>({this, [purchase] { ProductStore::Current().Confirm(purchase); }});
}

bool IAPManager::TryGetMarketItem(const std::string& productId, MarketItemInfo& item, bool includeInactive) const {
  return Find(_info.marketList, productId, item, includeInactive);
}

bool IAPManager::TryGetOfferItem(const std::string& productId, OfferItemInfo& item, bool includeInactive) const {
  return Find(_info.offerList, productId, item, includeInactive);
}

bool IAPManager::TryGetIAPProductData(const std::string& productId, IAPProductData& data, bool includeInactive) const {
  MarketItemInfo market;
  OfferItemInfo offer;
  // Market lists take precedence over offers. The local items keep the caller's data unchanged
  // when neither has the product.
  if (TryGetMarketItem(productId, market, includeInactive)) {
    data = std::move(market.iapData);
    return true;
  }
  if (!TryGetOfferItem(productId, offer, includeInactive)) return false;
  data = std::move(offer.iapData);
  return true;
}

bool IAPManager::TryGetMarketItemsWithPlacement(const std::string& placement, std::vector<MarketItemInfo>& items,
                                                bool includeInactive) const {
  return FindPlacement(_info.marketList, placement, items, includeInactive);
}

bool IAPManager::TryGetOfferItemsWithPlacement(const std::string& placement, std::vector<OfferItemInfo>& items,
                                               bool includeInactive) const {
  return FindPlacement(_info.offerList, placement, items, includeInactive);
}

bool IAPManager::HasStock(const std::string& productId) const {
  IAPProductData data;
  if (!TryGetIAPProductData(productId, data)) return false;
  IAPItemSoldData sold;
  IAPManagerSave::TryGetIAPSaveData(productId, sold);
  // With a stockCount of 3, two purchases leave stock and three do not; 0 is never in stock and -1
  // always is. An unknown or inactive product has already returned false.
  return data.stockCount < 0 || sold.PurchasedCount < data.stockCount;
}

bool IAPManager::TryGetProductInfo(const std::string& productId, ProductInfo& info) const {
  const Engine::StoreProduct* product = ProductStore::Current().Find(productId);
  // Copied, so the caller does not depend on the store's own object. An unknown product leaves
  // info untouched.
  if (product) info = InfoOf(*product);
  return product != nullptr;
}

std::optional<ProductInfo> IAPManager::GetProductInfoFromStoreId(const std::string& storeId) const {
  ProductInfo info;
  return TryGetProductInfo(storeId, info) ? std::optional(info) : std::nullopt;
}

void IAPManager::FetchAdditionalProducts(const std::vector<IAPProductDefinition>& definitions) {
  std::vector<Engine::StoreProduct> products;
  for (const IAPProductDefinition& each : definitions) {
    IAPProductData data;
    TryGetIAPProductData(each.id, data, true);
    // The catalogue is searched by the general id, but the store gets the specific one if there is
    // one. A product outside the catalogue is sent with an empty title and a price of 0; its type
    // comes from the definition in either case.
    products.push_back({each.storeSpecificId.empty() ? each.id : each.storeSpecificId, StoreTitleOf(data), "",
                        data.iapKey.usdPrice, "USD", static_cast<Engine::ProductKind>(each.productType)});
  }
  ProductStore::Current().Fetch(std::move(products));
}

}  // namespace Brivanta::MarketingSDK::Core::IAP
