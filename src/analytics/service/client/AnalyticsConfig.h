#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Describe.h"
#include "engine/objects/Routine.h"

namespace Brivanta::Tallymetric::Client {

// A place where events can be sent to.
struct Region {
  std::string cloudPing;  // the host that answers pings, with an optional port
  std::string region, poolId, streamName;
  BOOST_DESCRIBE_CLASS(Region, (), (cloudPing, region, poolId, streamName), (), ())
};

struct ClientConfig {
  int sessionIdleTimeout = 60;  // seconds
  int batchSize = 10;
  int batchTimeoutMs = 2000;
  BOOST_DESCRIBE_CLASS(ClientConfig, (), (sessionIdleTimeout, batchSize, batchTimeoutMs), (), ())
};

// What the analytics service tells the game at its start.
class AnalyticsConfig {
 public:
  std::string status, defaultRegion;
  std::string bestRegion;  // the name of the chosen region
  std::vector<Region> regions;
  std::string requestIp;  // the device's address as the service sees it
  ClientConfig config;

  // Chooses the region that answers first. Returns nothing if there are no regions.
  Engine::Task<std::optional<Region>> FindBestRegionAsync();
  Engine::Task<std::optional<Region>> PingRegionsAsync(std::string marker, Engine::Cancellation cancellation);

  Region GetRegion(const std::string& name) const;  // an empty one if there is none with this name

 private:
  std::string HostOf(const Region& region) const;

  BOOST_DESCRIBE_CLASS(AnalyticsConfig, (), (status, defaultRegion, bestRegion, regions, requestIp, config), (), ())
};

}  // namespace Brivanta::Tallymetric::Client
