#include "analytics/service/client/ServiceAddress.h"

#include "engine/base/Format.h"
#include "sdk/backend/BackendServers.h"

std::string Brivanta::Tallymetric::Client::ServiceAddress(const std::string& setting, const std::string& ownPath,
                                                          const std::string& region) {
  if (!setting.empty()) return Engine::Format(setting, region);
  const std::vector<BackendServer> servers = BackendServers::All();
  return servers.empty() ? "" : servers.front().address + ownPath;
}
