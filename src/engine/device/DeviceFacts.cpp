/*
 * Asks uname for the system's name and release, and returns an empty text if the call fails.
 */
#include "engine/device/DeviceFacts.h"

#include <sys/utsname.h>

namespace Engine {

std::string DeviceFacts::OperatingSystem() {
  utsname system;
  return uname(&system) == 0 ? system.sysname : "";
}
std::string DeviceFacts::OperatingSystemVersion() {
  utsname system;
  return uname(&system) == 0 ? system.release : "";
}

}  // namespace Engine
