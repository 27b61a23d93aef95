/*
 * Passes store actions and purchase results between the store's screens and the purchasing code.
 * The purchase signals identify a product by its id text, so listeners have to compare that id to
 * pick out their own purchase. Popups and warnings get their content as shared properties, while
 * product definitions and ad requests go by reference.
 */
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "foundation/signals/Signals.h"

class BaseStoreItem;
class StorePopupProps;
class StoreSuccessProps;
class WarningProps;
enum class IAPFailureReason : int;
struct RewardedAdRequest;
namespace Brivanta::MarketingSDK::Core::IAP {
struct IAPProductDefinition;
}

// The store. A purchase is requested, then started, and then succeeds or fails.
namespace Game::Modules::InAppPurchasing {
struct IAPManagerInitialized : ASignal<> {};
// Both values are strings, so swapping productId and screenName still compiles; the order in the
// comment is the only guide.
struct PurchaseIAPProductSucceeded : ASignal<std::string, std::string> {};    // productId, screenName
struct PurchaseIAPProductFailed : ASignal<std::string, IAPFailureReason> {};  // productId, failureReason
struct PurchaseIAPProductDelayed : ASignal<std::string> {};  // productId; paid, but not granted before it can be saved
struct AdditionalIAPProductsFetched : ASignal<> {};
struct PurchaseIAPStarted : ASignal<std::string> {};               // productId
struct PurchaseIAPProduct : ASignal<std::string, std::string> {};  // productId, purchaseScreen
// Naming a reference to a vector of an incomplete type is allowed, but code that fills or walks
// the vector needs the full definition of IAPProductDefinition.
struct FetchAdditionalIAPProducts
    : ASignal<const std::vector<Brivanta::MarketingSDK::Core::IAP::IAPProductDefinition>&> {};
struct IAPPurchasesRestored : ASignal<> {};
}  // namespace Game::Modules::InAppPurchasing
struct BaseStoreItemClicked : ASignal<Ref<BaseStoreItem>> {};
struct RequestShowStorePopup : ASignal<std::shared_ptr<StorePopupProps>> {};
struct RequestStoreSuccessPopup : ASignal<std::shared_ptr<StoreSuccessProps>> {};
struct RequestStorePopupClose : ASignal<> {};
struct RequestPrematurePurchasePopup : ASignal<> {};
struct StoreWarningRequested : ASignal<std::shared_ptr<WarningProps>> {};
struct RequestStoreRefresh : ASignal<> {};
struct RequestHideStoreAndOutOfMovePanels : ASignal<> {};
struct RequestSendIAPInfoUpdateForOffers : ASignal<> {};
struct RequestRewardedAd : ASignal<const RewardedAdRequest&> {};
