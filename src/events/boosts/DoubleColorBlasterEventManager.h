#pragma once
#include "foundation/managers/Singleton.h"

namespace Game::EventSystem::DoubleColorBlasterEvent {

// Colour blasters that fire twice, won by a streak. There are none yet.
class DoubleColorBlasterEventManager : public Singleton<DoubleColorBlasterEventManager> {
 public:
  bool GetIsActive() const { return false; }
  bool HasLevelStartedWithActiveEvent = false;
};

}  // namespace Game::EventSystem::DoubleColorBlasterEvent

using Game::EventSystem::DoubleColorBlasterEvent::DoubleColorBlasterEventManager;
