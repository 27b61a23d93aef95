#pragma once
#include <string>

#include "engine/frame/Time.h"
#include "foundation/enums/RewardTypes.h"

// One progressive event as it is configured.
// STAND-IN: the steps and the translated names are missing.
struct EventItem {
  std::string eventName;
  Game::EventSystem::ProgressiveEvent::EventMissionType missionType = {};
  Engine::DateTime startDate = {};
  int eventDuration = 0;  // days

  const std::string& GetEventName() const { return eventName; }
};
