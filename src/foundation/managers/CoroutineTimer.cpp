/*
 * Start runs Count on the host, which adds the passed time to the saved value until the target is
 * reached. Progress lives in that value, so a later start goes on from there.
 */
#include "foundation/managers/CoroutineTimer.h"

CoroutineTimer::CoroutineTimer(Component& hostComponent, Ref<float> saveTimeRef, float targetValue)
    : _hostComponent(hostComponent), _saveTimeRef(std::move(saveTimeRef)), _targetValue(targetValue) {}

CoroutineTimer::~CoroutineTimer() { _updateRoutine.Stop(); }

CoroutineTimer& CoroutineTimer::OnUpdate(const Action<>& action) {
  Updated.Clear();
  Updated.Add(action);
  return *this;
}

CoroutineTimer& CoroutineTimer::OnComplete(const Action<>& action) {
  Completed.Clear();
  Completed.Add(action);
  return *this;
}

void CoroutineTimer::Start() {
  if (_updateRoutine.IsRunning()) return;
  _isStopped = false;
  if (_saveTimeRef.Get() < _targetValue)
    _updateRoutine = _hostComponent->StartRoutine(Count());
  else
    Completed.Raise();
}

// Also drops the listeners; set them again before a restart.
void CoroutineTimer::Stop() {
  _isStopped = true;
  _updateRoutine.Stop();
  Updated.Clear();
  Completed.Clear();
}

Engine::Task<> CoroutineTimer::Count() {
  for (double last = Time::Now();; last = Time::Now()) {
    Updated.Raise();
    if (_isStopped) co_return;
    if (_saveTimeRef.Get() >= _targetValue) break;
    co_await Engine::Seconds(1);
    // Adds the measured time, as a wait can take longer than a second.
    _saveTimeRef.Set(_saveTimeRef.Get() + static_cast<float>(Time::Now() - last));
  }
  // Removes the overshoot: 9.6 + 1 becomes 10 for a target of 10.
  _saveTimeRef.Set(_targetValue);
  _updateRoutine = {};  // a listener of Completed may restart the timer
  Completed.Raise();
}
