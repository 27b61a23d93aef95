/*
 * Connects the game's purchase signals with the SDK. A request is checked for a network, announced
 * as started and passed on after a wait for other devices. A completed purchase is first written
 * to the saved pending list and then announced, or reported as delayed while saving is not safe.
 * OnFrame announces the entries of that list again at intervals, until a handler grants them and
 * so removes them. Fetches of additional products go through a fetcher owned here.
 */
#include "store/purchases/IAPManager.h"

#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/device/DeviceState.h"
#include "foundation/managers/OtherDevices.h"
#include "foundation/signals/StoreSignals.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"
#include "sdk/core/save/SaveManager.h"
#include "store/purchases/IAPManagerSaveData.h"
#include "store/purchases/LocalCatalogue.h"
#include "store/purchases/WarningProps.h"

namespace Game::Modules::InAppPurchasing {

ENGINE_COMPONENT(IAPManager);

void IAPManager::OnCreated() {
  Singleton::OnCreated();
  // A second instance must not subscribe, or each SDK event would be handled twice.
  if (!IsInstance()) return;
  CreateAdditionalProductFetcher();
  Engine::Loop::Of<LocalCatalogue>();
  MarketingSDK::RemoteConfig().OnLoadingCompleted.Add(this, &IAPManager::Initialize);

  Iap::IAPManager& sdk = MarketingSDK::IAP();
  sdk.OnInitialized.Add(this, [] { Signals::Get<IAPManagerInitialized>().Dispatch(); });
  sdk.OnPurchaseCompleted.Add(
      this, [this](const std::string& productId, const Iap::ProductInfo&, const std::string& /*receipt*/,
                   const std::string& screenName, bool /*isRestored*/) { OnPurchaseCompleted(productId, screenName); });
  sdk.OnPurchaseFailed.Add(this, [](const std::string& id, Iap::PurchaseFailureReason reason, const std::string&) {
    // Apart from a duplicate transaction, every failure reaches the game as PurchaseCancelled.
    const bool isDuplicate = reason == Iap::PurchaseFailureReason::DuplicateTransaction;
    Signals::Get<PurchaseIAPProductFailed>().Dispatch(
        id, isDuplicate ? IAPFailureReason::DuplicateTransaction : IAPFailureReason::PurchaseCancelled);
  });
  sdk.OnTransactionsRestored.Add(this, [](bool isSuccess) {
    if (isSuccess) Signals::Get<IAPPurchasesRestored>().Dispatch();
  });

  Signals::Get<RequestSendIAPInfoUpdateForOffers>().AddListener(this, &IAPManager::SendIAPInfoUpdateForOffers);
  Signals::Get<PurchaseIAPProduct>().AddListener(this, &IAPManager::PurchaseProduct);
  Signals::Get<FetchAdditionalIAPProducts>().AddListener(this, &IAPManager::FetchAdditionalProducts);
}

void IAPManager::Initialize() {
  if (std::exchange(_isInitialized, true)) return;
  // Covers an SDK that was ready before the remote config had loaded. IAPManagerInitialized can
  // therefore be sent twice, and its listeners have to cope with that.
  if (MarketingSDK::IAP().IsInitialized()) Signals::Get<IAPManagerInitialized>().Dispatch();
}

void IAPManager::CreateAdditionalProductFetcher() {
  // Called from OnCreated and again before each fetch request, so an existing fetcher with its
  // queue must be kept.
  if (_additionalProductFetcher) return;
  _additionalProductFetcher = std::make_unique<AdditionalProductFetcher>(*this);
  _additionalProductFetcher->OnFetchComplete.Add(this, [] { Signals::Get<AdditionalIAPProductsFetched>().Dispatch(); });
}

void IAPManager::FetchAdditionalProducts(const std::vector<Iap::IAPProductDefinition>& definitions) {
  CreateAdditionalProductFetcher();
  _additionalProductFetcher->AddProducts(definitions);
}

void IAPManager::SendIAPInfoUpdateForOffers() {
  MarketingSDK::BackendServiceManager().RequestIAPInfoUpdate("limited_offers,rescue_offers,multi_offers");
  Engine::Loop::Of<LocalCatalogue>().RefreshLimitedOffers();
}

bool IAPManager::TryGetProductInfo(const std::string& productId, Iap::ProductInfo& productInfo) {
  if (MarketingSDK::IAP().TryGetProductInfo(productId, productInfo)) return true;
  Log::Warning("Product info for {} is null", productId);
  // Clears what the caller passed in, so that data of an earlier product is not taken for this
  // one.
  productInfo = {};
  return false;
}

void IAPManager::RestorePurchase() { MarketingSDK::IAP().RestorePurchase(); }

void IAPManager::PurchaseProduct(const std::string& productId, const std::string& purchaseScreen) {
  // Without a network the failure is sent at once, within the caller's own dispatch, and
  // PurchaseIAPStarted is not sent.
  if (Engine::DeviceState::Current().network == Engine::Reachability::None)
    return Signals::Get<PurchaseIAPProductFailed>().Dispatch(productId, IAPFailureReason::LostConnection);
  Signals::Get<PurchaseIAPStarted>().Dispatch(productId);
  // Another device may have bought it already.
  OtherDevices::Await(3, {this, [productId, purchaseScreen] {
                            MarketingSDK::IAP().PurchaseProduct(
                                productId, TallymetricEventHelper::ToSnakeCase(purchaseScreen).value_or(""));
                          }});
}

void IAPManager::OnPurchaseCompleted(const std::string& productId, const std::string& screenName) {
  // Restarts the interval, so that OnFrame does not announce the same purchase again right after
  // this.
  _purchaseCheckerTimer = 0;
  // The entry has to be in the list before the success is sent. A handler that grants the purchase
  // removes it during that dispatch, and an entry added afterwards would stay and be granted a
  // second time.
  IAPManagerSaveData::ReceivePurchaseCompletedEvent(productId);
  if (SaveManager::IsSafe())
    Signals::Get<PurchaseIAPProductSucceeded>().Dispatch(productId, screenName);
  else
    Signals::Get<PurchaseIAPProductDelayed>().Dispatch(productId);
}

void IAPManager::OnFrame() {
  _purchaseCheckerTimer += Time::UnscaledDelta();
  if (_purchaseCheckerTimer < _purchaseCheckCooldown) return;
  _purchaseCheckerTimer = 0;
  const std::vector<std::string>& pending = IAPManagerSaveData::PurchasedProductIds;
  // The timer has been reset already, so an unsafe moment costs another full interval of 10
  // seconds.
  if (pending.empty() || !SaveManager::IsSafe()) return;
  // Runs backwards because a grant shortens the list, and a dispatch may remove several entries,
  // hence the second check of the index. With [a, b, a], index 2 sends a and its grant erases the
  // first a, which leaves [b, a]. Index 1 then sends the other a, and index 0 sends b.
  for (std::size_t i = pending.size(); i-- > 0;) {
    if (i >= pending.size()) continue;
    const std::string productId = pending[i];  // a copy, because the grant removes an entry
    // The list holds just product ids, so the screen of the original purchase is not known here.
    Engine::Guarded([&] { Signals::Get<PurchaseIAPProductSucceeded>().Dispatch(productId, "undefined"); });
  }
}

}  // namespace Game::Modules::InAppPurchasing
