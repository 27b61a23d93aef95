#pragma once
#include <string>

namespace Engine {

// What the device is set to.
std::string DeviceLanguage();  // "en", always in lower case
std::string DeviceCountry();   // "GB"; empty when nothing says so

}  // namespace Engine
