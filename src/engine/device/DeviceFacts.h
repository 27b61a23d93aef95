#pragma once
#include <string>

#include "engine/device/Locale.h"

namespace Engine {

// Constant information about the application and the device.
struct DeviceFacts {
  static constexpr const char* ApplicationId = "com.brivanta.knotwell";
  static constexpr const char* ProductName = "Knotwell";
  static constexpr const char* Version = "1.0.0";
  static constexpr int VersionNumber = 1000;  // increases with every released build

  static std::string OperatingSystem();          // "Linux"
  static std::string OperatingSystemVersion();   // "6.1.0"
  static std::string StoreName() { return {}; }  // empty: this build does not come from an app store
  static std::string Language() { return DeviceLanguage(); }
  static std::string Country() { return DeviceCountry(); }
  static float ScreenDensity() { return 0; }  // pixels per inch; 0 if unknown
};

}  // namespace Engine
