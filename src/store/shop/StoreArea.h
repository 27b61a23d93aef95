/*
 * Declares a store list that is shown under whichever parent its opener names. The opener passes
 * StoreAreaProperties, and the area reads them when an item is bought and empties their action
 * once it is taken or can no longer be needed. Item templates and the placement id are public
 * settings, while the items made from them, the running build and the slide-in are private state.
 */
#pragma once
#include <set>
#include <string>
#include <vector>

#include "engine/tween/Tween.h"
#include "foundation/records/SerializedDictionary.h"
#include "meta/rewards/MenuRewardsData.h"
#include "store/shop/AStoreUIItem.h"
#include "ui/popups/AIndependentUIPanel.h"
#include "ui/widgets/layout/CustomLayoutGroup.h"
#include "ui/widgets/scroll/NestedScrollRect.h"

// Says where the store area is shown and what follows a purchase.
class StoreAreaProperties : public IIndependentUIProperties {
 public:
  StoreAreaProperties(bool shouldShowMenuRewards, Action<> reasonAction, Ref<Object> parent)
      : ShouldShowMenuRewards(shouldShowMenuRewards), ReasonAction(std::move(reasonAction)), _parent(parent) {}

  // If false, a purchase in the open area only refreshes the counters and skips the move to the
  // main menu's middle page.
  bool ShouldShowMenuRewards;
  Action<> ReasonAction;  // runs once after a purchase, to continue what the opener was doing

  Object* Parent() const override { return _parent.Get(); }
  bool CheckForAlreadyShown() const override { return true; }

 private:
  Ref<Object> _parent;
};

using OfferStoreItemDictionary = SerializedDictionary<std::string, Ref<AStoreUIItem>>;

// The list of everything the store sells, which the store page and the store popup share. It grants its own items.
class StoreArea : public AIndependentUIPanel<StoreAreaProperties> {
 public:
  static constexpr const char* Name = "StoreArea";

  // Chooses the market list, the market items to create and the catalogue updates that cause a
  // rebuild. A value that matches no list leaves the default sorting and bundle limit.
  std::string iapInfoPlacementId;
  Ref<Engine::ScrollView> scrollRect;
  Ref<Object> loadMoreOfferContainer;
  Ref<GenericButton> loadMoreOfferButton;
  Ref<BasicVerticalLayoutAndSizeFitter> basicVerticalLayoutAndSizeFitter;
  Ref<NestedScrollRect> nestedScrollRect;
  Ref<AStoreUIItem> bundleItemTemplate, lineItemTemplate;
  // Maps a product id to the template for its item. These products are added as offers on each
  // update, whether or not the market lists them.
  OfferStoreItemDictionary offerStoreItemTemplates;
  Ref<Object> normalTopGo, endlessTopGo;

  void CreateOrUpdateStoreArea();
  void UpdateView(bool willSortItems);
  void CollapseItems();
  void ExpandItems();
  void SortItems();
  // Negative when `first` comes before `second`, 0 when their order is open.
  static int CompareIAPItem(Iap::SortType sortType, const AStoreUIItem& first, const AStoreUIItem& second);

  void OnCreated() override;
  void OnFocusChanged(bool hasFocus) override;

 protected:
  void OnShown() override;
  // Closing the area without a purchase must not leave the action behind for a later one.
  void OnHidden() override { DropUnusedReasonAction(); }

 private:
  // The argument is the time budget per frame; infinity lifts the limit. Calling it again replaces
  // an update still in progress.
  void Update(double secondsPerFrame);
  void FinishUpdate(const std::set<std::string>& listed);
  const Iap::MarketList* FindMarketList() const;
  void FindOrCreateItem(const std::string& productId, const AStoreUIItem& itemTemplate, Iap::ItemType itemType,
                        int sortNumber, bool isOffer);
  void CollapseItemsForFirebase();
  void CollapseItemsForBrivanta();
  void PlaySlideIn();
  void ArrangeColors(bool shouldDisplayEndlessUI);
  void OnPurchaseEnded();
  void DropUnusedReasonAction();
  void StoreUIItem_OnItemPurchased(AStoreUIItem& item);
  void HandleMainMenuRewards(const std::string& bundleTitle, const MenuRewardsDatas& rewards);

  // Holds at most one item per product id. After sorting, the index here is also the sibling index
  // on screen.
  std::vector<Ref<AStoreUIItem>> _storeUIItems;
  Engine::Routine _update;
  // Completed before the area is shown again or expanded, so that items do not stay shifted
  // sideways.
  Engine::Sequence _horizontalScrollSequence;

  using Base = AIndependentUIPanel<StoreAreaProperties>;
  BOOST_DESCRIBE_CLASS(StoreArea, (Base),
                       (iapInfoPlacementId, scrollRect, loadMoreOfferContainer, loadMoreOfferButton,
                        basicVerticalLayoutAndSizeFitter, nestedScrollRect, bundleItemTemplate, lineItemTemplate,
                        offerStoreItemTemplates, normalTopGo, endlessTopGo),
                       (), ())
};
