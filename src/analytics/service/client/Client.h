#pragma once
#include <functional>

#include "analytics/service/client/Events.h"
#include "sdk/core/MarketingSettings.h"

namespace Brivanta::Tallymetric::Client {

// The connection to the analytics services.
class Client {
 public:
  using Environment = MarketingSettings::Environment;

  // Fetches the configuration and chooses a region. Returns whether events can be sent now.
  static Engine::Task<bool> Initialize(Environment environment);
  static bool Initialized() { return _initialized; }

  // The last configuration and the chosen region.
  static inline std::optional<Brivanta::Tallymetric::Client::AnalyticsConfig> AnalyticsConfig;
  static inline std::optional<Brivanta::Tallymetric::Client::Region> Region;

  // The completions get whether everything was accepted. Before the client is initialized, a batch has no completion.
  static Engine::Task<> SendBatchedEvents(std::vector<Engine::JsonValue> events,
                                          std::function<void(bool, const Events::FailedIndexes&)> completion);
  static Engine::Task<> SendEvent(Engine::JsonValue event, std::function<void(bool)> completion);

 private:
  static inline bool _initialized = false;
};

}  // namespace Brivanta::Tallymetric::Client
