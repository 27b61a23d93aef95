#pragma once
#include "analytics/service/client/AnalyticsConfig.h"
#include "engine/data/JsonValue.h"

namespace Brivanta::Tallymetric::Client {

// The event stream of the chosen region. Each event is one record of the stream.
struct Events {
  using FailedIndexes = std::vector<int>;  // of the events that were not accepted

  static void Initialize(const Region& region);
  static Engine::Task<FailedIndexes> SendBatchedEvents(std::vector<Engine::JsonValue> events);
  static Engine::Task<bool> SendEvent(Engine::JsonValue event);
};

}  // namespace Brivanta::Tallymetric::Client
