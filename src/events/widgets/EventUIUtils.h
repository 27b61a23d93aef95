#pragma once
#include <vector>

#include "meta/rewards/items/BaseRewardAnimationUIItem.h"

// Lets the icons of granted rewards rise and fade inside an event popup. Timed amounts are in seconds here.
class EventUIUtils {
 public:
  // `pool` keeps the copies of `templateItem` between calls. It must live as long as `parent`.
  static void PlayItemEarnAnimation(Object& parent, Vec2 itemPosition, RewardAnimationItems& pool,
                                    BaseRewardAnimationUIItem& templateItem,
                                    const std::vector<EventTypeAmount>& rewards, float itemScale,
                                    float delayWithBetweenRewards);
  static void PlayItemEarnAnimation(Object& parent, Vec2 itemPosition, RewardAnimationItems& pool,
                                    BaseRewardAnimationUIItem& templateItem, const EventTypeAmount& reward,
                                    float itemScale);
};
