#pragma once
#include "analytics/service/cache/IEventCacher.h"

// Gives the rest of the analytics service access to the event cache.
class EventCacherManager {
 public:
  explicit EventCacherManager(std::shared_ptr<IEventCacher> eventCacher) : _eventCacher(std::move(eventCacher)) {}

  void CacheEvent(const Engine::JsonValue& event) { _eventCacher->CacheEvent(event); }
  std::vector<IEventCacher::Batch> GetEvents() { return _eventCacher->GetEvents(); }
  void OnTrackResult(bool success, const IEventCacher::Batch& data, const IEventCacher::FailedEvents& failedEvents) {
    _eventCacher->OnTrackResult(success, data, failedEvents);
  }

 private:
  const std::shared_ptr<IEventCacher> _eventCacher;
};
