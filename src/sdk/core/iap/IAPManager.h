/*
 * Offers the catalogue's products for sale and answers questions about them, using one `IAPInfo`
 * held here and the engine's shared product store. `IsInitialized` and `RestorePurchase` go
 * straight to that store, while the catalogue, the screen name and the undelivered purchases are
 * state of the manager. A purchase returns nothing to its caller, so the outcome has to be taken
 * from the events. Catalogue lookups return a bool and fill an out parameter.
 */
#pragma once
#include <functional>
#include <optional>

#include "engine/base/Event.h"
#include "engine/device/ProductStore.h"
#include "sdk/core/ManagerBase.h"
#include "sdk/core/iap/IAPInfo.h"

namespace Brivanta::MarketingSDK::Core::IAP {

using PurchaseFailureReason = Engine::PurchaseFailure;
using AdditionalProductsFetchingFailureReason = Engine::FetchFailure;

// A product's title and price as the platform's store reports them.
struct ProductInfo {
  struct Meta {
    std::string title, description, currencyCode;
    double price = 0;
  };
  std::string id;
  Meta meta;

  // All members are held by value, so changing the copy leaves the original as it was.
  ProductInfo Clone() const { return *this; }
};

// Identifies a product to fetch from the platform's store.
struct IAPProductDefinition {
  std::string id, storeSpecificId;
  ProductType productType = ProductType::Consumable;
  bool premiumProvider = false;
};

// Sells the catalogue's products as in-app purchases. Product ids are the catalogue's `androidKey` values.
class IAPManager : public ManagerBase {
 public:
  explicit IAPManager(Engine::Loop& loop);
  void Initialize(const UnifiedConsentStatus& consentStatus, bool isFirstSession,
                  Engine::DateTime firstSessionTime) override;

  // Asks the store on each call, so there is no second flag here that could disagree with it.
  bool IsInitialized() const { return Engine::ProductStore::Current().IsInitialized(); }
  Engine::Event<> OnInitialized;

  // Listeners should be registered before this call, because the result is not returned.
  void PurchaseProduct(const std::string& productId, const std::string& screenName);
  // productId, info, receipt, screenName, isRestored. Rewards that listeners grant are saved together with the sale.
  Engine::Event<std::string, ProductInfo, std::string, std::string, bool> OnPurchaseCompleted;
  Engine::Event<std::string, PurchaseFailureReason, std::string> OnPurchaseFailed;  // productId, reason, message
  void RestorePurchase() { Engine::ProductStore::Current().Restore(); }
  Engine::Event<bool> OnTransactionsRestored;

  // The method has the same name as its return type. Within the class the short name would mean
  // the method, so the type is written with its full path. The reference is to the manager's own
  // member: copy it to keep a state that later updates do not change.
  const ::Brivanta::MarketingSDK::Core::IAP::IAPInfo& IAPInfo() const { return _info; }
  Engine::Event<std::vector<std::string>> OnIAPInfoUpdated;  // placements; empty for the whole catalogue
  // A plain function and not an event, so there is one at a time and a new assignment replaces the
  // former one. It gets a mutable reference and edits the catalogue in place.
  std::function<void(::Brivanta::MarketingSDK::Core::IAP::IAPInfo&)> PrepareInfo;  // may change what arrives
  void UpdateInfo(const ::Brivanta::MarketingSDK::Core::IAP::IAPInfo& info, const std::string& placements);

  bool TryGetMarketItem(const std::string& productId, MarketItemInfo& item, bool includeInactive = false) const;
  bool TryGetOfferItem(const std::string& productId, OfferItemInfo& item, bool includeInactive = false) const;
  bool TryGetIAPProductData(const std::string& productId, IAPProductData& data, bool includeInactive = false) const;
  bool TryGetMarketItemsWithPlacement(const std::string& placement, std::vector<MarketItemInfo>& items,
                                      bool includeInactive = false) const;
  bool TryGetOfferItemsWithPlacement(const std::string& placement, std::vector<OfferItemInfo>& items,
                                     bool includeInactive = false) const;
  bool HasStock(const std::string& productId) const;

  bool TryGetProductInfo(const std::string& productId, ProductInfo& info) const;
  std::optional<ProductInfo> GetProductInfoFromStoreId(const std::string& storeId) const;
  void FetchAdditionalProducts(const std::vector<IAPProductDefinition>& definitions);
  Engine::Event<> OnAdditionalProductsFetched;
  Engine::Event<AdditionalProductsFetchingFailureReason> OnAdditionalProductsFetchingFailed;

 private:
  void OnBought(const Engine::Purchase& purchase);
  void DeliverWaiting();
  void Deliver(const Engine::Purchase& purchase);
  void FetchUnknownProducts();
  std::vector<Engine::StoreProduct> Products() const;

  ::Brivanta::MarketingSDK::Core::IAP::IAPInfo _info;
  std::string _screenName;
  // Holds copies, so an entry stays valid after the purchase object passed to the manager is gone.
  std::vector<Engine::Purchase> _undelivered;
};

}  // namespace Brivanta::MarketingSDK::Core::IAP
