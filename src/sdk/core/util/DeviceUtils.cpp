/*
 * Joins the operating system's name and version with a single space.
 */
#include "sdk/core/util/DeviceUtils.h"

#include "engine/device/DeviceFacts.h"

std::string DeviceUtils::OperatingSystemVersion() {
  return Engine::DeviceFacts::OperatingSystem() + " " + Engine::DeviceFacts::OperatingSystemVersion();
}
