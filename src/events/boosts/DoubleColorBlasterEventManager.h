#pragma once
#include "events/boosts/BoostDayEventManager.h"

namespace Game::EventSystem::DoubleColorBlasterEvent {

// Runs the boost day on which enough wins make colour blasters clear a second colour.
class DoubleColorBlasterEventManager : public BoostDayEventManager<DoubleColorBlasterEventManager> {
 public:
  static BoostDay& Day();
  ManagerIdentifierName GetManagerIdentifierName() const override {
    return ManagerIdentifierName::DoubleColorBlasterEvent;
  }

 private:
  BOOST_DESCRIBE_CLASS(DoubleColorBlasterEventManager, (Component), (), (), ())
};

}  // namespace Game::EventSystem::DoubleColorBlasterEvent

using Game::EventSystem::DoubleColorBlasterEvent::DoubleColorBlasterEventManager;
