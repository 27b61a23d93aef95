#pragma once
#include <string>

namespace Engine {

// The device's locale settings.
std::string DeviceLanguage();  // "en", always in lower case
std::string DeviceCountry();   // "GB"; empty if the locale has no country

}  // namespace Engine
