#pragma once
#include <any>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/net/Http.h"

namespace Server {

// An HTTP request on its way through the backend.
struct Request {
  Engine::HttpRequest Http;
  std::optional<std::string> PlayerId;  // who has sent it, if it has a valid token
  std::vector<std::any> Results;        // of its slow work so far
};

// Thrown when a request needs the result of work that would make all others wait. Another thread does the work, and
// then the request is carried out again; see Call::Beside.
struct SlowWork {
  std::function<std::any()> Run;  // null if the request does the work itself, in steps; see Call::Pause
  std::string PlayerId;           // whose turn it takes
};

}  // namespace Server
