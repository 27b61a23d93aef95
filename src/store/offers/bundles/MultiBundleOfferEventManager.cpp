/*
 * Keeps the saved offer of bundles in step with the backend, sells its products and decides when
 * its popup opens by itself. An answer arrives in ApplyAnswer, which checks it, sets a different
 * offer aside and then writes the new values over the saved one, so that purchases are kept. The
 * base class holds answers back while a purchase runs, because Buy, OnPurchased and OnUpdated look
 * up bundles in the saved offer by product id. Won levels count down to the next popup, and
 * showing it starts the counts again.
 */
#include "store/offers/bundles/MultiBundleOfferEventManager.h"

#include <algorithm>

#include "analytics/service/SessionHelperSave.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/text/Characters.h"
#include "engine/text/Terms.h"
#include "events/framework/EventSystemRemoteConfigs.h"
#include "foundation/economy/DiffInfo.h"
#include "foundation/enums/EconomyWords.h"
#include "foundation/signals/OfferSignals.h"
#include "foundation/utils/Lists.h"
#include "meta/rewards/RewardGrants.h"
#include "player/BoosterUtils.h"
#include "sdk/core/iap/IAPManager.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/TimeManager.h"
#include "store/offers/backend/BackendOffer.h"
#include "store/offers/bundles/MultiBundleOfferEventPopupProperties.h"
#include "store/purchases/StoreRewards.h"

ENGINE_COMPONENT(MultiBundleOfferEventManager);

namespace {

using BundleSettings = MultiBundleOfferEventRemoteSettings;
using BundleSave = MultiBundleOfferEventSaveData;
using Bundle = MultiBundleOfferEventSingleOfferData;

std::optional<MultiBundleOfferEventData>& SavedBundles() { return BundleSave::multiBundleOfferEventData; }

// Says what makes an offer unusable; null if nothing does.
const char* FindFault(const MultiBundleOfferContainer& offer) {
  // DropOtherOffer takes an empty id for "no offer", and UpdateOffer reads end_time without
  // checking it again, so both must be refused here.
  if (offer.id.empty()) return "no id";
  if (offer.offerList.empty()) return "no bundles";
  if (offer.offerList.size() > BackendOffer::MostParts) return "too many bundles";
  if (!BackendOffer::ReadEndTime(offer.end_time)) return "no readable end_time";
  return nullptr;
}

// Brings the saved bundles into the order of the answer, so that each keeps what is known of its purchase. A bundle
// whose product is new takes the place of the one that stood there, unless that one is still sold.
void UpdateBundles(std::vector<Bundle>& saved, const std::vector<MultiBundleOffer>& answer) {
  const auto keyOf = [](const MultiBundleOffer& offer) {
    return offer.iapKeyData ? offer.iapKeyData->android_key : "";
  };
  // When step i starts, the first i places are settled, so `place` is a bundle or the end. With A,
  // B, C saved and C, A, D answered, the first step gives C, A, B, the second changes nothing and
  // the third turns B into D.
  for (std::size_t i = 0; i < answer.size(); ++i) {
    const auto place = saved.begin() + static_cast<std::ptrdiff_t>(i);
    // Starting at `place` keeps two answered bundles with one product from claiming the same saved
    // one.
    const auto same = std::find_if(place, saved.end(),
                                   [&](const Bundle& each) { return each.GetPlatformIAPKey() == keyOf(answer[i]); });
    if (same != saved.end())
      std::rotate(place, same, same + 1);
    else if (place == saved.end() || std::ranges::find(answer, place->GetPlatformIAPKey(), keyOf) != answer.end())
      saved.insert(place, Bundle());
    // Reached by index, because the insert may have invalidated `place`. Only the key and the
    // rewards are overwritten, so a matched bundle keeps isBought and its prices.
    saved[i].iapKeyData = answer[i].iapKeyData;
    saved[i].rewards = BackendOffer::ReadRewards(answer[i].rewards);
  }
}

void UpdateBuyAll(MultiBundleOfferEventData& saved, const MultiBundleOfferContainer& answer) {
  auto& all = saved.multiBundleOfferEventBuyAllData;
  const auto& key = answer.buyAllIAPKey;
  // Both keys must be filled in, or the bundle of everything is removed together with its
  // isBought.
  if (!key || key->android_key.empty() || key->ios_key.empty()) return all.reset();
  if (!all) all.emplace();
  all->iapKeyData = key;
  all->badge = MultiBundleOfferEventManager::GetTitleFromLangTitleContainers(answer.buyAllContent);
  std::vector<EventTypeAmount> rewards;
  // Adds up the bundles as just updated, so UpdateBundles must run before this.
  for (const Bundle& bundle : saved.multiBundleOfferEventSingleOfferDatas)
    rewards.insert(rewards.end(), bundle.rewards.begin(), bundle.rewards.end());
  all->rewards = Game::Common::Utils::MergeEventTypeAmounts(rewards);
}

void UpdateOffer(MultiBundleOfferEventData& saved, const MultiBundleOfferContainer& answer) {
  saved.eventId = answer.id;
  saved.eventLocalizedName = MultiBundleOfferEventManager::GetTitleFromLangTitleContainers(answer.name);
  saved.endDateTime = *BackendOffer::ReadEndTime(answer.end_time);
  // A forced type wins over the answer; without one, any text but "type1" gives type2.
  saved.multiBundleOfferEventType = BundleSettings::MboUseTempForcedEventType ? BundleSettings::MboTempForcedEventType
                                    : answer.eventType == "type1"             ? MultiBundleOfferEventType::type1
                                                                              : MultiBundleOfferEventType::type2;
  UpdateBundles(saved.multiBundleOfferEventSingleOfferDatas, answer.offerList);
  UpdateBuyAll(saved, answer);
}

}  // namespace

