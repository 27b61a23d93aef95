#include "sdk/backend/BackendServers.h"

#include "sdk/core/MarketingSDK.h"
#include "sdk/core/MarketingSettings.h"

std::vector<BackendServer> BackendServers::All() {
  std::vector<BackendServer> servers = Chosen.value_or(MarketingSDK::Settings().backendServers);
  for (BackendServer& server : servers)
    while (server.address.ends_with('/')) server.address.pop_back();
  return servers;
}
