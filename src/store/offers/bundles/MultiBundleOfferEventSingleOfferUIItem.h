/*
 * A component that draws one bundle from a copy of its data and reports a wish to buy by event, so
 * it knows nothing of the manager or of the purchase.
 */
#pragma once
#include <vector>

#include "engine/canvas/Grid.h"
#include "engine/text/Label.h"
#include "foundation/Names.h"
#include "meta/rewards/items/BaseRewardAnimationUIItem.h"
#include "store/offers/bundles/MultiBundleOfferEventData.h"
#include "ui/widgets/controls/GenericButton.h"

// One bundle in the popup of the offer of bundles.
class MultiBundleOfferEventSingleOfferUIItem : public Component {
 public:
  Ref<Engine::Label> costText, goldText;
  Ref<Engine::Label> unlimitedHealthAmountText;  // may be null
  // Filled from the front by UpdateView; the ones left over stay hidden.
  std::vector<Ref<BaseRewardAnimationUIItem>> baseRewardAnimationUIItems;
  Ref<Engine::Grid> rewardGrid;  // of these items
  // Local scale of the grid with one column, used for up to 3 items, and with two.
  float oneColumnScale = 1, twoColumnScale = 1;
  Ref<GenericButton> buyButton;  // its parent is hidden with it
  Ref<Object> alreadyBoughtTickGo;

  static constexpr Engine::Note Notes[] = {{"unlimitedHealthAmountText", Engine::MayBeUnbound}};

  // Carries the bundle last given to UpdateView.
  Event<MultiBundleOfferEventSingleOfferData> OnBuyRequested;

  void OnCreated() override;
  void UpdateView(const MultiBundleOfferEventSingleOfferData& bundle);

 private:
  MultiBundleOfferEventSingleOfferData _multiBundleOfferEventSingleOfferData;

  BOOST_DESCRIBE_CLASS(MultiBundleOfferEventSingleOfferUIItem, (Component),
                       (costText, goldText, unlimitedHealthAmountText, baseRewardAnimationUIItems, rewardGrid,
                        oneColumnScale, twoColumnScale, buyButton, alreadyBoughtTickGo),
                       (), ())
};
