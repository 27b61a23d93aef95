/*
 * Carries one offer from the catalogue through the save to the purchase and the grant. PickOffer
 * chooses a product and points the purchase handler at it, then the product's data is copied into
 * the save and announced to the widgets. Buy starts the purchase, and OnPurchased grants the
 * rewards and clears the offer. No new pick is made while a purchase runs; it is noted and made up
 * for afterwards. Won levels and the session number decide when the popup may open by itself.
 */
#include "store/offers/limited/LimitedTimeOffersEventManager.h"

#include <algorithm>

#include "analytics/TallymetricEventHelper.h"
#include "analytics/service/SessionHelperSave.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/objects/EverySecond.h"
#include "events/framework/EventSystemRemoteConfigs.h"
#include "foundation/enums/EconomyWords.h"
#include "foundation/signals/OfferSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "foundation/signals/StoreSignals.h"
#include "foundation/utils/Lists.h"
#include "meta/rewards/RewardGrants.h"
#include "sdk/core/analytics/records/EconomyRecords.h"
#include "sdk/core/iap/IAPManager.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/TimeManager.h"
#include "store/offers/limited/LimitedTimeOffersEventPopupProperties.h"
#include "store/purchases/IAPManagerSaveData.h"
#include "store/purchases/LocalCatalogue.h"
#include "store/purchases/StoreRewards.h"
#include "store/purchases/StoreUtils.h"

ENGINE_COMPONENT(LimitedTimeOffersEventManager);

namespace {

using LimitedSettings = LimitedTimeOffersEventRemoteSettings;
using LimitedSave = LimitedTimeOffersEventSaveData;

// Returns a reference to the static save field, so assigning through it changes the save data
// itself. Writing it to storage is a separate step.
std::optional<LimitedTimeOffersEventData>& SavedOffer() { return LimitedSave::limitedTimeOffersEventData; }

std::vector<std::string> ActiveLimitedProductIds() {
  std::vector<Iap::OfferItemInfo> items;
  MarketingSDK::IAP().TryGetOfferItemsWithPlacement(LimitedTimeOffersEventManager::PlacementName, items);
  std::vector<std::string> ids;
  for (const Iap::OfferItemInfo& item : items) ids.push_back(item.iapData.iapKey.androidKey);
  return ids;
}

// A paid offer that still has to be granted comes first. A sold-out one is not offered again.
std::optional<std::string> ChooseLimitedProductId() {
  std::vector<std::string> ids = ActiveLimitedProductIds();
  // Looked for before the stock is checked, because the purchase may have used up the last of it,
  // and the filter below would then drop an offer that is still owed to the player.
  if (const auto paid = std::ranges::find_if(ids, &IAPManagerSaveData::IsPending); paid != ids.end()) return *paid;
  std::erase_if(ids, [](const std::string& id) { return !MarketingSDK::IAP().HasStock(id); });
  if (ids.empty()) return std::nullopt;
  // A negative index turns into a huge unsigned one, so a single comparison covers both ends. With
  // two ids, index 1 takes the second, while -1 and 5 both take the first.
  const auto index = static_cast<std::size_t>(LimitedSettings::UseTempIndex);
  return ids[index < ids.size() ? index : 0];
}

}  // namespace

void LimitedTimeOffersEventManager::OnCreated() {
  using Self = LimitedTimeOffersEventManager;
  OnlineBaseEventManager::OnCreated();
  // Only the accepted instance subscribes, so that one request is not handled by two managers.
  if (!IsInstance()) return;
  Signals::Get<RequestLimitedTimeOffersEventIAPBuyOperation>().AddListener(this, &Self::Buy);
  Signals::Get<RequestResetLimitedTimeOffersEventData>().AddListener(this, &Self::Reset);
  Signals::Get<Game::Modules::InAppPurchasing::PurchaseIAPProductSucceeded>().AddListener(this,
                                                                                          &Self::OnAnyProductSucceeded);
  MarketingSDK::IAP().OnIAPInfoUpdated.Add(this, &Self::OnIAPInfoUpdated);
  HasAutoUIAnimationMenuRewardSequence = true;
}

