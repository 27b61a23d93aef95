#pragma once
#include <string>

#include "engine/frame/Time.h"

// One configured progressive event.
// STAND-IN: only what the notifications read.
struct EventItem {
  Engine::DateTime startDate;
  int eventDuration = 0;  // days

  std::string GetEventName() const { return {}; }
};