void MultiBundleOfferEventManager::OnCreated() {
  using Self = MultiBundleOfferEventManager;
  BackendOfferManager::OnCreated();
  if (!IsInstance()) return;
  Signals::Get<RequestMultiBundleOfferEventIAPBuyOperation>().AddListener(this, &Self::Buy);
  Signals::Get<RequestMultiBundleOfferEventDataReset>().AddListener(this, &Self::Reset);
  MarketingSDK::IAP().OnIAPInfoUpdated.Add(this, [this](const std::vector<std::string>& placements) {
    // FetchDataFromBackend depends on MultiBundleOfferActive, a remote setting, so an update
    // before the config has loaded is passed over.
    if (!MarketingSDK::RemoteConfig().IsLoadingCompleted()) return;
    if (placements.empty() || Game::Common::Contains(placements, "multi_offers")) FetchDataFromBackend();
  });
  HasAutoUIAnimationMenuRewardSequence = true;
}

std::string MultiBundleOfferEventManager::GetTitleFromLangTitleContainers(
    const std::vector<LangTitleContainer>& titles) {
  // Both sides are lowered, so "EN" in the answer matches "en"; a language without a title gives
  // an empty text.
  const std::string language = Engine::ToLower(Engine::Terms::Current().Language());
  const auto found =
      std::ranges::find(titles, language, [](const LangTitleContainer& each) { return Engine::ToLower(each.lang); });
  return found == titles.end() ? "" : found->title;
}

// The argument plays no part. ControlForIAP asks this too, so an offer that is sold out or over
// gets no new purchase handler.
bool MultiBundleOfferEventManager::CanShowInMainMenu(EventButtonShowType) {
  return BundleSettings::MultiBundleOfferActive && SavedBundles() && !SavedBundles()->IsSoldOut() &&
         TimeManager::GetSystemTime() < SavedBundles()->endDateTime;
}

void MultiBundleOfferEventManager::FetchDataFromBackend() {
  if (BundleSettings::MultiBundleOfferActive && GlobalSaveData::Level() != 1) Fetch("multiBundleOfferAction");
}

