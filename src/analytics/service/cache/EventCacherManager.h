#pragma once
#include "analytics/service/cache/IEventCacher.h"
#include "engine/objects/WorkQueue.h"

// Gives the rest of the analytics service access to the event cache. Events are encrypted and written beside the
// frames, because the end of a level has a dozen of them.
class EventCacherManager {
 public:
  explicit EventCacherManager(std::shared_ptr<IEventCacher> eventCacher) : _eventCacher(std::move(eventCacher)) {}

  void CacheEvent(Engine::JsonValue event) {
    _writing.Add([cacher = _eventCacher, event = std::move(event)] { cacher->CacheEvent(event); });
  }
  std::vector<IEventCacher::Batch> GetEvents() {
    _writing.Finish();
    return _eventCacher->GetEvents();
  }
  void OnTrackResult(bool success, const IEventCacher::Batch& data, const IEventCacher::FailedEvents& failedEvents) {
    _eventCacher->OnTrackResult(success, data, failedEvents);
  }

 private:
  const std::shared_ptr<IEventCacher> _eventCacher;
  Engine::WorkQueue _writing;
};
