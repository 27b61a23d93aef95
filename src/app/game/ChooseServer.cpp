/*
 * Turns one text into the list of backend servers, and leaves the choice unset when the settings
 * already name some.
 */
#include "app/game/ChooseServer.h"

#include "engine/net/Http.h"
#include "sdk/backend/BackendServers.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/MarketingSettings.h"
#include "server/BuiltInServer.h"

void ChooseServer(Engine::Loop& loop, const std::string& server) {
  if (server == "none") {
    // An empty list is a choice too: unlike an unset value, it says that there is no server.
    BackendServers::Chosen.emplace();
  } else if (!server.empty()) {
    loop.Get<Engine::Http>().AllowPlain(server);
    BackendServers::Chosen = std::vector{BackendServer{"private", server}};
  } else if (MarketingSDK::Settings().backendServers.empty()) {
    loop.Get<BuiltInServer>();
    // The saves already lie beside the built-in server.
    BackendServers::Chosen = std::vector{BackendServer{BuiltInServer::Region, BuiltInServer::Address, false}};
  }
}
