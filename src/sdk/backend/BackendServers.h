#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Describe.h"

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

  static std::vector<BackendServer> All();
};
