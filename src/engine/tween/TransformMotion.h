#pragma once
#include "engine/objects/Object.h"
#include "engine/tween/Tweens.h"

namespace Engine {

// The property of a transform that a tween changes.
enum class TransformPart : std::uint8_t { Position, LocalPosition, Rotation, LocalRotation, Scale };

Vec3 ReadPart(const Object& object, TransformPart part);
void WritePart(Object& object, TransformPart part, Vec3 value);

// Tweens a position, a rotation in degrees or a scale, as a whole or along one axis.
class TransformMotion final : public ValueMotion {
 public:
  enum Axis : std::uint8_t { X, Y, Z, All };

  TransformMotion(Object& object, TransformPart part, Axis axis, const TweenValue& end, Turn turn = Turn::Shorter)
      : ValueMotion(end), _object(object), _part(part), _axis(axis), _turn(turn) {}
  void SetRelative() override;

 private:
  TweenValue Read() override { return ReadPart(_object, _part); }
  void Write(const TweenValue& value) override;
  void AdjustEnd(const TweenValue& start, TweenValue& end) override;

  Object& _object;
  TransformPart _part;
  Axis _axis;
  Turn _turn;
};

// A punch or shake: it oscillates around the initial position, rotation or scale, and ends on it.
class SwingMotion final : public Motion {
 public:
  // A punch oscillates along a line. `elasticity` is how far it swings to the opposite side.
  static SwingMotion Punch(Object& object, TransformPart part, Vec3 by, int swings, float elasticity);
  // A shake changes its direction by up to `randomness` degrees from swing to swing.
  static SwingMotion Shake(Object& object, TransformPart part, Vec3 by, int swings, float randomness, bool fadesOut);

  void Begin() override;
  void Apply(float part, const Ease& ease, int loops) override;
  void Reset() override { WritePart(_object, _part, _rest); }
  void RestartFromCurrent() override { Begin(); }

 private:
  SwingMotion(Object& object, TransformPart part, Vec3 by, int swings)
      : _object(object), _by(by), _swings(swings), _part(part) {}
  Vec3 TurningPoint(int swing) const;

  Object& _object;
  Vec3 _by, _rest;
  int _swings;
  int _seed = 0;
  float _elasticity = 1, _randomness = 0;
  TransformPart _part;
  bool _isShake = false, _fadesOut = true;
};

}  // namespace Engine
