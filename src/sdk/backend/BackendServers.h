#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Describe.h"
#include "engine/net/Http.h"

// A server of the backend. Each region has its own.
struct BackendServer {
  std::string region;      // for example "us-east-1"
  std::string address;     // "https://host"; plain http is for private addresses only
  bool keepsSaves = true;  // syncs the saves between the player's devices
  BOOST_DESCRIBE_CLASS(BackendServer, (), (region, address, keepsSaves), (), ())
};

// The servers that the game may use. Set them before MarketingSDK::Start; otherwise it takes those of its settings.
struct BackendServers {
  static inline std::optional<std::vector<BackendServer>> Chosen;

  // Those that could not be reached come last.
  static std::vector<BackendServer> All();
  // Sends a GET request that any server can answer to one after the other, until one does.
  static void Get(const std::string& path, double timeout, const Engine::Action<Engine::HttpAnswer>& done);
  // An address of a server has not answered. Returns the same one on the server that comes first from now on; an
  // address of somebody else is returned as it is.
  static std::string Elsewhere(const std::string& address);

 private:
  static inline std::size_t _first = 0;
};
