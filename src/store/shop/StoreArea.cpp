/*
 * Builds the store's list of items, keeps it in step with the catalogue, and turns a finished
 * purchase into saved rewards, popups and the opener's follow-up. Catalogue, config and refresh
 * signals lead to Update, which spreads the creation of items over frames and ends in
 * FinishUpdate, where stale items go and the rest are sorted. Collapsing and expanding set flags
 * on the items and then call UpdateView. These paths all work on _storeUIItems, whose order
 * decides both the place on screen and which bundles the collapsed list keeps.
 */
#include "store/shop/StoreArea.h"

#include <algorithm>
#include <limits>

#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "engine/canvas/CanvasTweens.h"
#include "engine/objects/Spread.h"
#include "foundation/constants/Constants.h"
#include "foundation/enums/EconomyWords.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/StoreSignals.h"
#include "foundation/utils/Lists.h"
#include "meta/rewards/RewardGrants.h"
#include "player/BoosterUtils.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/MarketingSettings.h"
#include "sdk/core/iap/IAPManager.h"
#include "sdk/core/remote_config/RemoteConfigDefinitionClass.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"
#include "social/leaderboards/EndlessLeagueManager.h"
#include "store/purchases/StoreRewards.h"
#include "store/purchases/StoreUtils.h"
#include "store/shop/StoreRemoteSettings.h"
#include "store/shop/StoreSpriteManager.h"
#include "ui/manager/UIInputBlockController.h"

ENGINE_COMPONENT(StoreArea);

namespace {

const RemoteConfigDefinitionClass<StoreRemoteSettings> storeRemoteSettings;

bool IsBundle(const AStoreUIItem& item) { return item.IAPItemType == Iap::ItemType::Bundle; }

bool IsListedIn(const std::string& commaSeparatedIds, const AStoreUIItem& item) {
  return Game::Common::Contains(Engine::Split(commaSeparatedIds, ','), item.ProductId());
}

// The catalogue's `collapse` flag marks products that stay in view while the list is collapsed. A
// product without a market item counts as unmarked.
bool IsMarkedForCollapsedList(const AStoreUIItem& item) {
  Iap::MarketItemInfo market;
  return MarketingSDK::IAP().TryGetMarketItem(item.ProductId(), market) && market.collapse;
}

// Gives -1, 0 or 1: 3 against 5 is 0 - 1 = -1. The result can therefore be negated to reverse an
// order.
int Compare(auto first, auto second) { return (first > second) - (first < second); }

}  // namespace

// A cloud restore reloads the scene, which creates the area anew.
void StoreArea::OnCreated() {
  namespace Purchasing = Game::Modules::InAppPurchasing;
  StoreSpriteManager::Initialize();
  loadMoreOfferButton->Clicked.Add(this, [this] {
    ExpandItems();
    TallymetricEventHelper::SendClickEvent(GameScreenNames::Store, ClickButtonNames::MoreOffers);
  });
  // Until remote config has loaded, this handler returns without building, so calls that come too
  // early are made good by OnLoadingCompleted below.
  const Action<> rebuild(this, &StoreArea::CreateOrUpdateStoreArea);
  Iap::IAPManager& sdk = MarketingSDK::IAP();
  sdk.OnInitialized.Add(rebuild);
  sdk.OnAdditionalProductsFetched.Add(rebuild);
  sdk.OnIAPInfoUpdated.Add(this, [this](const std::vector<std::string>& placements) {
    // An empty list of placements counts as a change to all of them. Otherwise only this area's
    // own placement calls for a rebuild.
    if (placements.empty() || Game::Common::Contains(placements, iapInfoPlacementId)) CreateOrUpdateStoreArea();
  });
  MarketingSDK::RemoteConfig().OnLoadingCompleted.Add(rebuild);
  Signals::Get<RequestStoreRefresh>().AddListener(rebuild);
  Signals::Get<Purchasing::PurchaseIAPProductSucceeded>().AddListener(this, &StoreArea::OnPurchaseEnded);
  Signals::Get<Purchasing::PurchaseIAPProductFailed>().AddListener(this, &StoreArea::OnPurchaseEnded);
  Signals::Get<ArrangeUITheme>().AddListener(this, &StoreArea::ArrangeColors);
}

void StoreArea::OnFocusChanged(bool hasFocus) {
  if (hasFocus) UpdateView(false);
}

void StoreArea::OnShown() {
  // A build still spread over frames is started again with no limit per frame, so that
  // CollapseItems below works on the full list.
  if (_update.IsRunning()) Update(std::numeric_limits<double>::infinity());
  _horizontalScrollSequence.Complete();
  scrollRect->Stop();
  scrollRect->Content().SetAnchoredPosition({});
  CollapseItems();
  nestedScrollRect->ForceCacheDragComponents();
  ArrangeColors(EndlessLeagueManager::ShouldDisplayEndlessUI);
}

