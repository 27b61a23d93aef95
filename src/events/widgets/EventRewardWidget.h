#pragma once
#include "foundation/economy/EventTypeAmount.h"
#include "meta/rewards/items/BaseRewardItemContainer.h"
#include "ui/widgets/controls/GenericButton.h"

// Shows one reward of an event with a picture from the menu pool. Its template is "events/RewardWidget".
class EventRewardWidget : public Component {
 public:
  Ref<GenericButton> tooltipButton;  // explains the double-rewards boost
  Ref<BaseRewardItemContainer> CurrentItem;

  void SetData(const EventTypeAmount& rewardData);  // a timed amount is in minutes
  void SetData(const EventRewardWidget& other) { SetData(other._rewardData); }

  void OnCreated() override;

 private:
  EventTypeAmount _rewardData;

  BOOST_DESCRIBE_CLASS(EventRewardWidget, (Component), (tooltipButton), (), ())
};
