/*
 * Counts a label from the last target to the next one with a tween. The last target is stored when
 * a count starts, not when it ends, so a new step begins there even if the old count is cut short.
 */
#include "ui/hud/AmountCounter.h"

#include "engine/tween/Tweens.h"

void AmountCounter::ShowLastAmount() {
  if (_previousAmount == -1) _previousAmount = _savedAmount();
  Write(_previousAmount);
}

void AmountCounter::ShowSavedAmount() {
  _incrementTween.Kill();  // or it would write its old end value over the new amount
  _previousAmount = _savedAmount();
  Write(_previousAmount);
}

bool AmountCounter::Step(std::optional<float> seconds) {
  // A first showing or a spend goes straight to the saved amount and leaves the queue as it is.
  if (_previousAmount == -1 || PendingChange() < 0) {
    ShowSavedAmount();
    return false;
  }
  int end = _savedAmount();
  // With 100 shown and 120 and 150 queued, one step counts to 120, and the next counts to 150 and
  // ends history mode.
  if (!_changeHistory.empty()) {
    end = _changeHistory.front();
    _changeHistory.pop_front();
  }
  if (_changeHistory.empty()) _useHistory = false;
  if (end == _previousAmount) return false;  // a count to it may still run

  const int start = std::exchange(_previousAmount, end);
  _incrementTween.Kill();
  _incrementTween = Engine::Tweens::To(
      _label.Get(), [start] { return start; }, [this](int amount) { Write(amount); }, end,
      seconds.value_or(GetDurationForChange(end - start)));
  return true;
}

void AmountCounter::ResetHistory() {
  _changeHistory.clear();
  _useHistory = false;
}

bool AmountCounter::QueueChange() {
  if (_useHistory) _changeHistory.push_back(_savedAmount());
  return _useHistory;
}

// The last change is added to every earlier amount: 120, 150, 160 becomes 130, 160.
void AmountCounter::MergeLastChangeIntoFirst() {
  if (_changeHistory.size() < 2) return;
  const int last = _changeHistory.back();
  _changeHistory.pop_back();
  const int change = last - _changeHistory.back();
  for (int& amount : _changeHistory) amount += change;
}
