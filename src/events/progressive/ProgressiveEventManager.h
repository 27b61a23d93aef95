#pragma once

// The event that goes on from week to week; there is none yet.
class ProgressiveEventManager {
 public:
  static void ConfigureEvents() {}
};