void MultiBundleOfferEventManager::ApplyAnswer(const MultiBundleOfferEventBackendData& answer) {
  const bool hasOffer = answer.statusCode == 0 && answer.multiBundleOffer;
  if (hasOffer) {
    // Returns before anything is changed, so a broken answer leaves the saved offer in place.
    if (const char* fault = FindFault(*answer.multiBundleOffer))
      return Log::Error("The offer of bundles \"{}\" of the backend has {}, so it is ignored",
                        answer.multiBundleOffer->id, fault);
  }
  // Must come before UpdateOffer: pending purchases are granted from the old bundles, and the
  // dropped offer may come back if it has this id. An error status counts as no offer, and the
  // empty id then only sets the saved one aside.
  DropOtherOffer(hasOffer ? answer.multiBundleOffer->id : "", SavedBundles(), BundleSave::droppedEventData);
  // What is saved by now is the same offer or nothing, so purchases of another offer do not carry
  // over.
  if (hasOffer) UpdateOffer(SavedBundles() ? *SavedBundles() : SavedBundles().emplace(), *answer.multiBundleOffer);
  SaveManager::SaveClassAtFrameEnd<BundleSave>();
}

void MultiBundleOfferEventManager::AnnounceUpdate() { Signals::Get<MultiBundleOfferEventDataUpdated>().Dispatch(); }

std::vector<std::string> MultiBundleOfferEventManager::ProductIds() const {
  std::vector<std::string> ids;
  if (!SavedBundles()) return ids;
  for (const Bundle& bundle : SavedBundles()->multiBundleOfferEventSingleOfferDatas)
    ids.push_back(bundle.GetPlatformIAPKey());
  if (const auto& all = SavedBundles()->multiBundleOfferEventBuyAllData) ids.push_back(all->GetPlatformIAPKey());
  return ids;
}

// Of several bundles with one product, the first that is not bought yet.
Bundle* MultiBundleOfferEventManager::GetOfferDataFromIapKey(const std::string& productId) {
  if (!SavedBundles() || productId.empty()) return nullptr;
  // If two bundles share a product and the first is bought, this finds the second; once both are
  // bought, the first again. The bundle of everything is considered only when no single one
  // matches. The pointer leads into the saved offer, so it must not be kept across an update.
  Bundle* found = nullptr;
  for (Bundle& bundle : SavedBundles()->multiBundleOfferEventSingleOfferDatas) {
    if (bundle.GetPlatformIAPKey() != productId) continue;
    if (!bundle.isBought) return &bundle;
    if (!found) found = &bundle;
  }
  auto& all = SavedBundles()->multiBundleOfferEventBuyAllData;
  return !found && all && all->GetPlatformIAPKey() == productId ? &*all : found;
}

void MultiBundleOfferEventManager::OnUpdated(const std::string& productId, const IAPProductMeta& meta) {
  if (!SavedBundles()) return;
  for (Bundle& bundle : SavedBundles()->multiBundleOfferEventSingleOfferDatas)
    if (bundle.GetPlatformIAPKey() == productId) bundle.iapProductMeta = meta;
  auto& all = SavedBundles()->multiBundleOfferEventBuyAllData;
  if (all && all->GetPlatformIAPKey() == productId) all->iapProductMeta = meta;
}

void MultiBundleOfferEventManager::Buy(const Bundle& bundle, const std::string& screenName,
                                       const Action<bool>& onResult) {
  const Bundle* saved = GetOfferDataFromIapKey(bundle.GetPlatformIAPKey());
  if (!saved) return;
  // The popup may not show yet that an earlier purchase was granted.
  const MultiBundleOfferEventData& offer = *SavedBundles();
  const auto& all = offer.multiBundleOfferEventBuyAllData;
  // Everything at once is refused after any single purchase. In a type2 offer of three bundles
  // with one bought, the other two are still sold, but this one is not.
  const bool isPartOfAllBought = all && saved == &*all && offer.IsAnySingleOfferBought();
  if (saved->isBought || offer.IsSoldOut() || isPartOfAllBought) return Log::Error("Already bought !");
  if (IsIAPInitialized()) Purchase(bundle.GetPlatformIAPKey(), screenName, onResult);
}

