#pragma once
#include <mutex>

#include "analytics/service/cache/IEventCacher.h"

// Gives the rest of the analytics service access to the event cache. The events are encrypted and written beside the
// frames, because the end of a level has a dozen of them.
class EventCacherManager : public std::enable_shared_from_this<EventCacherManager> {
 public:
  explicit EventCacherManager(std::shared_ptr<IEventCacher> eventCacher) : _eventCacher(std::move(eventCacher)) {}

  void CacheEvent(const Engine::JsonValue& event);
  std::vector<IEventCacher::Batch> GetEvents();
  void OnTrackResult(bool success, const IEventCacher::Batch& data, const IEventCacher::FailedEvents& failedEvents) {
    _eventCacher->OnTrackResult(success, data, failedEvents);
  }

 private:
  void WriteWaiting();

  const std::shared_ptr<IEventCacher> _eventCacher;
  std::mutex _writing;  // keeps the events in order; locked before _waitingMutex
  std::mutex _waitingMutex;
  std::vector<Engine::JsonValue> _waiting;
};
