/*
 * Reads and writes one property of a transform, and builds two kinds of motion on that.
 * TransformMotion supplies the access and the choice of rotation direction, while ValueMotion
 * interpolates. SwingMotion does its own interpolation, from one turning point to the next around
 * the rest value captured in Begin. Its turning points are pure functions of the swing number and
 * the seed, so they can be computed again at each step.
 */
#include "engine/tween/TransformMotion.h"

#include <cmath>

#include "engine/base/Random.h"

namespace Engine {

Vec3 ReadPart(const Object& object, TransformPart part) {
  const Transform& transform = object.GetTransform();
  switch (part) {
    case TransformPart::Position: return transform.Position();
    case TransformPart::LocalPosition: return transform.LocalPosition();
    case TransformPart::Rotation: return transform.Euler();
    case TransformPart::LocalRotation: return transform.LocalEuler();
    default: return transform.LocalScale();
  }
}

void WritePart(Object& object, TransformPart part, Vec3 value) {
  Transform& transform = object.GetTransform();
  // Angles are wrapped, so that a full turn gives exactly no rotation.
  const auto turned = [&] {
    const auto within = [](float degrees) {
      // 270 becomes -90 and 360 becomes 0; smaller angles pass through unchanged.
      return std::abs(degrees) < 180 ? degrees : std::remainder(degrees, 360.0f);
    };
    return Vec3(within(value.x), within(value.y), within(value.z));
  };
  switch (part) {
    case TransformPart::Position: return transform.SetPosition(value);
    case TransformPart::LocalPosition: return transform.SetLocalPosition(value);
    case TransformPart::Rotation: return transform.SetEuler(turned());
    case TransformPart::LocalRotation: return transform.SetLocalEuler(turned());
    default: return transform.SetLocalScale(value);
  }
}

void TransformMotion::SetRelative() {
  // A relative change of 720 degrees must stay two turns, so AdjustEnd must not shorten it.
  _turn = Turn::Full;
  ValueMotion::SetRelative();
}

void TransformMotion::Write(const TweenValue& value) {
  Vec3 written = value.As<Vec3>();
  // The other axes are read afresh at each write, so separate tweens can drive them at the same
  // time.
  if (_axis != All) {
    const Vec3 present = ReadPart(_object, _part);
    if (_axis != X) written.x = present.x;
    if (_axis != Y) written.y = present.y;
    if (_axis != Z) written.z = present.z;
  }
  WritePart(_object, _part, written);
}

void TransformMotion::AdjustEnd(const TweenValue& start, TweenValue& end) {
  if (_turn == Turn::Full || (_part != TransformPart::Rotation && _part != TransformPart::LocalRotation)) return;
  // From 350 to 10 the difference of -340 becomes 20, so the end is 370 and the tween passes
  // through 360 instead of turning back.
  const auto nearest = [](double from, double to) { return from + std::remainder(to - from, 360.0); };
  end = {nearest(start.x, end.x), nearest(start.y, end.y), nearest(start.z, end.z), 0};
}

SwingMotion SwingMotion::Punch(Object& object, TransformPart part, Vec3 by, int swings, float elasticity) {
  SwingMotion punch(object, part, by, swings);
  punch._elasticity = Clamp01(elasticity);
  return punch;
}

SwingMotion SwingMotion::Shake(Object& object, TransformPart part, Vec3 by, int swings, float randomness,
                               bool fadesOut) {
  SwingMotion shake(object, part, by, swings);
  shake._isShake = true;
  shake._randomness = randomness;
  shake._fadesOut = fadesOut;
  return shake;
}

void SwingMotion::Begin() {
  _rest = ReadPart(_object, _part);
  // The range starts at 1 because TurningPoint takes a seed of 0 to mean no randomness.
  if (_isShake && _randomness != 0) _seed = VisualRandom().Range(1, 1 << 30);
}

// Returns the turning point of a swing. Directions are recomputed from the seed, so that nothing has to be stored.
Vec3 SwingMotion::TurningPoint(int swing) const {
  // The first and last points are zero, so the motion starts and ends at rest. This also keeps a
  // single swing away from the division by _swings - 1 below.
  if (swing <= 0 || swing >= _swings) return {};
  const bool isBack = swing % 2 == 0;
  float size = isBack ? -1 : 1;
  // With 5 swings the sizes of points 1 to 4 are 1, 0.75, 0.5 and 0.25 before the sign is applied.
  if (_fadesOut) size *= 1 - static_cast<float>(swing - 1) / static_cast<float>(_swings - 1);
  if (!_isShake) return _by * (isBack ? size * _elasticity : size);

  // The same number gives the same draw until the seed changes. That matters because the end of
  // one swing is computed again as the start of the next.
  const auto draw = [this](std::uint64_t what) {  // from -1 to 1
    return static_cast<float>(RandomSource(_seed + what * 7919).Unit() * 2 - 1);
  };
  // Without randomness the shake follows the strength vector's axes; otherwise each shake picks its own direction.
  float angle = std::atan2(_by.y != 0 ? 1.0f : 0.0f, _by.x != 0 ? 1.0f : 0.0f) * RadiansToDegrees;
  float turn = 0;
  if (_seed) {
    turn = draw(swing) * _randomness;
    // Draw 0 is shared by the whole shake and sets its base direction; the swing's own draw only
    // adds the deviation.
    angle += draw(0) * 180 + turn;
  }
  angle *= DegreesToRadians;
  return Vec3(_by.x * std::cos(angle), _by.y * std::sin(angle), _by.z * std::cos(turn * DegreesToRadians)) * size;
}

void SwingMotion::Apply(float part, const Ease& ease, int) {
  // The ease runs once per swing, not over the whole motion. With 5 swings, part 0.5 gives 2.5:
  // halfway in time from point 2 to point 3.
  const float at = part * static_cast<float>(_swings);
  const int swing = static_cast<int>(at);
  WritePart(_object, _part,
            _rest + Lerp(TurningPoint(swing), TurningPoint(swing + 1), ease.At(at - static_cast<float>(swing))));
}

}  // namespace Engine
