#pragma once
#include <optional>
#include <vector>

#include "events/framework/EventTypes.h"
#include "events/framework/ScorePushTracker.h"

// Keeps an online event's score until the backend has accepted it. Only one push runs at a time, or the backend would
// count the unsent total twice; the requests made meanwhile share the next push. When an answer was lost, the score
// that the backend has counted is fetched before anything is sent again.
class EventScoreSender : public Tracked {
 public:
  struct Request {
    KnotwellEventType eventType = KnotwellEventType::None;
    int amount = 0;
    bool isIncremental = true;  // Otherwise the amount is the whole score.
    bool isForced = false;      // Sends a total of 0 as well.
    bool isSaved = true;        // Otherwise the unsent score is kept in memory only.
  };

  // `send` gets the total and must report exactly once whether the backend accepted it. `fetch` passes the player's
  // score to OnFetched, if there is an answer, and then calls back. `unanswered` is where a push without an answer is
  // noted.
  EventScoreSender(Action<int, Action<bool>> send, Action<Action<>> fetch, std::function<UnansweredPush&()> unanswered)
      : _send(std::move(send)), _fetch(std::move(fetch)), _pushes(std::move(unanswered)) {}

  void Push(Request request, const Action<bool>& onComplete);
  // Call it when the event has ended. Returns the score that came too late.
  int Reset(KnotwellEventType eventType);

  // Call it when a fetch is sent, and OnFetched with the answer. That returns false for an answer which is older than
  // the last push.
  int FetchMark() const { return _pushes.FetchMark(); }
  bool OnFetched(const Request& unsent, int fetchMark, int score);

 private:
  using Callback = std::function<void(bool)>;

  int Unsent(const Request& request) const;
  void AddUnsent(const Request& request, int amount);
  void SendWaiting();
  void SendUnsent(const Request& request, const Callback& end);

  Action<int, Action<bool>> _send;
  Action<Action<>> _fetch;
  ScorePushTracker _pushes;
  int _cachedScore = 0, _resetCount = 0;
  bool _isSending = false;
  std::optional<Request> _waiting;
  std::vector<Action<bool>> _waitingCallbacks;
};
