#include "engine/net/Http.h"

#include "engine/frame/Time.h"
#include "engine/net/NetHost.h"

namespace Engine {

// STAND-IN: there is no HTTP client; only servers inside this process answer.
void Http::Send(HttpRequest request, Action<HttpAnswer> done) {
  struct Pending {
    std::atomic<bool> IsAnswered = false;
    HttpAnswer Answer;
  };
  const auto pending = std::make_shared<Pending>();
  const double giveUp = Time::UnscaledNow() + request.Timeout;
  const std::optional<Engine::Cancellation> cancellation = request.Cancellation;
  if (const std::shared_ptr<NetHost> host = HostOf(request.Address))
    host->Answer(std::move(request), [pending](HttpAnswer answer) {
      pending->Answer = std::move(answer);
      pending->IsAnswered = true;
    });
  else
    pending->IsAnswered = true;
  RunTask([pending, done, giveUp, cancellation]() -> Task<> {
    const auto isCancelled = [&] { return cancellation && cancellation->IsCancelled(); };
    do co_await NextFrame();
    while (!pending->IsAnswered && !isCancelled() && Time::UnscaledNow() < giveUp);
    done(pending->IsAnswered && !isCancelled() ? pending->Answer : HttpAnswer());
  });
}

void Http::Get(const std::string& address, double timeout, Action<HttpAnswer> done) {
  Send({.Address = address, .Timeout = timeout}, std::move(done));
}

void Http::SetHost(const std::string& address, std::shared_ptr<NetHost> host) {
  std::erase_if(_hosts, [&](const auto& known) { return known.first == address; });
  if (host) _hosts.emplace_back(address, std::move(host));
}

std::shared_ptr<NetHost> Http::HostOf(const std::string& address) const {
  for (const auto& [start, host] : _hosts)
    if (address.starts_with(start)) return host;
  return nullptr;
}

}  // namespace Engine
