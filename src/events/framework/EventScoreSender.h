#pragma once
#include <optional>
#include <vector>

#include "events/framework/EventTypes.h"

// Keeps an online event's score until the backend has accepted it. Only one push runs at a time, or the backend would
// count the unsent total twice; the requests made meanwhile share the next push.
class EventScoreSender : public Tracked {
 public:
  struct Request {
    KnotwellEventType eventType = KnotwellEventType::None;
    int amount = 0;
    bool isIncremental = true;  // Otherwise the amount is the whole score.
    bool isForced = false;      // Sends a total of 0 as well.
    bool isSaved = true;        // Otherwise the unsent score is kept in memory only.
  };

  // `send` gets the total and must report exactly once whether the backend accepted it.
  explicit EventScoreSender(Action<int, Action<bool>> send) : _send(std::move(send)) {}

  void Push(Request request, const Action<bool>& onComplete);
  void Reset(KnotwellEventType eventType);  // call it when the event has ended

 private:
  int Unsent(const Request& request) const;
  void AddUnsent(const Request& request, int amount);
  void SendWaiting();

  Action<int, Action<bool>> _send;
  int _cachedScore = 0, _resetCount = 0;
  bool _isSending = false;
  std::optional<Request> _waiting;
  std::vector<Action<bool>> _waitingCallbacks;
};
