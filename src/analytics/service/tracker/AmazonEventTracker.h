#pragma once
#include "analytics/service/tracker/IEventTracker.h"

// Sends the cached events to the event stream, one file after the other, and then waits before it looks again.
class AmazonEventTracker : public EventTrackerBase {
 public:
  explicit AmazonEventTracker(std::shared_ptr<EventCacherManager> eventCacherManager, int senderWaitIntervalMS = 2000);
  ~AmazonEventTracker() override;
  void StopTracking() override;  // what is being sent now is finished

 protected:
  virtual void FlushEvents();

 private:
  const int _senderWaitIntervalMS;
  const std::shared_ptr<bool> _flushing = std::make_shared<bool>(true);  // shared with the loop, which ends later
};
