#pragma once
#include <vector>

#include "meta/rewards/items/GoldHudRewardAnimationUIItem.h"

// Base of panels from which gold flies to a counter.
class GoldEarningPanel : public Component {
 public:
  Ref<GoldHudRewardAnimationUIItem> hudRewardAnimationUIItem;  // the template of the coins
  Ref<Object> goldItemPoolParent;

  void ShowGoldAnimation(const Object& target, int createCount, Vec3 startPosition);

 private:
  std::vector<Ref<GoldHudRewardAnimationUIItem>> _goldItemPool;
  BOOST_DESCRIBE_CLASS(GoldEarningPanel, (Component), (hudRewardAnimationUIItem, goldItemPoolParent), (), ())
};
