#pragma once
#include "engine/base/Describe.h"
#include "engine/objects/Routine.h"
#include "sdk/core/save/MergeRule.h"

// The saved number of times that the player has started the game.
struct AppUtilsSave {
  static inline int AppLaunchCount = 0;
  static constexpr MergeRule Merging[] = {{Merge::Grows, "AppLaunchCount"}};
  BOOST_DESCRIBE_CLASS(AppUtilsSave, (), (AppLaunchCount), (), ())
};

struct AppUtils {
  static int GetStoredAppLaunchCount() { return AppUtilsSave::AppLaunchCount; }
  static int GetAppLaunchCount() { return GetStoredAppLaunchCount(); }
  static void IncrementAppLaunchCount();
  // Waits until the device has a network.
  static Engine::Task<> CheckForInternet(double tryDelayInSeconds);
};
