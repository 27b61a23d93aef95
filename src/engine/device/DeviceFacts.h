#pragma once
#include <string>

#include "engine/device/Locale.h"

namespace Engine {

// What does not change while the game runs.
struct DeviceFacts {
  static constexpr const char* ApplicationId = "com.brivanta.knotwell";
  static constexpr const char* ProductName = "Knotwell";
  static constexpr const char* Version = "1.0.0";
  static constexpr int VersionNumber = 1000;  // rises with every build that players get

  static std::string OperatingSystem();          // "Linux"
  static std::string OperatingSystemVersion();   // "6.1.0"
  static std::string StoreName() { return {}; }  // it was built here, and bought nowhere
  static std::string Language() { return DeviceLanguage(); }
  static std::string Country() { return DeviceCountry(); }
  static std::string VendorId() { return {}; }
  static float ScreenDensity() { return 0; }  // pixels an inch; 0: unknown
};

}  // namespace Engine
