#pragma once
#include "engine/tween/Spline.h"
#include "engine/tween/TransformMotion.h"

namespace Engine {

// Through points, from where the object is.
class PathMotion final : public Motion {
 public:
  PathMotion(Object& object, TransformPart part, std::vector<Vec3> points, PathShape shape, int samples,
             PathFacing facing)
      : _object(object), _points(std::move(points)), _samples(samples), _part(part), _shape(shape), _facing(facing) {}
  void Begin() override;
  void Apply(float part, const Ease& ease, int loops) override { Write(ease.At(part), loops); }
  void Reset() override { Write(0, 0); }
  void GoOn() override;
  void SetRelative() override { _isRelative = true; }

 private:
  void Write(float at, int loops);
  void MovePoints(Vec3 by);

  Object& _object;
  std::vector<Vec3> _points;
  Spline _way;
  int _samples;
  TransformPart _part;
  PathShape _shape;
  PathFacing _facing;
  bool _isRelative = false;
};

// Round a centre given from the object's first place, in its parent.
class ArcMotion final : public Motion {
 public:
  ArcMotion(Object& object, Vec2 center, float degrees) : _object(object), _center(center), _degrees(degrees) {}
  void Begin() override { _start = _object.GetTransform().LocalPosition(); }
  void Apply(float part, const Ease& ease, int loops) override;
  void Reset() override { _object.GetTransform().SetLocalPosition(_start); }
  void GoOn() override { Begin(); }

 private:
  Object& _object;
  Vec2 _center;
  float _degrees;
  Vec3 _start;
};

}  // namespace Engine
