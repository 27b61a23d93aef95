#pragma once
#include "foundation/enums/RewardTypes.h"

namespace Game::MenuRewards {

// A reward: a type and an amount, which is in minutes for timed rewards.
struct EventTypeAmount {
  EventSystem::ProgressiveEvent::EventRewardType EventRewardType = {};
  int Amount = 0;

  bool operator==(const EventTypeAmount&) const = default;
  BOOST_DESCRIBE_CLASS(EventTypeAmount, (), (EventRewardType, Amount), (), ())
};

}  // namespace Game::MenuRewards