void StoreArea::ArrangeColors(bool shouldDisplayEndlessUI) {
  normalTopGo->SetActive(!shouldDisplayEndlessUI);
  endlessTopGo->SetActive(shouldDisplayEndlessUI);
}

// Returns null when no list has this placement. Callers then use defaults: price from low to high,
// and two bundles while collapsed.
const Iap::MarketList* StoreArea::FindMarketList() const {
  for (const Iap::MarketList& list : MarketingSDK::IAP().IAPInfo().marketList)
    if (list.placement == iapInfoPlacementId) return &list;
  return nullptr;
}

void StoreArea::CreateOrUpdateStoreArea() {
  // An item would grant pending purchases before the new player's balances are set.
  if (MarketingSDK::RemoteConfig().IsLoadingCompleted()) Update(0.002);
}

// Creating all items takes as long as several frames of a level that is ending.
void StoreArea::Update(double secondsPerFrame) {
  std::vector<std::function<void()>> steps;
  std::set<std::string> listed;
  const auto add = [&, area = Ref<StoreArea>(this)](const std::string& productId, const Ref<AStoreUIItem>& itemTemplate,
                                                    Iap::ItemType itemType, int sortNumber, bool isOffer) {
    listed.insert(productId);
    // The step can run frames later, when the arguments are gone, so it copies them and checks
    // that the area still exists.
    steps.emplace_back([=] {
      if (area) area->FindOrCreateItem(productId, *itemTemplate, itemType, sortNumber, isOffer);
    });
  };
  // Offers go first. FindOrCreateItem skips an id that already has an item, so in a first build a
  // product that is also in the market becomes an offer.
  for (const auto& [productId, itemTemplate] : offerStoreItemTemplates)
    add(productId, itemTemplate, Iap::ItemType::IapItem, 1, true);
  std::vector<Iap::MarketItemInfo> market;
  MarketingSDK::IAP().TryGetMarketItemsWithPlacement(iapInfoPlacementId, market);
  for (const Iap::MarketItemInfo& each : market) {
    const Ref<AStoreUIItem>& itemTemplate =
        each.itemType == Iap::ItemType::Bundle ? bundleItemTemplate : lineItemTemplate;
    add(each.iapData.iapKey.androidKey, itemTemplate, each.itemType, each.sortNumber, false);
  }
  // Has to be the last step, and copies `listed` only now that it holds every id.
  steps.emplace_back([area = Ref<StoreArea>(this), listed] {
    if (area) area->FinishUpdate(listed);
  });
  _update.Stop();
  _update = Engine::RunTask(Engine::Spread(std::move(steps), secondsPerFrame));
}

void StoreArea::FinishUpdate(const std::set<std::string>& listed) {
  // An item whose purchase is under way stays, hidden, to grant it.
  std::erase_if(_storeUIItems, [&](const Ref<AStoreUIItem>& item) {
    if (listed.contains(item->ProductId()) || item->IsPurchasing()) return false;
    item->GetObject().DestroyNow();
    return true;
  });
  loadMoreOfferContainer->SetLastSibling();
  UpdateView(true);
}

// Creates at most one item per product and skips ids that StoreUtils does not know. On a rebuild,
// an existing item is left with the template and sort number it was created with.
void StoreArea::FindOrCreateItem(const std::string& productId, const AStoreUIItem& itemTemplate, Iap::ItemType itemType,
                                 int sortNumber, bool isOffer) {
  const auto isSame = [&](const Ref<AStoreUIItem>& item) { return item->ProductId() == productId; };
  if (std::ranges::any_of(_storeUIItems, isSame) || !StoreUtils::DoesProductIdExist(productId)) return;
  Object& object = itemTemplate.GetObject().CopyWith(scrollRect->content.Get(), [&](Object& copy) {
    copy.SetName(productId);
    copy.SetLayer(GetObject().Layer(), true);
    // Stays inactive until UpdateView checks its visibility, so it does not show before it is
    // initialised.
    copy.SetActive(false);
  });
  AStoreUIItem& item = *object.Get<AStoreUIItem>();
  item.Initialize(itemType, sortNumber, productId, isOffer);
  item.OnItemPurchased.Add(this, &StoreArea::StoreUIItem_OnItemPurchased);
  _storeUIItems.push_back(item);
}

