#pragma once
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/frame/Loop.h"
#include "engine/objects/Routine.h"

namespace Engine {

class NetHost;

struct HttpHeader {
  std::string Name, Value;
};

struct HttpRequest {
  std::string Method = "GET";
  std::string Address;  // an http or https URL
  std::vector<HttpHeader> Headers;
  std::string Body;
  double Timeout = 8;  // seconds, name look-up and connection included
  std::optional<Engine::Cancellation> Cancellation;
};

// Why a request got no response.
enum class HttpFailure { None, TimedOut, NotReached, Cancelled, Certificate, TooLarge };

// An HTTP response.
struct HttpAnswer {
  int Status = 0;  // 0 if there was no response
  std::string Body;
  std::vector<HttpHeader> Headers;
  HttpFailure Failure = HttpFailure::None;

  bool IsSuccess() const { return Status >= 200 && Status < 300; }
};

// Sends HTTP requests, many at once. No frame waits for one.
class Http : public Service {
 public:
  using Service::Service;
  static Http& Current() { return Loop::Of<Http>(); }

  // `done` is called exactly once, in a later frame.
  void Send(HttpRequest request, Action<HttpAnswer> done);
  void Get(const std::string& address, double timeout, Action<HttpAnswer> done);

  // Sends every request whose address begins with `address` to a server inside this process. Null removes it.
  void SetHost(const std::string& address, std::shared_ptr<NetHost> host);
  std::shared_ptr<NetHost> HostOf(const std::string& address) const;

 private:
  std::vector<std::pair<std::string, std::shared_ptr<NetHost>>> _hosts;
};

}  // namespace Engine
