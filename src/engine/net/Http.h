#pragma once
#include <functional>
#include <string>

#include "engine/frame/Loop.h"

namespace Engine {

// An HTTP response.
struct HttpAnswer {
  int Status = 0;  // 0 if no response arrived in time
  std::string Body;

  bool IsSuccess() const { return Status >= 200 && Status < 300; }
};

// Sends HTTP requests. Every request fails unless a test sets `server`.
// STAND-IN: there is no HTTP client; only tests answer requests.
class Http : public Service {
 public:
  using Service::Service;
  static Http& Current() { return Loop::Of<Http>(); }

  // `done` is called exactly once, in a later frame. The timeout is in seconds.
  void Get(const std::string& address, double timeout, Action<HttpAnswer> done);

  std::function<void(const std::string& address, std::function<void(HttpAnswer)> answer)> server;
};

}  // namespace Engine
