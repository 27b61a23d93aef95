/*
 * Collects points as unsent score and pushes their total, one push at a time. Push records the
 * amount and merges the request into the waiting one, SendWaiting starts it when nothing is
 * running, and SendUnsent subtracts the total once it is accepted. Each finished push calls its
 * callbacks and then looks for the next waiting request.
 */
#include "events/framework/EventScoreSender.h"

#include <algorithm>

#include "events/framework/EventSystemSaveData.h"
#include "sdk/core/save/SaveManager.h"

void EventScoreSender::Push(Request request, const Action<bool>& onComplete) {
  if (!EventSystemSaveData::GetHasJoined(request.eventType)) return onComplete(false);
  // Recorded before any sending, so the points survive a push that fails or has to wait.
  if (request.isIncremental) AddUnsent(request, request.amount);
  if (_waiting) {
    request.isForced |= _waiting->isForced;
    // A plain flush must not displace a whole score that still waits.
    if (request.isIncremental && request.amount == 0 && !_waiting->isIncremental) {
      request.amount = _waiting->amount;
      request.isIncremental = false;
    }
  }
  _waiting = request;
  _waitingCallbacks.push_back(onComplete);
  SendWaiting();
}

int EventScoreSender::Reset(KnotwellEventType eventType) {
  ++_resetCount;
  if (_waiting) {  // it must not take a whole score into the next event
    // The request itself stays, so that its callbacks still get an answer.
    _waiting->amount = 0;
    _waiting->isIncremental = true;
  }
  _pushes.Forget();
  const int late = std::exchange(_cachedScore, 0) + EventSystemSaveData::GetEarnedEventScore(eventType);
  EventSystemSaveData::SetEarnedEventScore(eventType, 0);
  return late;
}

bool EventScoreSender::OnFetched(const Request& unsent, int fetchMark, int score) {
  if (fetchMark < 0 || fetchMark != FetchMark()) return false;
  AddUnsent(unsent, -_pushes.OnFetched(fetchMark, score));
  return true;
}

int EventScoreSender::Unsent(const Request& request) const {
  return request.isSaved ? EventSystemSaveData::GetEarnedEventScore(request.eventType) : _cachedScore;
}

void EventScoreSender::AddUnsent(const Request& request, int amount) {
  // A subtraction stops at zero: with 3 unsent, an amount of -5 becomes -3.
  amount = std::max(amount, -Unsent(request));
  if (amount == 0) return;
  if (!request.isSaved) {
    _cachedScore += amount;
    return;
  }
  EventSystemSaveData::AddEarnedEventScore(request.eventType, amount);
}

void EventScoreSender::SendWaiting() {
  if (_isSending || !_waiting) return;
  const Request request = *std::exchange(_waiting, std::nullopt);
  const Callback end = [this, callbacks = std::exchange(_waitingCallbacks, {})](bool isAccepted) {
    // Cleared before the callbacks run, so that one which pushes again can start sending at once.
    _isSending = false;
    for (const Action<bool>& callback : callbacks) Engine::Guarded([&] { callback(isAccepted); });
    SendWaiting();
  };
  const int total = request.isIncremental ? Unsent(request) : request.amount;
  if (!EventSystemSaveData::GetHasJoined(request.eventType) || (total <= 0 && !request.isForced)) return end(false);
  _isSending = true;
  if (!request.isIncremental) return _send(total, Action<bool>(this, end));
  if (!_pushes.MustFetchFirst()) return SendUnsent(request, end);
  // If a fetch is still due afterwards, no usable answer came; the push fails and the points stay
  // unsent.
  _fetch({this, [this, request, end] { _pushes.MustFetchFirst() ? end(false) : SendUnsent(request, end); }});
}

void EventScoreSender::SendUnsent(const Request& request, const Callback& end) {
  // Read again, because the fetch may have lowered the unsent score.
  const int total = Unsent(request);
  if (!EventSystemSaveData::GetHasJoined(request.eventType)) return end(false);
  if (total <= 0 && !request.isForced) return end(true);  // the fetched score has them all
  _pushes.BeginPush(total);
  SaveManager::SaveClassAtFrameEnd<EventSystemSaveData>();
  const auto onAnswer = [this, request, total, end, resetCount = _resetCount](bool isAccepted) {
    const bool isOver = resetCount != _resetCount;  // the unsent score is that of another event now
    _pushes.EndPush(isAccepted || isOver, isAccepted && !isOver);
    // Only what was sent is taken off: if 10 were sent and 4 earned meanwhile, 4 remain.
    if (isAccepted && !isOver) AddUnsent(request, -total);
    SaveManager::SaveClassAtFrameEnd<EventSystemSaveData>();
    end(isAccepted);
  };
  _send(total, {this, onAnswer});
}
