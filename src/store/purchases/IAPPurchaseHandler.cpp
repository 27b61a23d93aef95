/*
 * Follows a set of products from catalogue record to granted purchase. On construction and on each
 * catalogue update the records are read again, and once every product has one, the store
 * information is checked and fetched where it is missing. When all of it is there the handler
 * becomes available and starts to listen for purchase results. A success is granted through the
 * delegate, whether it was just bought or sent again from the pending list. The callbacks of
 * Purchase are called just for the purchase that this handler started itself.
 */
#include "store/purchases/IAPPurchaseHandler.h"

#include <algorithm>

#include "foundation/signals/StoreSignals.h"
#include "foundation/utils/Lists.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/save/SaveTransaction.h"
#include "store/purchases/IAPManager.h"
#include "store/purchases/IAPManagerSaveData.h"
#include "store/purchases/StoreUtils.h"

namespace Purchasing = Game::Modules::InAppPurchasing;

namespace {

// Makes sure that a method is registered once, however often the flow gets here. The listener
// stays after the first signal until it is removed.
template <class Signal, class Method>
void ListenOnce(IAPPurchaseHandler* handler, Method method) {
  Signals::Get<Signal>().RemoveListener(handler, method);
  Signals::Get<Signal>().AddListener(handler, method);
}

void ReportPurchaseFailure(const std::string& productId, IAPFailureReason reason,
                           const IAPPurchaseHandler::FailureCallback& onFailed) {
  const auto warning = std::make_shared<WarningProps>();
  warning->iapFailureReason = reason;
  Signals::Get<StoreWarningRequested>().Dispatch(warning);
  onFailed(productId, reason);
}

}  // namespace

// For a single product, whose update callback does not need the id.
IAPPurchaseHandler::IAPPurchaseHandler(const std::string& productId, PurchaseCompletedDelegate onPurchased,
                                       const Action<::IAPProductMeta>& onUpdated,
                                       Action<IAPPurchaseHandler&> onInitialized)
    : OnProductUpdated(this, [onUpdated](const std::string&, const ::IAPProductMeta& meta) { onUpdated(meta); }),
      OnInitialized(std::move(onInitialized)),
      _purchaseCompletedDelegate(std::move(onPurchased)),
      _productIds{productId} {
  Construct();
}

IAPPurchaseHandler::IAPPurchaseHandler(std::vector<std::string> productIds, PurchaseCompletedDelegate onPurchased,
                                       Action<std::string, ::IAPProductMeta> onUpdated,
                                       Action<IAPPurchaseHandler&> onInitialized)
    : OnProductUpdated(std::move(onUpdated)),
      OnInitialized(std::move(onInitialized)),
      _purchaseCompletedDelegate(std::move(onPurchased)),
      _productIds(std::move(productIds)) {
  Construct();
}

void IAPPurchaseHandler::Construct() {
  // Publishes the store information that is already known, before any check of availability. If
  // all is ready, the next call can reach OnInitialized while the constructor is still running, so
  // the creator may not hold its pointer yet.
  FillDefaultProductMetas();
  OnIAPInfoUpdated();
  MarketingSDK::IAP().OnIAPInfoUpdated.Add(this, &IAPPurchaseHandler::OnIAPInfoUpdated);
}

void IAPPurchaseHandler::Dispose() {
  RemoveListeners();
  _purchaseCompletedDelegate = nullptr;
  _isAvailable = false;
  EndLife();  // ends all subscriptions, also within a dispatch that is running
}

void IAPPurchaseHandler::RemoveListeners() {
  OnPurchaseSuccess = {};
  OnPurchaseFailed = {};
  _purchasingProductId.clear();
}

// The first product id stands for the whole handler here, in IAPProductMeta and in the Purchase
// overload without an id. A missing record gives null, and ProductId then returns an empty text.
const IAPProductData* IAPPurchaseHandler::IAPProductData() const {
  const auto found = _productIds.empty() ? _iapProductData.end() : _iapProductData.find(_productIds.front());
  return found == _iapProductData.end() ? nullptr : &found->second;
}

