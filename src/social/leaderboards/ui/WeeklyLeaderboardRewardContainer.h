#pragma once
#include <vector>

#include "foundation/economy/EventTypeAmount.h"
#include "meta/rewards/items/BaseRewardAnimationUIItem.h"
#include "ui/widgets/controls/GenericButton.h"

// The rewards of one place on the podium: one or two items, or a chest whose tooltip lists them.
class WeeklyLeaderboardRewardContainer : public Component {
 public:
  Ref<BaseRewardAnimationUIItem> singleRewardItem;
  std::vector<Ref<BaseRewardAnimationUIItem>> doubleRewardItems;
  float singleRewardScale = 1, doubleRewardScale = 1;
  Ref<GenericButton> chestButton;

  void Initialize(std::vector<Game::MenuRewards::EventTypeAmount> rewards);

  void OnCreated() override;

 private:
  std::vector<Game::MenuRewards::EventTypeAmount> _eventTypeAmounts;
  BOOST_DESCRIBE_CLASS(WeeklyLeaderboardRewardContainer, (Component),
                       (singleRewardItem, doubleRewardItems, singleRewardScale, doubleRewardScale, chestButton), (), ())
};