// Ends each change to the list or its flags. The layout is rebuilt last, once the items have
// settled which of them are visible. Within this class only FinishUpdate asks for sorting.
void StoreArea::UpdateView(bool willSortItems) {
  if (willSortItems) {
    SortItems();
    int index = 0;
    for (const Ref<AStoreUIItem>& item : _storeUIItems) item->GetObject().SetSiblingIndex(index++);
  }
  for (const Ref<AStoreUIItem>& item : _storeUIItems) {
    item->CheckVisibility();
    item->OnIAPInfoUpdated();
  }
  basicVerticalLayoutAndSizeFitter->Rebuild();
}

// Keeps the present order while there are no market lists at all. If only this placement's list or
// its sort type is missing, price from low to high applies. The sort is stable, so equal items
// keep their order.
void StoreArea::SortItems() {
  if (MarketingSDK::IAP().IAPInfo().marketList.empty()) return;
  const Iap::MarketList* list = FindMarketList();
  const Iap::SortType sortType = list && list->sort != Iap::SortType::None ? list->sort : Iap::SortType::LowToHighPrice;
  std::stable_sort(_storeUIItems.begin(), _storeUIItems.end(),
                   [sortType](const auto& a, const auto& b) { return CompareIAPItem(sortType, *a, *b) < 0; });
}

// Ranks by group first: offers, then bundles, then the rest. The sort type matters only within the
// last two groups. With LowToHighPrice a bundle at 10 still precedes a single item at 1, while
// singles at 3 and 1 give Compare(3, 1) = 1, so the second goes first.
int StoreArea::CompareIAPItem(Iap::SortType sortType, const AStoreUIItem& first, const AStoreUIItem& second) {
  const int byNumber = Compare(first.SortNumber(), second.SortNumber());
  if (first.IsOffer != second.IsOffer) return first.IsOffer ? -1 : 1;
  // Update gives every offer the number 1, so offers compare as 0 and keep their order.
  if (first.IsOffer) return byNumber;
  if (IsBundle(first) != IsBundle(second)) return IsBundle(first) ? -1 : 1;
  // Without product data the price counts as 0, which puts the item first in its group from low to
  // high.
  const auto price = [](const AStoreUIItem& item) {
    return item.ProductData() ? item.ProductData()->iapKey.usdPrice : 0;
  };
  switch (sortType) {
    case Iap::SortType::HighToLowPrice: return Compare(price(second), price(first));
    case Iap::SortType::LowToHighPrice: return Compare(price(first), price(second));
    case Iap::SortType::HighToLowNumber: return -byNumber;
    case Iap::SortType::LowToHighNumber: return byNumber;
    case Iap::SortType::None: break;
  }
  return 0;
}

void StoreArea::CollapseItems() {
  loadMoreOfferContainer->SetActive(true);
  if (MarketingSDK::Settings().IAPInfoSource == Iap::IAPInfoSource::Firebase)
    CollapseItemsForFirebase();
  else
    CollapseItemsForBrivanta();
  UpdateView(false);
}

// Takes bundles in list order. With a count of 2, once two visible bundles are counted, each later
// one is collapsed even if it is listed. Other items only need to be listed.
void StoreArea::CollapseItemsForFirebase() {
  using Settings = StoreRemoteSettings;
  int bundles = 0;
  for (const Ref<AStoreUIItem>& item : _storeUIItems) {
    if (!IsBundle(*item)) {
      item->SetIsCollapsed(!IsListedIn(Settings::CollapsedCoinOffers, *item));
      continue;
    }
    item->SetIsCollapsed(bundles >= Settings::CollapsedBundleOffersCount ||
                         !IsListedIn(Settings::CollapsedBundleOffers, *item));
    bundles += item->IsVisible();
  }
}

// With a limit of 2 and three marked, visible bundles, the first two in list order are kept and
// the third is collapsed. A bundle that is not kept takes no place, and other items have no limit.
void StoreArea::CollapseItemsForBrivanta() {
  const Iap::MarketList* list = FindMarketList();
  const int limit = list ? list->collapsedStateBundleCount : 2;
  int bundles = 0;
  for (const Ref<AStoreUIItem>& item : _storeUIItems) {
    const bool isKept = IsMarkedForCollapsedList(*item) && (!IsBundle(*item) || (bundles < limit && item->IsVisible()));
    item->SetIsCollapsed(!isKept);
    bundles += isKept && IsBundle(*item);
  }
}

// UpdateView must come before PlaySlideIn, which skips inactive items and reads the widths of the
// others.
void StoreArea::ExpandItems() {
  _horizontalScrollSequence.Complete();
  for (const Ref<AStoreUIItem>& item : _storeUIItems) item->SetIsCollapsed(false);
  loadMoreOfferContainer->SetActive(false);
  UpdateView(false);
  PlaySlideIn();
}