void LimitedTimeOffersEventManager::OnLoadingCompleted() {
  PickOffer();
  // Stops the routine of an earlier loading, or two of them would announce every second. The pick
  // comes before it, so wasRunning starts from the offer just chosen.
  _secondsRoutine.Stop();
  // The second in which the offer ends is announced too, so that its button goes, and the next offer is asked for.
  _secondsRoutine = StartRoutine(Engine::EverySecond([this, wasRunning = IsOfferRunning()]() mutable {
    if (wasRunning || IsOfferRunning()) AnnounceUpdate();
    // An offer that ran out is still saved, while one that was bought or withdrawn has been
    // cleared. Only the first case asks for new offers here.
    if (wasRunning && SavedOffer() && !IsOfferRunning()) Signals::Get<RequestSendIAPInfoUpdateForOffers>().Dispatch();
    wasRunning = IsOfferRunning();
  }));
}

bool LimitedTimeOffersEventManager::IsOfferRunning() {
  return Instance() && Instance()->CanShowInMainMenu(EventButtonShowType::Normal);
}

bool LimitedTimeOffersEventManager::CanShowInMainMenu(EventButtonShowType) {
  // The comparison is strict, so the offer is over at the very moment of its end time.
  return LimitedSettings::LimitedTimeOffersEventIsActive && SavedOffer() &&
         TimeManager::GetSystemTime() < SavedOffer()->expireDateTime;
}

void LimitedTimeOffersEventManager::OnIAPInfoUpdated(const std::vector<std::string>& placements) {
  // Updates that come too early are dropped, since OnLoadingCompleted makes a pick of its own.
  if (!MarketingSDK::RemoteConfig().IsLoadingCompleted()) return;
  // An empty list is taken as an update of all placements.
  if (placements.empty() || Game::Common::Contains(placements, PlacementName)) PickOffer();
}

// The store may deliver the purchase of an offer whose turn has ended since.
void LimitedTimeOffersEventManager::OnAnyProductSucceeded(const std::string& productId, const std::string&) {
  // The current product is left to the handler already set up for it. For another pending one of
  // this placement a new pick is enough, because ChooseLimitedProductId puts pending products
  // first.
  const bool isCurrent = SavedOffer() && SavedOffer()->iapKeyInfo.androidKey == productId;
  if (!isCurrent && IAPManagerSaveData::IsPending(productId) &&
      Game::Common::Contains(ActiveLimitedProductIds(), productId))
    PickOffer();
}

void LimitedTimeOffersEventManager::PickOffer() {
  // Set on each call, so a pick that goes through also clears an earlier deferral. Changing the
  // handler or the saved offer in mid-purchase would leave OnPurchased comparing against the wrong
  // product.
  _isPickDeferred = IsPurchasing();
  if (_isPickDeferred) return;
  const std::optional<std::string> productId = ChooseLimitedProductId();
  if (!productId) return ClearOffer();
  // A handler that already serves this product is kept. Otherwise it is configured anew, with the
  // same refresh for both of its callbacks.
  if (!IsIAPInitialized() || IAPPurchaseHandler()->ProductId() != *productId) {
    const auto refresh = [this] { CheckOrUpdateLimitedTimeOffersEventData(); };
    ConfigureForIAP({*productId}, [this](const std::string& id) { return OnPurchased(id); }, {this, refresh},
                    {this, refresh});
  }
  // Also called directly, because a kept handler is given no new callbacks here while the
  // catalogue data under the same id may have changed. It returns early if the handler is not
  // available yet.
  CheckOrUpdateLimitedTimeOffersEventData();
}

void LimitedTimeOffersEventManager::ClearOffer() {
  SavedOffer().reset();
  AnnounceUpdate();
}

// The signal reaches the banner and the popup, and DataUpdated is the call to the base class.
void LimitedTimeOffersEventManager::AnnounceUpdate() {
  Signals::Get<LimitedTimeOffersEventDataUpdated>().Dispatch();
  DataUpdated();
}