std::string IAPPurchaseHandler::ProductId() const {
  return IAPProductData() ? IAPProductData()->iapKey.androidKey : "";
}

IAPProductMeta IAPPurchaseHandler::IAPProductMeta() const {
  const auto found = _productIds.empty() ? _iapProductMetas.end() : _iapProductMetas.find(_productIds.front());
  return found == _iapProductMetas.end() ? ::IAPProductMeta() : found->second;
}

// Stores the information and tells the subscriber in one step. For an unknown product it returns
// false and leaves the map as it was.
bool IAPPurchaseHandler::ReadMeta(const std::string& productId) {
  Iap::ProductInfo info;
  if (!MarketingSDK::IAP().TryGetProductInfo(productId, info)) return false;
  OnProductUpdated(productId, _iapProductMetas[productId] = StoreUtils::GetMeta(info));
  return true;
}

void IAPPurchaseHandler::FillDefaultProductMetas() {
  _iapProductMetas.clear();
  for (const std::string& id : _productIds) ReadMeta(id);
}

void IAPPurchaseHandler::OnIAPInfoUpdated() {
  UpdateIAPProductData();
  CheckAndStartInitializeFlow();
}

void IAPPurchaseHandler::UpdateIAPProductData() {
  _iapProductData.clear();
  for (const std::string& id : _productIds)
    if (::IAPProductData data; MarketingSDK::IAP().TryGetIAPProductData(id, data, true))
      _iapProductData[id] = std::move(data);
  // A record that has vanished or become inactive ends the availability. The flow that follows can
  // restore it when the catalogue allows.
  if (!AreAllRecordsActive()) _isAvailable = false;
}

bool IAPPurchaseHandler::AreAllRecordsActive() const {
  return std::ranges::all_of(_productIds, [this](const std::string& id) {
    return _iapProductData.contains(id) && _iapProductData.at(id).isActive;
  });
}

void IAPPurchaseHandler::CheckAndStartInitializeFlow() {
  const auto hasRecord = [this](const std::string& id) { return _iapProductData.contains(id); };
  // A missing record ends the flow quietly. The next catalogue update tries again.
  if (_isAvailable || !std::ranges::all_of(_productIds, hasRecord)) return;
  if (MarketingSDK::IAP().IsInitialized())
    CheckProductsAvailability();
  else
    ListenOnce<Purchasing::IAPManagerInitialized>(this, &IAPPurchaseHandler::CheckProductsAvailability);
}

void IAPPurchaseHandler::CheckProductsAvailability() {
  if (_isAvailable) return;
  // Starts from nothing, so that each product is read again and an old price does not count as
  // complete.
  _iapProductMetas.clear();
  if (std::ranges::any_of(_iapProductData, [](const auto& entry) { return !entry.second.isActive; })) return;

  std::vector<Iap::IAPProductDefinition> definitions;
  bool isComplete = true;
  for (const std::string& id : _productIds) {
    if (ReadMeta(id)) continue;
    isComplete = false;
    if (const auto found = _iapProductData.find(id); found != _iapProductData.end())
      definitions.push_back({id, id, found->second.productType, found->second.premiumProvider});
    else
      Log::Error("Couldn't check iap product because couldn't find IAPProductData for: {}", id);
  }
  if (isComplete) return Initialized();
  // Listens before it asks, so that the answer can't be missed.
  ListenOnce<Purchasing::AdditionalIAPProductsFetched>(this, &IAPPurchaseHandler::OnAdditionalProductsFetched);
  Signals::Get<Purchasing::FetchAdditionalIAPProducts>().Dispatch(definitions);
}

void IAPPurchaseHandler::OnAdditionalProductsFetched() {
  bool isComplete = true;
  // The signal is shared, so it may belong to another handler's products. With a known and b still
  // missing, a is not read again, b is tried, and the listener stays for the next batch.
  for (const std::string& id : _productIds) isComplete &= _iapProductMetas.contains(id) || ReadMeta(id);
  if (!isComplete) return;
  Signals::Get<Purchasing::AdditionalIAPProductsFetched>().RemoveListener(
      this, &IAPPurchaseHandler::OnAdditionalProductsFetched);
  Initialized();
}