void StoreArea::PlaySlideIn() {
  _horizontalScrollSequence = Engine::Tweens::NewSequence();
  for (const Ref<AStoreUIItem>& item : _storeUIItems) {
    if (!item->GetObject().IsSetActive()) continue;
    Engine::RectTransform& rect = item->GetObject().GetRect();
    // Starts one item width to the right and slides to 0. The front item is inserted at 0 and the
    // others at 0.05, so the last moves end at 0.05 + 0.25 = 0.3 seconds.
    rect.SetAnchoredX(rect.Width());
    _horizontalScrollSequence.Insert(item == _storeUIItems.front() ? 0 : 0.05f,
                                     Engine::Tweens::AnchorX(rect, 0, 0.25f));
  }
}

// The items hear the same signal after the area does, so their purchase has ended only in the next step.
void StoreArea::OnPurchaseEnded() {
  UpdateView(false);
  Engine::Tweens::Call(0, this, &StoreArea::DropUnusedReasonAction);
}

// A later purchase of the same product must not continue what an earlier opener was doing.
void StoreArea::DropUnusedReasonAction() {
  if (!Properties || GetObject().IsActive()) return;
  // A purchase still under way can yet succeed and take the action in StoreUIItem_OnItemPurchased,
  // so it is kept for that.
  if (std::ranges::none_of(_storeUIItems, [](const auto& item) { return item->IsPurchasing(); }))
    Properties->ReasonAction = {};
}

// Handles a bought item whether the area is open or closed. Where rewards are saved here, that
// happens before any popup, so the grant does not depend on the player confirming one.
void StoreArea::StoreUIItem_OnItemPurchased(AStoreUIItem& item) {
  const MenuRewardsDatas rewards = StoreUtils::GetRewardsToShow(item.IAPItemRewards, item.AreTimesInSeconds());
  const bool isShown = GetObject().IsActive();
  // Without properties from an opener, the rewards play only if the game is in the menu.
  const bool playsRewards =
      isShown && (Properties ? Properties->ShouldShowMenuRewards : GameStatus::CurrentGameState == GameState::Menu);
  if (item.ShouldSaveRewards())
    Game::Common::Utils::SaveRewards(rewards, playsRewards, DiffInfo{DiffReason::store_iap, DiffReasonAction::buy},
                                     true);
  if (!playsRewards) StoreRewards::RefreshCounters();

  // A closed area continues its opener only for an item that is still purchasing; another late
  // grant leaves the action in place. The exchange empties the stored action, so a second purchase
  // cannot run it again.
  const bool continuesOpener = Properties && (isShown || item.IsPurchasing());
  const Action<> reasonAction = continuesOpener ? std::exchange(Properties->ReasonAction, {}) : Action<>();
  const std::string title = item.Title();
  // When closed, the action runs at once and does not wait for the late purchase notice. When
  // open, it runs last in the success popup's callback, after the rewards have been started.
  if (!isShown) {
    StoreRewards::ShowLatePurchase({this, [=, this] { HandleMainMenuRewards(title, rewards); }});
    return reasonAction();
  }
  StoreRewards::ShowSuccessPopup({this, [=, this] {
                                    Signals::Get<RequestStorePopupClose>().Dispatch();
                                    if (playsRewards) HandleMainMenuRewards(title, rewards);
                                    reasonAction();
                                  }});
}

void StoreArea::HandleMainMenuRewards(const std::string& bundleTitle, const MenuRewardsDatas& rewards) {
  namespace Constants = Game::Common::Constants;
  // Integer division picks the middle page: 5 menu items give index 2.
  Signals::Get<NavigationMenuItemClickedSignal>().Dispatch(Constants::GetNavigationMenuItemCount() / 2, false);
  // The callback below shares this block and lifts it after showing the bundle. A new early return
  // there would have to lift it too.
  const auto block = InputBlock::Begin("StoreSuccessPopupConfirmClicked");
  // A tween, because the start of a level drops all delayed calls.
  Engine::Tweens::Call(Constants::NavigationMenuTransitionDuration, this, [bundleTitle, rewards, block] {
    Action<> onComplete;
    // The extra popup needs both a booster among the rewards and a level below the highest unlock
    // level; at exactly that level it is left out.
    if (StoreUtils::ContainBooster(rewards) &&
        GlobalSaveData::Level() < Game::Common::Utils::GetHighestBoosterUnlockLevel())
      onComplete = [] { Signals::Get<RequestPrematurePurchasePopup>().Dispatch(); };
    const std::string title = bundleTitle.empty() ? "" : bundleTitle + "!";
    ShowBundle(rewards, StoreRewards::PurchaseLook(MenuRewardsAcquireType::Default, title), onComplete);
    block->Set(false);
  });
}
