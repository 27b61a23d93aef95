#pragma once
#include "engine/storage/Preferences.h"

// The build of the game that the player installed first. Conversions of old save data depend on it.
struct InstalledBuild {
  static constexpr const char* Key = "Knotwell_InstalledBuildNumber_New";

  // -1 when it was never recorded.
  static int Number() {
    for (const char* key : {Key, "Knotwell_InstalledBuildNumber", "MarketingSDK_InstalledBuildNumber"})
      if (Engine::Preferences::Has(key)) return Engine::Preferences::GetInt(key);
    return -1;
  }
};
