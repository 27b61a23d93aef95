#pragma once
#include <vector>

#include "events/progressive/EventItem.h"

// The event that goes on from week to week; there is none yet.
class ProgressiveEventManager {
 public:
  static void ConfigureEvents() {}
  static std::vector<EventItem> GetEvents() { return {}; }  // STAND-IN: none is configured
};