void LimitedTimeOffersEventManager::CheckOrUpdateLimitedTimeOffersEventData() {
  if (!LimitedSettings::LimitedTimeOffersEventIsActive || !IsIAPInitialized() || IsPurchasing()) return;
  const std::string productId = IAPPurchaseHandler()->ProductId();
  const bool hadOffer = SavedOffer().has_value();
  // Read from the catalogue, because the handler may hear of an update only after the manager.
  IAPProductData product;
  Iap::ProductInfo info;
  if (!MarketingSDK::IAP().TryGetIAPProductData(productId, product) ||
      !MarketingSDK::IAP().TryGetProductInfo(productId, info)) {
    ClearOffer();
    // Asked for only when an offer has really gone, so repeated checks without a product do not
    // refresh the store each time.
    if (hadOffer) Signals::Get<RequestStoreRefresh>().Dispatch();
    return;
  }

  // An existing offer is changed in place, even for another product, so its two level countdowns
  // carry over. Only a new one starts with both at zero.
  LimitedTimeOffersEventData& offer = hadOffer ? *SavedOffer() : SavedOffer().emplace();
  // Has to be worked out before iapKeyInfo is overwritten below, or no product would ever count as
  // new.
  const bool isNewProduct = offer.iapKeyInfo.androidKey != productId;
  offer.iapProductMeta = StoreUtils::GetMeta(info);
  offer.iapKeyInfo = product.iapKey;
  // The player's other device saves it too. A few seconds must not look like a change, or two devices in use would load
  // each other's saves without end.
  const DateTime end = StoreUtils::GetDisplayEndTimeForIAPProductData(product);
  // For the same running product, an end that moved by 20 seconds is ignored and one that moved by
  // five minutes is taken over. A new product or an ended offer takes the new end at once.
  if (isNewProduct || !IsOfferRunning() || std::chrono::abs(end - offer.expireDateTime) > std::chrono::minutes(1))
    offer.expireDateTime = end;
  offer.iapItemRewards = StoreUtils::GetIAPItemRewardsFromIAPProductData(&product);
  offer.badge = product.badge.empty() ? "<color=#fccd02>90%</color>" : product.badge.front().text;
  const Iap::BundleContent content = StoreUtils::GetBundleContentInfoForLanguage(product.bundleContent);
  offer.title = product.bundleContent.empty() ? "One Time Only Offer" : content.title;
  offer.description = product.bundleContent.empty() ? "Special Rewards" : content.description;

  // Comes after the end time is set, because IsOfferRunning compares against it. The flag lets the
  // join event go out once, until Reset clears it. The event takes the English title, so it does
  // not vary with the player's language.
  if (!LimitedSave::Unlocked && IsOfferRunning()) {
    LimitedSave::Unlocked = true;
    LimitedSave::UnlockedSessionId = SessionHelperSave::SessionCount;
    TallymetricEventHelper::SendBundleJoinEvent(productId, BundleType::limited_offer,
                                                StoreUtils::GetBundleContentInfoForEnglish(product.bundleContent).title,
                                                GameScreenNames::MainMenu, {}, product.id);
  }
  SaveManager::SaveClassAtFrameEnd<LimitedSave>();
  AnnounceUpdate();
  // Tied to a new product, since this method also runs for plain updates of the same one.
  if (isNewProduct) Signals::Get<RequestStoreRefresh>().Dispatch();
}

// Without a saved offer or a connection it returns without calling onComplete, so a caller must
// not count on an answer to every request.
void LimitedTimeOffersEventManager::Buy(const std::string& screenName, const Action<bool>& onComplete) {
  if (!SavedOffer()) return;
  if (!IsIAPInitialized() || !MarketingSDK::IsConnectedToInternet())
    return ShowInfoDialog(internetConnectionNeededLocalizedString);
  const auto finish = [this, onComplete](bool isSuccess) {
    return [this, onComplete, isSuccess] {
      // The caller hears the result first, and only then may a deferred pick replace the offer.
      onComplete(isSuccess);
      if (_isPickDeferred) PickOffer();
    };
  };
  IAPPurchaseHandler()->Purchase(SavedOffer()->iapKeyInfo.androidKey, screenName, {this, finish(true)},
                                 {this, finish(false)});
}

bool LimitedTimeOffersEventManager::OnPurchased(const std::string& productId) {
  // Another product is refused without a grant, because the rewards are taken from the saved offer
  // and would not belong to it.
  if (!SavedOffer() || SavedOffer()->iapKeyInfo.androidKey != productId) return false;
  const MenuRewardsDatas records = Game::Common::Utils::GetMenuRewardsDatas(SavedOffer()->GetRewards(), true);
  const bool playsRewards = IsPurchasing();  // not for a purchase of an earlier run
  Game::Common::Utils::SaveRewards(records, playsRewards,
                                   DiffInfo{DiffReason::limited_time_offers_event, DiffReasonAction::iap_claim, "1", 1},
                                   true);
  // No banner or popup is waiting for such a purchase, so it gets a display of its own. The title
  // is read here, before ClearOffer empties the optional.
  if (!playsRewards) StoreRewards::ShowLatePurchase(records, SavedOffer()->title);
  SaveManager::SaveClass<LimitedSave>();
  ClearOffer();
  return true;
}

