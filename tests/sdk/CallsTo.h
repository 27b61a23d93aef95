#pragma once
#include <string>
#include <vector>

#include "engine/device/Calls.h"

// The calls to one outside service since the last calls were taken, without the name of the service.
inline std::vector<std::string> CallsTo(const std::string& service) {
  std::vector<std::string> calls;
  for (const std::string& call : Engine::Calls::Current().Take())
    if (call.starts_with(service + ".")) calls.push_back(call.substr(service.size() + 1));
  return calls;
}
