/*
 * Keeps the order in which the servers are tried, and moves on when one gives no answer. All turns
 * the configured list by _first, Elsewhere advances _first, and GetFromServer repeats a request
 * through both until an answer comes or its count of servers is used up. The order is shared, so
 * later requests start at the server that took over.
 */
#include "sdk/backend/BackendServers.h"

#include <algorithm>

#include "sdk/core/MarketingSDK.h"
#include "sdk/core/MarketingSettings.h"

std::vector<BackendServer> BackendServers::All() {
  std::vector<BackendServer> servers = Chosen.value_or(MarketingSDK::Settings().backendServers);
  for (BackendServer& server : servers)
    while (server.address.ends_with('/')) server.address.pop_back();
  // With three servers and _first at 4, 4 % 3 = 1 puts the second one first. An empty list would
  // divide by zero.
  if (!servers.empty())
    std::rotate(servers.begin(), servers.begin() + static_cast<std::ptrdiff_t>(_first % servers.size()), servers.end());
  return servers;
}

namespace {

void GetFromServer(const std::string& address, std::size_t serversLeft, double timeout,
                   const Engine::Action<Engine::HttpAnswer>& done) {
  Engine::Http& http = Engine::Http::Current();
  http.Get(address, timeout, {&http, [=](const Engine::HttpAnswer& answer) {
                                const bool isReached = answer.Status != 0;
                                // A status such as 500 counts as reached and goes to the caller.
                                if (isReached || serversLeft <= 1 || answer.Failure == Engine::HttpFailure::Cancelled)
                                  return done(answer);
                                GetFromServer(BackendServers::Elsewhere(address), serversLeft - 1, timeout, done);
                              }});
}

}  // namespace

void BackendServers::Get(const std::string& path, double timeout, const Engine::Action<Engine::HttpAnswer>& done) {
  const std::vector<BackendServer> servers = All();
  if (servers.empty()) return Engine::PostToMain([done] { done({}); });
  GetFromServer(servers.front().address + path, servers.size(), timeout, done);
}

// The slash in the comparison keeps a host "game" from matching "game2/ping"; it relies on All
// having removed trailing slashes.
std::string BackendServers::Elsewhere(const std::string& address) {
  const std::vector<BackendServer> servers = All();
  for (std::size_t i = 0; i < servers.size(); ++i)
    if (address.starts_with(servers[i].address + '/')) {
      if (i == 0) ++_first;  // otherwise another request has noticed it before
      return All().front().address + address.substr(servers[i].address.size());
    }
  return address;
}
