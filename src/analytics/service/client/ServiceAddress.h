#pragma once
#include <string>

namespace Brivanta::Tallymetric::Client {

// The address of one of the analytics services: the setting with the region in the place of {0}, or else a path of the
// game's own server. It is empty if there is neither.
std::string ServiceAddress(const std::string& setting, const std::string& ownPath, const std::string& region = {});

}  // namespace Brivanta::Tallymetric::Client
