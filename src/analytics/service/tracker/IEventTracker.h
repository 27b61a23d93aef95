#pragma once
#include "analytics/service/cache/EventCacherManager.h"

// Takes events from the cache and sends them.
class IEventTracker {
 public:
  virtual ~IEventTracker() = default;
  virtual void SetEventCacher(std::shared_ptr<EventCacherManager> eventCacherManager) = 0;
  virtual void StopTracking() = 0;
};

class EventTrackerBase : public IEventTracker {
 public:
  void SetEventCacher(std::shared_ptr<EventCacherManager> eventCacherManager) override {
    _eventCacherManager = std::move(eventCacherManager);
  }

 protected:
  std::shared_ptr<EventCacherManager> _eventCacherManager;
};

// Sends nothing; it is used until the service is configured.
class DummyEventTracker : public IEventTracker {
 public:
  void SetEventCacher(std::shared_ptr<EventCacherManager>) override {}
  void StopTracking() override {}
};

// Holds the tracker in use.
class EventTrackerManager {
 public:
  explicit EventTrackerManager(std::shared_ptr<IEventTracker> eventTracker) : _eventTracker(std::move(eventTracker)) {}

  void SetTracker(std::shared_ptr<IEventTracker> eventTracker) {
    StopTracking();
    _eventTracker = std::move(eventTracker);
  }
  void StopTracking() {
    if (_eventTracker) _eventTracker->StopTracking();
  }

 private:
  std::shared_ptr<IEventTracker> _eventTracker;
};
