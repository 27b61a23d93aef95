#include <algorithm>

#include "engine/frame/Time.h"
#include "engine/tween/TweenRunner.h"

namespace Engine {

void TweenRunner::Finish(TweenRecord& tween, const TweenRecord::Pass& pass) {
  if (tween.IsDead || tween.Changes != pass.Changes || !tween.HasEnded() || tween.PendingMoments) return;
  if (tween.IsKept)
    SetPlaying(tween, false);
  else
    Kill(tween);
}

void TweenRunner::Run(TweenRecord& tween, double seconds) {
  if (tween.IsGone()) return Kill(tween);
  const TweenRecord::Pass pass(tween, TweenRecord::Pass::Playing);
  if (!tween.IsBackward) {
    tween.Advance(seconds, pass);
    Finish(tween, pass);
    return;
  }
  tween.Retreat(std::min(seconds, tween.Elapsed() - tween.Waited), pass);
  if (!pass.IsOver() && tween.IsAtStart()) SetPlaying(tween, false);
}

// First runs everything that begins or ends within the frame, in time order, then advances all tweens by the rest of
// the frame. So a long frame fires callbacks in the same order as many short ones.
void TweenRunner::Step() {
  ++_step;
  _isStepping = true;
  const double scaled = Time::Delta(), unscaled = Time::UnscaledDelta();
  const bool isFrozen = scaled <= 0 && unscaled > 0;
  const std::size_t count = _tweens.size();
  for (std::size_t i = 0; i < count; ++i) {
    TweenRecord& tween = *_tweens[i];
    tween.Left = -1;
    // Paused tweens are checked only every 64 steps.
    const bool isChecked = tween.IsPlaying || (_step + i) % 64 == 0;
    if (isChecked && tween.IsGone()) _now.push_back(i);
    if (!IsStepped(tween) || (isFrozen && !tween.IsUnscaled)) continue;
    tween.Left = (tween.IsUnscaled ? unscaled : scaled) * tween.TimeScale;
    if (!tween.IsBackward) AddDue(i, 0);
  }
  RunDue();
  for (std::size_t i = 0; i < count; ++i) {
    TweenRecord& tween = *_tweens[i];
    if (tween.Left > 0 && IsStepped(tween)) Run(tween, tween.Left);
  }
  _isStepping = false;
  Sweep();
}

void TweenRunner::AddDue(std::size_t index, double after) {
  TweenRecord& tween = *_tweens[index];
  const double next = tween.UntilNext();
  if (next > tween.Left + TimeEpsilon) {
    if (tween.TrySkipIdleTime(tween.Left)) tween.Left = -1;
    return;
  }
  after += next / tween.TimeScale;
  if (after <= 0)
    _now.push_back(index);
  else
    _due.push_back({static_cast<std::int64_t>(after / TimeEpsilon + 0.5), index, after});
}

void TweenRunner::RunDue() {
  for (std::size_t i = 0; i < _now.size(); ++i) RunNext(_now[i], 0);
  _now.clear();
  std::make_heap(_due.begin(), _due.end());
  while (!_due.empty()) {
    const Due due = _due.front();
    std::pop_heap(_due.begin(), _due.end());
    _due.pop_back();
    const std::size_t before = _due.size();
    RunNext(due.Index, due.After);
    if (_due.size() > before) std::push_heap(_due.begin(), _due.end());
  }
}

// Runs a tween up to its next moment and schedules the one after it.
void TweenRunner::RunNext(std::size_t index, double after) {
  TweenRecord& tween = *_tweens[index];
  if (tween.IsGone()) return Kill(tween);
  if (!IsStepped(tween)) return;
  const double next = tween.UntilNext();
  if (next > tween.Left + TimeEpsilon) return;  // another callback moved it
  Run(tween, next);
  tween.Left = std::max(0.0, tween.Left - next);
  if (IsStepped(tween) && !tween.IsBackward && tween.UntilNext() > 0) AddDue(index, after);
}

}  // namespace Engine
