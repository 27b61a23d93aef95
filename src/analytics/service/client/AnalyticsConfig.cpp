#include "analytics/service/client/AnalyticsConfig.h"

#include <algorithm>

#include "analytics/service/TallymetricLogs.h"
#include "engine/base/Random.h"
#include "engine/net/Http.h"
#include "engine/net/NetAddress.h"

namespace Brivanta::Tallymetric::Client {

namespace {

constexpr double PingTimeout = 1;  // seconds
const std::string PingScheme = "http://";

std::string MakePingMarker() {
  constexpr std::string_view letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789";
  std::string marker(8, ' ');
  for (char& letter : marker) letter = letters[Engine::VisualRandom().Range(0, static_cast<int>(letters.size()))];
  return marker;
}

}  // namespace

Engine::Task<std::optional<Region>> AnalyticsConfig::FindBestRegionAsync() {
  Engine::Cancellation cancellation;
  std::optional<Region> region = co_await PingRegionsAsync(MakePingMarker(), cancellation);
  cancellation.Cancel();
  if (region) bestRegion = region->region;
  co_return region;
}

Engine::Task<std::optional<Region>> AnalyticsConfig::PingRegionsAsync(std::string marker,
                                                                      Engine::Cancellation cancellation) {
  if (marker.empty()) co_return std::nullopt;
  struct : Engine::Tracked {
    const Region* First = nullptr;
    bool IsAnswered = false;
  } pings;
  for (const Region& region : regions) {
    const auto answered = [&pings, &region](const Engine::HttpAnswer& answer) {
      if (pings.First) return;
      pings.First = &region;
      pings.IsAnswered = answer.Status != 0;
    };
    Engine::Http::Current().Send({.Address = PingScheme + region.cloudPing + "/ping?m=" + marker,
                                  .Timeout = PingTimeout,
                                  .Cancellation = cancellation,
                                  .CarriesNothing = true},
                                 {&pings, answered});
  }
  if (!regions.empty()) co_await Engine::Until([&pings] { return pings.First != nullptr; });
  if (!pings.IsAnswered) {
    TallymetricLogs::Warning(
        Engine::Format("PingRegionsAsync failed -> message : {0}\nstack trace : {1}",
                       pings.First ? "no answer from " + pings.First->cloudPing : "there are no regions", __func__),
        "PingRegionsAsync");
    co_return regions.empty() ? std::nullopt : std::optional(regions.front());
  }
  // Several regions may share a host; then the first of them is meant.
  for (const Region& region : regions)
    if (HostOf(region) == HostOf(*pings.First)) co_return region;
  co_return std::nullopt;
}

std::string AnalyticsConfig::HostOf(const Region& region) const {
  return Engine::NetAddress::Of(PingScheme + region.cloudPing).value_or(Engine::NetAddress()).Host;
}

Region AnalyticsConfig::GetRegion(const std::string& name) const {
  const auto found =
      std::find_if(regions.begin(), regions.end(), [&](const Region& one) { return one.region == name; });
  return found == regions.end() ? Region() : *found;
}

}  // namespace Brivanta::Tallymetric::Client