void IAPPurchaseHandler::Initialized() {
  if (!AreAllRecordsActive()) return;  // the catalogue has changed during the wait
  // OnInitialized may release the last owner of this handler, and the local pointer keeps the
  // object alive for the lines after it. A handler disposed in the callback must not subscribe
  // again.
  const auto keepAlive = weak_from_this().lock();
  _isAvailable = true;
  OnInitialized(*this);
  if (HasEnded()) return;
  ListenOnce<Purchasing::PurchaseIAPProductFailed>(this, &IAPPurchaseHandler::OnProductFailed);
  // Purchases left pending from earlier can be granted from here on, as IAPManager sends them
  // again.
  ListenOnce<Purchasing::PurchaseIAPProductSucceeded>(this, &IAPPurchaseHandler::OnProductSucceeded);
}

void IAPPurchaseHandler::Purchase(const std::string& screenName, SuccessCallback onComplete, FailureCallback onFailed) {
  Purchase(ProductId(), screenName, std::move(onComplete), std::move(onFailed));
}

void IAPPurchaseHandler::Purchase(const std::string& productId, const std::string& screenName,
                                  SuccessCallback onComplete, FailureCallback onFailed) {
  const std::string id = productId;  // a callback may change what the argument refers to
  // Drops the callbacks of an earlier purchase, which will not be called any more.
  RemoveListeners();
  if (!MarketingSDK::IAP().HasStock(id)) return ReportPurchaseFailure(id, IAPFailureReason::OutOfStock, onFailed);
  if (Iap::ProductInfo info; !Purchasing::IAPManager::TryGetProductInfo(id, info))
    return ReportPurchaseFailure(id, IAPFailureReason::PurchaseCancelled, onFailed);
  // The callbacks and the id are set before the dispatch, because without a network the failure
  // arrives while it is still running, and OnProductFailed compares the id.
  OnPurchaseSuccess = std::move(onComplete);
  OnPurchaseFailed = std::move(onFailed);
  _purchasingProductId = id;
  Signals::Get<Purchasing::PurchaseIAPProduct>().Dispatch(id, screenName);
}

void IAPPurchaseHandler::OnProductSucceeded(const std::string& productId, const std::string&) {
  if (!Game::Common::Contains(_productIds, productId)) return;
  const auto keepAlive = weak_from_this().lock();
  bool isGranted = false;
  {
    const SaveTransaction transaction;
    const PurchaseCompletedDelegate grant = _purchaseCompletedDelegate;  // it may dispose this handler
    // A missing delegate or one that returns false leaves the purchase pending, and IAPManager
    // sends it again later. The transaction spans the grant and the removal, and ends before the
    // callbacks run.
    isGranted = grant && grant(productId);
    if (isGranted) IAPManagerSaveData::GivenRewardsForPurchase(productId);
  }
  // A purchase that was sent again from the pending list ends here, granted but without a
  // callback.
  if (productId != _purchasingProductId) return;
  // Copies, because RemoveListeners clears the members. It runs before the callbacks, so that a
  // purchase started within one keeps its own callbacks and id.
  const SuccessCallback onSuccess = OnPurchaseSuccess;
  const FailureCallback onFailed = OnPurchaseFailed;
  RemoveListeners();
  if (isGranted)
    onSuccess(productId);
  else
    onFailed(productId, IAPFailureReason::LostConnection);  // it stays pending
}

void IAPPurchaseHandler::OnProductFailed(const std::string& productId, IAPFailureReason reason) {
  // The signal goes to every listening handler, so failures of products that this one is not
  // buying are ignored.
  if (!IsPurchasing() || productId != _purchasingProductId) return;
  const FailureCallback onFailed = OnPurchaseFailed;
  RemoveListeners();
  ReportPurchaseFailure(productId, reason, onFailed);
}