bool MultiBundleOfferEventManager::OnPurchased(const std::string& productId) {
  Bundle* bundle = GetOfferDataFromIapKey(productId);
  // False makes GrantPendingPurchases stop and leave the purchase pending.
  if (!bundle) return false;
  // Marked at once, so that a second pending payment for the same product finds the next bundle
  // that is not bought.
  bundle->isBought = true;
  const MenuRewardsDatas records = Game::Common::Utils::GetMenuRewardsDatas(bundle->rewards, true);
  const bool playsRewards = IsPurchasing();  // not for a purchase of an earlier run
  Game::Common::Utils::SaveRewards(
      records, playsRewards,
      DiffInfo{DiffReason::multi_bundle_offer_event, DiffReasonAction::iap_claim, SavedBundles()->eventId, 0}, true);
  if (!playsRewards) StoreRewards::ShowLatePurchase(records, SavedBundles()->eventLocalizedName);
  SaveManager::SaveClass<BundleSave>();
  return true;
}

void MultiBundleOfferEventManager::Reset() {
  // OnPurchased looks for the bundle in the saved offer, so clearing it during a purchase would
  // leave nothing to grant.
  if (IsPurchasing()) return;
  SavedBundles().reset();
  // Otherwise DropOtherOffer would bring the same offer back with its old isBought.
  BundleSave::droppedEventData.reset();
  SaveManager::SaveClassAtFrameEnd<BundleSave>();
  FetchDataFromBackend();
}

void MultiBundleOfferEventManager::OnLevelFinished(bool isSuccess) {
  // Lost levels, and wins while no offer can be shown, do not count. The check also ensures that
  // there is a saved offer to count in.
  if (!isSuccess || !CanShowInMainMenu(EventButtonShowType::Normal)) return;
  --SavedBundles()->autoPopupRemainingLevelToShow;
  --SavedBundles()->conditionalAutoPopRemainingLevelsToShow;
  SaveManager::SaveClassAtFrameEnd<BundleSave>();
}

int MultiBundleOfferEventManager::GetConditionalAutoPopRemainingLevelsToShow() {
  return SavedBundles() ? SavedBundles()->conditionalAutoPopRemainingLevelsToShow
                        : EventSystemRemoteConfigs::AutoPopConditionsMinLevelInterval;
}

bool MultiBundleOfferEventManager::WillMakeActionAfterMenuRewards() {
  if (!CanShowInMainMenu(EventButtonShowType::Normal)) return false;
  const EventSystemState state = EventSystemController::EventSystemState();
  // At the start of a session the session count alone decides. Popped in session 10 with a setting
  // of 3, the offer may pop again from session 13; a new offer holds 0 and may pop at once.
  if (state == EventSystemState::SessionStart)
    return SessionHelperSave::SessionCount >= SavedBundles()->autoPopupShowSession;
  if (!IsIAPInitialized()) return false;
  // Stands before the test for LevelEndLose, so a conditional pop may also follow a lost level.
  if (EventSystemController::MultiOffersConditions().CanPlayConditionalPop) return true;
  // A new offer has 0 levels left and is due; after a pop with a setting of 20, it takes 20 wins
  // to get below 1 again.
  return state != EventSystemState::LevelEndLose && BundleSettings::MultiOfferLevelAutoPopActive >= 1 &&
         SavedBundles()->autoPopupRemainingLevelToShow < 1;
}

void MultiBundleOfferEventManager::EventManagerOnMenuRewardsDataAnimationFinished(AutoPopTriggerType trigger) {
  MultiBundleOfferEventData& offer = SavedBundles().value();
  // Whatever the trigger, all three limits start again, so a pop for one reason also delays the
  // others.
  offer.autoPopupRemainingLevelToShow = BundleSettings::MultiOfferLevelAutoPopActive;
  offer.conditionalAutoPopRemainingLevelsToShow = EventSystemRemoteConfigs::AutoPopConditionsMinLevelInterval;
  offer.autoPopupShowSession = SessionHelperSave::SessionCount + BundleSettings::MultiOfferSessionAutoPopActive;
  SaveManager::SaveClassAtFrameEnd<BundleSave>();
  const char* source = trigger == AutoPopTriggerType::AutoPop       ? "MultiBundleOfferEventAutoPop"
                       : trigger == AutoPopTriggerType::Conditional ? "MultiBundleOfferEventConditionalPop"
                                                                    : "MultiBundleOfferEventPopup";
  Signals::Get<RequestShowMultiBundleOfferEventPopup>().Dispatch(
      std::make_shared<MultiBundleOfferEventPopupProperties>(source));
}
