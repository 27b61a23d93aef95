#include "events/framework/EventScoreSender.h"

#include <algorithm>

#include "events/framework/EventSystemSaveData.h"

void EventScoreSender::Push(Request request, const Action<bool>& onComplete) {
  if (!EventSystemSaveData::GetHasJoined(request.eventType)) return onComplete(false);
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

void EventScoreSender::Reset(KnotwellEventType eventType) {
  ++_resetCount;
  if (_waiting) {  // it must not take a whole score into the next event
    _waiting->amount = 0;
    _waiting->isIncremental = true;
  }
  _cachedScore = 0;
  EventSystemSaveData::SetEarnedEventScore(eventType, 0);
}

int EventScoreSender::Unsent(const Request& request) const {
  return request.isSaved ? EventSystemSaveData::GetEarnedEventScore(request.eventType) : _cachedScore;
}

void EventScoreSender::AddUnsent(const Request& request, int amount) {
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
  const int total = request.isIncremental ? Unsent(request) : request.amount;
  const auto finish = [this, request, total, resetCount = _resetCount,
                       callbacks = std::exchange(_waitingCallbacks, {})](bool isSuccess) {
    // After a reset, the unsent score is that of another event.
    if (isSuccess && request.isIncremental && resetCount == _resetCount) AddUnsent(request, -total);
    _isSending = false;
    for (const Action<bool>& callback : callbacks) Engine::Guarded([&] { callback(isSuccess); });
    SendWaiting();
  };
  if (!EventSystemSaveData::GetHasJoined(request.eventType) || (total <= 0 && !request.isForced)) return finish(false);
  _isSending = true;
  _send(total, Action<bool>(this, finish));
}
