#include "sdk/core/util/DeviceUtils.h"

#include <sys/utsname.h>

std::string DeviceUtils::OperatingSystemVersion() {
  utsname system;
  return uname(&system) == 0 ? std::string(system.sysname) + " " + system.release : "";
}
