#pragma once
#include <optional>
#include <vector>

#include "events/progressive/EventItem.h"
#include "foundation/managers/Singleton.h"

// The schedule of the progressive event: a cycle of events that follow each other at local midnight. Nothing is saved;
// it is built from the remote settings and the clock.
class ProgressiveEventManager : public Singleton<ProgressiveEventManager> {
 public:
  static inline int EventStartLevel = 0;

  // Unusable settings are logged and leave the schedule as it was.
  static void ConfigureEvents();

  // The occurrence in force. It changes only when the events are configured.
  static const std::optional<EventItem>& CurrentEvent() { return _currentEvent; }
  // The occurrence that the clock lies in, or else the one in force.
  static std::optional<EventItem> GetCurrentEvent();
  static const std::vector<EventItem>& GetEvents() { return _eventHolder.events; }  // two cycles
  static const EventItem* GetEventItemFromId(int eventId) { return _eventHolder.Find(eventId); }

  // The first call after the end switches to the next occurrence. While rewards are due or playing the switch waits,
  // and the result is not positive.
  static std::chrono::microseconds GetRemainingTime();

  static void ResetStaticVariables();

  void OnCreated() override;

 private:
  static void SwitchToNextEvent();
  static void OnFinishedShowingRewards();

  static inline EventHolder _eventHolder;
  static inline OrderHolder _orderHolder;
  static inline std::optional<EventItem> _currentEvent;
  static inline bool _isInitialized = false;
  static inline bool _shouldEventsBeConfigured = false;  // A switch is running.
  static inline bool _isListeningToMenuRewardsDataAnimationFinished = false;

  BOOST_DESCRIBE_CLASS(ProgressiveEventManager, (Component), (), (), ())
};
