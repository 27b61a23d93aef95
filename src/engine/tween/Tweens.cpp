/*
 * Builds tweens and controls them in bulk. The functions that change an object turn their
 * arguments into a motion, many of them through Change, Punch or Shake, and pass it with the
 * object and the duration to Make. Call and NewSequence have no motion and take a bare record from
 * the current TweenRunner instead. The functions that take a TweenKey first fetch the matching
 * handles from that runner and then apply one operation to each, while the two queries at the end
 * only ask it.
 */
#include "engine/tween/Tweens.h"

#include <algorithm>

#include "engine/tween/PathMotion.h"
#include "engine/tween/TransformMotion.h"
#include "engine/tween/TweenRunner.h"

namespace Engine::Tweens {

namespace {
using Axis = TransformMotion::Axis;
using Part = TransformPart;

// The object is used twice: Make ties the tween to it, and the motion changes it. Only Rotate and
// RotateLocal pass a turn, since positions and scales have no way round to choose.
Tween Change(TweenTarget object, Part part, Axis axis, const TweenValue& to, float seconds, Turn turn = Turn::Shorter) {
  return Make(*object, TransformMotion(*object, part, axis, to, turn), seconds);
}

int SwingsIn(float seconds, int vibrato) {
  return std::max(2, static_cast<int>(static_cast<float>(vibrato) * seconds));
}

Tween Punch(TweenTarget object, Part part, Vec3 by, float seconds, int vibrato, float elasticity) {
  return Make(*object, SwingMotion::Punch(*object, part, by, SwingsIn(seconds, vibrato), elasticity), seconds);
}

// The number of swings grows with the duration, so a longer shake has more swings rather than
// slower ones.
Tween Shake(TweenTarget object, Part part, Vec3 by, float seconds, int vibrato, float randomness, bool fadeOut) {
  const int swings = SwingsIn(seconds, vibrato);
  return Make(*object, SwingMotion::Shake(*object, part, by, swings, randomness, fadeOut), seconds);
}
}  // namespace

Tween Move(TweenTarget object, Vec3 to, float seconds) {
  return Change(object, Part::Position, Axis::All, to, seconds);
}
// A single number fills all components of the TweenValue, so the axis has to say which of them
// counts.
Tween MoveX(TweenTarget object, float to, float seconds) {
  return Change(object, Part::Position, Axis::X, to, seconds);
}
Tween MoveY(TweenTarget object, float to, float seconds) {
  return Change(object, Part::Position, Axis::Y, to, seconds);
}
// The offset goes in as the end value, and SetRelative makes it count from the current position.
// Without that call the object would move to the offset as if it were a point in the world.
Tween MoveBy(TweenTarget object, Vec3 offset, float seconds) { return Move(object, offset, seconds).SetRelative(); }
Tween MoveLocal(TweenTarget object, Vec3 to, float seconds) {
  return Change(object, Part::LocalPosition, Axis::All, to, seconds);
}
Tween MoveLocalX(TweenTarget object, float to, float seconds) {
  return Change(object, Part::LocalPosition, Axis::X, to, seconds);
}
Tween MoveLocalY(TweenTarget object, float to, float seconds) {
  return Change(object, Part::LocalPosition, Axis::Y, to, seconds);
}
Tween MoveLocalBy(TweenTarget object, Vec3 offset, float seconds) {
  return MoveLocal(object, offset, seconds).SetRelative();
}

Tween Scale(TweenTarget object, Vec3 to, float seconds) { return Change(object, Part::Scale, Axis::All, to, seconds); }
// The number fills x, y and z alike, so 2 means a scale of (2, 2, 2), depth included.
Tween Scale(TweenTarget object, float to, float seconds) { return Change(object, Part::Scale, Axis::All, to, seconds); }
Tween ScaleX(TweenTarget object, float to, float seconds) { return Change(object, Part::Scale, Axis::X, to, seconds); }
Tween ScaleY(TweenTarget object, float to, float seconds) { return Change(object, Part::Scale, Axis::Y, to, seconds); }

Tween Rotate(TweenTarget object, Vec3 to, float seconds, Turn turn) {
  return Change(object, Part::Rotation, Axis::All, to, seconds, turn);
}
Tween RotateLocal(TweenTarget object, Vec3 to, float seconds, Turn turn) {
  return Change(object, Part::LocalRotation, Axis::All, to, seconds, turn);
}
// Works on the local rotation although the name does not say so, and leaves the turn at its
// default, Turn::Shorter.
Tween RotateBy(TweenTarget object, Vec3 degrees, float seconds) {
  return RotateLocal(object, degrees, seconds).SetRelative();
}

Tween PunchPosition(TweenTarget object, Vec3 by, float seconds, int vibrato, float elasticity) {
  return Punch(object, Part::LocalPosition, by, seconds, vibrato, elasticity);
}
Tween PunchRotation(TweenTarget object, Vec3 by, float seconds, int vibrato, float elasticity) {
  return Punch(object, Part::LocalRotation, by, seconds, vibrato, elasticity);
}
Tween PunchScale(TweenTarget object, Vec3 by, float seconds, int vibrato, float elasticity) {
  return Punch(object, Part::Scale, by, seconds, vibrato, elasticity);
}

Tween ShakePosition(TweenTarget object, Vec3 strength, float seconds, int vibrato, float randomness, bool fadeOut) {
  return Shake(object, Part::LocalPosition, strength, seconds, vibrato, randomness, fadeOut);
}
Tween ShakePosition(TweenTarget object, float strength, float seconds, int vibrato, float randomness, bool fadeOut) {
  // Only x and y get the strength, so the shake stays in the plane.
  return ShakePosition(object, Vec3(strength, strength), seconds, vibrato, randomness, fadeOut);
}
Tween ShakeRotation(TweenTarget object, Vec3 strength, float seconds, int vibrato, float randomness, bool fadeOut) {
  return Shake(object, Part::LocalRotation, strength, seconds, vibrato, randomness, fadeOut);
}
Tween ShakeRotation(TweenTarget object, float strength, float seconds, int vibrato, float randomness, bool fadeOut) {
  // Only z gets the strength, which turns a flat object within its own plane.
  return ShakeRotation(object, Vec3(0, 0, strength), seconds, vibrato, randomness, fadeOut);
}

// The points are taken by value and moved into the motion, so a caller that hands over a temporary
// pays for no copy.
Tween Path(TweenTarget object, std::vector<Vec3> points, float seconds, PathShape shape, int samples,
           PathFacing facing) {
  return Make(*object, PathMotion(*object, Part::Position, std::move(points), shape, samples, facing), seconds);
}
Tween PathLocal(TweenTarget object, std::vector<Vec3> points, float seconds, PathShape shape, int samples,
                PathFacing facing) {
  return Make(*object, PathMotion(*object, Part::LocalPosition, std::move(points), shape, samples, facing), seconds);
}
Tween Arc(TweenTarget object, Vec2 center, float degrees, float seconds) {
  return Make(*object, ArcMotion(*object, center, degrees), seconds);
}

Tween Call(float seconds, Action<> action) {
  // The length of the record serves as the delay. No motion is attached, so the tween changes no
  // object by itself.
  TweenRecord& tween = TweenRunner::Current().New(seconds);
  TweenRunner::Current().Set(tween, TweenMoment::Call, std::move(action));
  return Tween(tween);
}

Sequence NewSequence() {
  TweenRecord& tween = TweenRunner::Current().New(0, true);
  // Linear replaces the ease that the record came with, so that time within the sequence runs
  // evenly and the easing is left to its items.
  tween.Shape = Ease::Linear;
  return Tween(tween);
}

namespace {
// Find returns a vector of its own, so an operation may create or kill tweens without disturbing
// this loop. Tweens created meanwhile are not visited, but one that an earlier operation killed
// still is, through its handle.
template <class F>
void ForEach(const TweenKey& which, F operation) {
  for (const Tween& tween : TweenRunner::Current().Find(which)) operation(tween);
}
}  // namespace

void Play(TweenKey which) {
  ForEach(which, [](const Tween& tween) { tween.Play(); });
}
void Pause(TweenKey which) {
  ForEach(which, [](const Tween& tween) { tween.Pause(); });
}
void PlayForward(TweenKey which) {
  ForEach(which, [](const Tween& tween) { tween.PlayForward(); });
}
void PlayBackward(TweenKey which) {
  ForEach(which, [](const Tween& tween) { tween.PlayBackward(); });
}
void Restart(TweenKey which) {
  ForEach(which, [](const Tween& tween) { tween.Restart(); });
}
void Rewind(TweenKey which) {
  ForEach(which, [](const Tween& tween) { tween.Rewind(); });
}
void GoTo(TweenKey which, float seconds) {
  ForEach(which, [seconds](const Tween& tween) { tween.GoTo(seconds); });
}
void Complete(TweenKey which) {
  ForEach(which, [](const Tween& tween) { tween.Complete(); });
}
void Kill(TweenKey which, bool complete) {
  ForEach(which, [complete](const Tween& tween) { tween.Kill(complete); });
}
// The flag limits the search to playing tweens; with false, paused ones count as well.
bool IsActive(TweenKey which) { return TweenRunner::Current().HasAny(which, false); }
bool IsPlaying(TweenKey which) { return TweenRunner::Current().HasAny(which, true); }

}  // namespace Engine::Tweens
