#pragma once
#include <deque>
#include <optional>

#include "engine/text/Label.h"
#include "engine/tween/Tween.h"
#include "foundation/Names.h"

// Shows a saved amount in a label and counts it up. In history mode changes are queued as absolute amounts, and each
// step shows the next one, so that the number grows when a flying reward arrives and not when it is credited.
class AmountCounter {
 public:
  explicit AmountCounter(int (*savedAmount)()) : _savedAmount(savedAmount) {}
  void Bind(const Ref<Engine::Label>& label) { _label = label; }

  static float GetDurationForChange(int diffAmount) { return diffAmount < 10 ? 0.3f : diffAmount < 50 ? 0.5f : 1; }
  int PendingChange() const { return _savedAmount() - _previousAmount; }

  void ShowLastAmount();  // does not skip a queued step
  void ShowSavedAmount();
  // Counts to the next queued amount or, without one, to the saved amount; a spend is shown at once. Without a duration
  // it is taken from the size of this step. Returns whether a count started.
  bool Step(std::optional<float> seconds = {});
  void FinishCounting() { _incrementTween.Complete(); }

  void UseHistory() { _useHistory = true; }
  void ResetHistory();
  bool QueueChange();  // false outside history mode
  void MergeLastChangeIntoFirst();  // one step then shows both

 private:
  void Write(int amount) const { _label->text = Engine::ToText(amount); }

  int (*_savedAmount)();
  Ref<Engine::Label> _label;
  int _previousAmount = -1;  // -1: nothing was shown yet
  Engine::Tween _incrementTween;
  std::deque<int> _changeHistory;
  bool _useHistory = false;
};
