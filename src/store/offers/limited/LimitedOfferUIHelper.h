#pragma once
#include <vector>

#include "engine/text/Label.h"
#include "meta/rewards/MenuRewardsData.h"
#include "meta/rewards/items/BaseRewardAnimationUIItem.h"

// The two reward layouts of the offer's popup and banner. Type 2 has a text of its own for unlimited lives.
struct LimitedOfferLayouts {
  Ref<Object> type1RewardsContainer, type2RewardsContainer;
  Ref<Engine::Label> type1GoldAmountText, type2GoldAmountText, type2UnlimitedHealthAmountText;
  RewardAnimationItems type1BaseRewardAnimationUIItems, type2BaseRewardAnimationUIItems;

  BOOST_DESCRIBE_CLASS(LimitedOfferLayouts, (),
                       (type1RewardsContainer, type1GoldAmountText, type1BaseRewardAnimationUIItems,
                        type2RewardsContainer, type2GoldAmountText, type2UnlimitedHealthAmountText,
                        type2BaseRewardAnimationUIItems),
                       (), ())
};

// Lays out the rewards of the saved limited-time offer.
class LimitedOfferUIHelper {
 public:
  static EventTypeAmount GetGoldEventTypeAmount(const std::vector<EventTypeAmount>& rewards);
  static EventTypeAmount GetUnlimitedHealthEventTypeAmount(const std::vector<EventTypeAmount>& rewards);
  static bool ShowsUnlimitedHealthApart();  // the offer has exactly eight rewards

  static void ArrangeRewards(const LimitedOfferLayouts& layouts);
  // Writes the gold, and the unlimited lives when a text for them is given. The other rewards go into the items.
  static void FillRewards(Engine::Label& goldText, Engine::Label* unlimitedHealthText,
                          const RewardAnimationItems& items, int dayTextParts = 1);
};