// Returns the player to the state before the unlock, then asks both the backend and the local
// catalogue for offers. The offer is filled in again by the next pick.
void LimitedTimeOffersEventManager::Reset() {
  SavedOffer().reset();
  LimitedSave::IsPopupEverOpened = LimitedSave::Unlocked = false;
  LimitedSave::UnlockedSessionId = 0;
  MarketingSDK::BackendServiceManager().RequestIAPInfoUpdate(PlacementName);
  Engine::Loop::Of<LocalCatalogue>().RefreshLimitedOffers();
}

void LimitedTimeOffersEventManager::OnLevelFinished(bool isSuccess) {
  if (!isSuccess) return;
  // The shipped offers begin at a level and are restocked by day, and a player who keeps winning causes no other
  // refresh.
  if (!LimitedSave::Unlocked || !SavedOffer()) return Engine::Loop::Of<LocalCatalogue>().RefreshLimitedOffers();
  if (!IsOfferRunning()) return;
  // Only won levels count, and only while the offer runs. From 5, five wins bring a countdown to
  // 0, which CanShowAutoPopup accepts. Further wins take it below zero, and it stays due.
  --SavedOffer()->autoPopupRemainingLevelToShow;
  --SavedOffer()->conditionalAutoPopRemainingLevelsToShow;
  SaveManager::SaveClassAtFrameEnd<LimitedSave>();
}

int LimitedTimeOffersEventManager::GetConditionalAutoPopRemainingLevelsToShow() {
  // Without an offer the full interval is reported, as if a popup had just been shown.
  return SavedOffer() ? SavedOffer()->conditionalAutoPopRemainingLevelsToShow
                      : EventSystemRemoteConfigs::AutoPopConditionsMinLevelInterval;
}

bool LimitedTimeOffersEventManager::WillMakeActionAfterMenuRewards() {
  const bool isSessionStart = EventSystemController::EventSystemState() == EventSystemState::SessionStart;
  // With an unlock in session 7, the start of a session is compared with 8 and any other moment
  // with 7. The popup can thus follow in the session of the unlock or at the start of the next.
  return CanShowAutoPopup(LimitedSave::UnlockedSessionId + (isSessionStart ? 1 : 0));
}

bool LimitedTimeOffersEventManager::CanShowAutoPopup(int sessionToCheck) {
  constexpr int Never = 0, AfterEveryInterval = 2;
  if (!IsOfferRunning() || !LimitedSave::Unlocked) return false;
  // A conditional popup passes over the type, the level countdown and the lost level tested below.
  // It still needs a running, unlocked offer.
  if (EventSystemController::LimitedOffersConditions().CanPlayConditionalPop) return true;
  const int type = LimitedSettings::LimitedTimeOfferAutoPopupType;
  if (EventSystemController::EventSystemState() == EventSystemState::LevelEndLose || type == Never) return false;
  // The countdown must be used up in either case. With AfterEveryInterval the session number no
  // longer matters.
  return SavedOffer()->autoPopupRemainingLevelToShow < 1 &&
         (SessionHelperSave::SessionCount == sessionToCheck || type == AfterEveryInterval);
}

void LimitedTimeOffersEventManager::EventManagerOnMenuRewardsDataAnimationFinished(AutoPopTriggerType trigger) {
  // Both countdowns start again whichever trigger opened the popup, so one kind does not follow
  // directly on the other. value() throws without a saved offer, which is why the next line can
  // use the arrow.
  SavedOffer().value().autoPopupRemainingLevelToShow = LimitedSettings::LimitedTimeOfferAutoPopLevelInterval;
  SavedOffer()->conditionalAutoPopRemainingLevelsToShow = EventSystemRemoteConfigs::AutoPopConditionsMinLevelInterval;
  SaveManager::SaveClassAtFrameEnd<LimitedSave>();
  // The popup passes this source on as the screen name of its purchase request.
  const char* source = trigger == AutoPopTriggerType::AutoPop       ? "LimitedTimeOffersEventAutoPop"
                       : trigger == AutoPopTriggerType::Conditional ? "LimitedTimeOffersEventConditional"
                                                                    : "LimitedTimeOffersEventPopup";
  Signals::Get<RequestShowLimitedTimeOffersEventPopup>().Dispatch(
      std::make_shared<LimitedTimeOffersEventPopupProperties>(source));
}
