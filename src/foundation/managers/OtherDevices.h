#pragma once
#include "engine/base/Action.h"

// What the player has done on his other devices.
struct OtherDevices {
  // Whether this device may still lack some of it. Without a network it does not wait.
  static bool MayHaveNews();
  // Calls `work` as soon as this device lacks nothing, or after so many seconds. If that loads the game scene anew,
  // `work` ends with its owner.
  static void Await(double longest, const Engine::Action<>& work);
};
