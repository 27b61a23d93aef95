#pragma once
#include <string>

#include "engine/base/Describe.h"

BOOST_DEFINE_ENUM_CLASS(MarketName, AppStore, TestFlight, GooglePlay, HuaweiAppGallery, AmazonAppStore,
                        SamsungGalaxyAppsStore, Unknown)

// Facts about the device and the store that the game came from.
struct DeviceUtils {
  static inline std::string StoreName;  // where the game was installed from: the name of a MarketName, or empty
  static inline std::string IPAddress;  // as the analytics see it

  static std::string GetDevicePlatform() { return "android"; }  // the value that the backend expects
  static std::string OperatingSystemVersion();
  static bool IsAppLive() { return !StoreName.empty() && StoreName != "Unknown" && StoreName != "TestFlight"; }
};
