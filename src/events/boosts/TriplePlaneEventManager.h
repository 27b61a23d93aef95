#pragma once
#include "events/boosts/BoostDayEventManager.h"

namespace Game::EventSystem::TriplePlaneEvent {

// Runs the boost day on which enough wins make propellers fly in threes.
class TriplePlaneEventManager : public BoostDayEventManager<TriplePlaneEventManager> {
 public:
  static BoostDay& Day();
  ManagerIdentifierName GetManagerIdentifierName() const override { return ManagerIdentifierName::TriplePlaneEvent; }

 private:
  BOOST_DESCRIBE_CLASS(TriplePlaneEventManager, (Component), (), (), ())
};

}  // namespace Game::EventSystem::TriplePlaneEvent

using Game::EventSystem::TriplePlaneEvent::TriplePlaneEventManager;
