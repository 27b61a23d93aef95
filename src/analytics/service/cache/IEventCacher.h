#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "engine/data/JsonValue.h"

// Events that are sent together.
class ICachedData {
 public:
  virtual ~ICachedData() = default;
  std::vector<Engine::JsonValue> Events;
};

// Keeps events until they were sent. Any thread may call it.
class IEventCacher {
 public:
  using Batch = std::shared_ptr<const ICachedData>;
  using FailedEvents = std::optional<std::vector<Engine::JsonValue>>;

  virtual ~IEventCacher() = default;
  virtual void CacheEvent(const Engine::JsonValue& event) = 0;
  virtual std::vector<Batch> GetEvents() = 0;
  // Forgets the batch, or keeps the events that failed if there is a list of them.
  virtual void OnTrackResult(bool success, const Batch& data, const FailedEvents& failedEvents) = 0;
};
