#pragma once
#include "engine/tween/Spline.h"
#include "engine/tween/TransformMotion.h"

namespace Engine {

// Moves an object from its current position through a list of points.
class PathMotion final : public Motion {
 public:
  PathMotion(Object& object, TransformPart part, std::vector<Vec3> points, PathShape shape, int samples,
             PathFacing facing)
      : _object(object), _points(std::move(points)), _samples(samples), _part(part), _shape(shape), _facing(facing) {}
  void Begin() override;
  void Apply(float part, const Ease& ease, int loops) override { Write(ease.At(part), loops); }
  void Reset() override { Write(0, 0); }
  void RestartFromCurrent() override;
  void SetRelative() override { _isRelative = true; }

 private:
  void Write(float at, int loops);
  void MovePoints(Vec3 by);

  Object& _object;
  std::vector<Vec3> _points;
  Spline _path;
  int _samples;
  TransformPart _part;
  PathShape _shape;
  PathFacing _facing;
  bool _isRelative = false;
};

// Moves an object around a centre that is relative to its start position, in its parent's space.
class ArcMotion final : public Motion {
 public:
  ArcMotion(Object& object, Vec2 center, float degrees) : _object(object), _center(center), _degrees(degrees) {}
  void Begin() override { _start = _object.GetTransform().LocalPosition(); }
  void Apply(float part, const Ease& ease, int loops) override;
  void Reset() override { _object.GetTransform().SetLocalPosition(_start); }
  void RestartFromCurrent() override { Begin(); }

 private:
  Object& _object;
  Vec2 _center;
  float _degrees;
  Vec3 _start;
};

}  // namespace Engine
