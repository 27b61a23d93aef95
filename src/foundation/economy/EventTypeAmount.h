#pragma once
#include <vector>

#include "foundation/enums/RewardTypes.h"

namespace Game::MenuRewards {

// A gift: so many of a kind, or so many minutes of a timed one.
struct EventTypeAmount {
  EventSystem::ProgressiveEvent::EventRewardType EventRewardType = {};
  int Amount = 0;

  bool operator==(const EventTypeAmount&) const = default;
  BOOST_DESCRIBE_CLASS(EventTypeAmount, (), (EventRewardType, Amount), (), ())
};

}  // namespace Game::MenuRewards
