#pragma once
#include <functional>
#include <string>

#include "engine/frame/Loop.h"

namespace Engine {

struct HttpAnswer {
  int Status = 0;  // 0: nobody answered in time
  std::string Body;

  bool IsSuccess() const { return Status >= 200 && Status < 300; }
};

// Asks servers. There is no way to any yet: nobody answers, unless a test does.
// STAND-IN: there is no HTTP client; only tests answer requests.
class Http : public Service {
 public:
  using Service::Service;
  static Http& Current() { return Loop::Of<Http>(); }

  // `done` is called once, and never inside this call. The time-out counts seconds.
  void Get(const std::string& address, double timeout, Action<HttpAnswer> done);

  std::function<void(const std::string& address, std::function<void(HttpAnswer)> answer)> server;
};

}  // namespace Engine
