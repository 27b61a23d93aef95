/*
 * Computes and writes the value of a tween between its captured start and its end, and connects
 * new tween records to the runner and their target.
 */
#include "engine/tween/Motion.h"

#include "engine/tween/TweenRunner.h"

namespace Engine {

void ValueMotion::Begin() {
  if (!_hasStart) _start = Read();
  if (_isRelative) _end = _start + _end;
  AdjustEnd(_start, _end);
}

void ValueMotion::Apply(float part, const Ease& ease, int loops) {
  const double eased = ease.At(part);
  if (loops == 0 && eased == 1) return Write(_end);  // exact, without rounding errors
  // With start 2, end 5, two completed loops, eased 0.5 and an ease that ends at 1, this writes 2
  // + 3 * 2.5 = 9.5.
  Write(_start + (_end - _start) * (eased + loops * ease.At(1)));
}

void ValueMotion::RestartFromCurrent() {
  const TweenValue change = _end - _start;
  _start = Read();
  _end = _start + change;
}

void ValueMotion::From(const TweenValue& start) {
  _start = start;
  _hasStart = true;
  Write(start);
}

TweenRecord& Tweens::New(const Tracked& target, float seconds) {
  TweenRecord& tween = TweenRunner::Current().New(seconds);
  tween.Target = target;
  return tween;
}

MotionBox& Tweens::MotionOf(TweenRecord& tween) { return tween.Animation; }

}  // namespace Engine
