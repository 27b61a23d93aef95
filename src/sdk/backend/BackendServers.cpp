#include "sdk/backend/BackendServers.h"

#include <arpa/inet.h>

#include "engine/net/Http.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/MarketingSettings.h"
#include "sdk/core/util/SDKLog.h"

namespace {

bool IsPrivateHost(const std::string& host) {
  if (host == "localhost" || host == "[::1]") return true;
  in_addr parsed{};
  if (inet_pton(AF_INET, host.c_str(), &parsed) != 1) return false;
  const std::uint32_t ip = ntohl(parsed.s_addr);
  return ip >> 24 == 127 || ip >> 24 == 10 || ip >> 20 == 0xAC1 || ip >> 16 == 0xC0A8;
}

}  // namespace

std::vector<BackendServer> BackendServers::All() {
  std::vector<BackendServer> servers = Chosen.value_or(MarketingSDK::Settings().backendServers);
  std::erase_if(servers, [](BackendServer& server) {
    while (server.address.ends_with('/')) server.address.pop_back();
    if (IsSafe(server.address)) return false;
    SDKLog::Error(Engine::Format("The backend's address must begin with https: {0}", server.address));
    return true;
  });
  return servers;
}

bool BackendServers::IsSafe(const std::string& address) {
  constexpr std::string_view plain = "http://";
  if (address.starts_with("https://") || Engine::Http::Current().HostOf(address)) return true;
  if (!address.starts_with(plain)) return false;
  std::string host = address.substr(plain.size(), address.find('/', plain.size()) - plain.size());
  if (const std::size_t port = host.rfind(':'); port != std::string::npos && !host.ends_with(']')) host.resize(port);
  return IsPrivateHost(host);
}
