#pragma once
#include "foundation/managers/Singleton.h"

namespace Game::EventSystem::TriplePlaneEvent {

// Three planes in place of one, won by a streak. There is none yet.
class TriplePlaneEventManager : public Singleton<TriplePlaneEventManager> {
 public:
  bool GetIsActive() const { return false; }
  bool HasLevelStartedWithActiveEvent = false;
};

}  // namespace Game::EventSystem::TriplePlaneEvent

using Game::EventSystem::TriplePlaneEvent::TriplePlaneEventManager;
