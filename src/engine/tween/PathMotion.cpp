/*
 * Moves an object along a spline or around a centre. PathMotion::Begin builds the spline from the
 * object's current place and the given points, and Write then samples it for each step. Begin has
 * to come first, because the path is empty until then and a restart measures its shift from the
 * old path.
 */
#include "engine/tween/PathMotion.h"

#include <cmath>

namespace Engine {

namespace {

Spline PathThrough(Vec3 start, const std::vector<Vec3>& points, PathShape shape, int samples) {
  std::vector<Spline::Knot> knots;
  knots.reserve(points.size() + 1);
  knots.push_back({start, {}, {}});
  if (shape == PathShape::Cubic) {
    // Points come in threes: the next knot, the control point after the current knot, and the
    // control point before the next one. One or two left over at the end are ignored.
    for (std::size_t i = 0; i + 2 < points.size(); i += 3) {
      knots.back().Out = points[i + 1] - knots.back().Position;
      knots.push_back({points[i], points[i + 2] - points[i], {}});
    }
    return Spline(std::move(knots), samples);
  }
  for (const Vec3& point : points) knots.push_back({point, {}, {}});
  for (std::size_t i = 0; i < knots.size(); ++i) {
    Spline::Knot& knot = knots[i];
    const Vec3 before = knots[i > 0 ? i - 1 : 0].Position;
    const Vec3 after = knots[i + 1 < knots.size() ? i + 1 : i].Position;
    const bool isEnd = i == 0 || i + 1 == knots.size();
    const bool isSmooth = shape == PathShape::Smooth && !isEnd;
    // A smooth knot takes its tangent from its neighbours: for knots at 0, 3 and 9 the middle one
    // gets In -1.5 and Out 1.5. Otherwise the control points lie a third of the way along the
    // straight segments.
    knot.In = isSmooth ? (before - after) / 6 : (before - knot.Position) / 3;
    knot.Out = isSmooth ? (after - before) / 6 : (after - knot.Position) / 3;
  }
  return Spline(std::move(knots), samples);
}

}  // namespace

void PathMotion::Begin() {
  const Vec3 start = ReadPart(_object, _part);
  if (_isRelative) MovePoints(start);
  _path = PathThrough(start, _points, _shape, _samples);
}

void PathMotion::RestartFromCurrent() {
  const Vec3 start = ReadPart(_object, _part);
  MovePoints(start - _path.At(0));
  _path = PathThrough(start, _points, _shape, _samples);
}

void PathMotion::MovePoints(Vec3 by) {
  for (Vec3& point : _points) point += by;
}

void PathMotion::Write(float at, int loops) {
  const Vec3 place = _path.At(at);
  WritePart(_object, _part, loops ? place + (_path.At(1) - _path.At(0)) * static_cast<float>(loops) : place);
  if (_facing == PathFacing::Fixed) return;
  const Vec3 ahead = _path.Direction(at);
  // Without a direction the object keeps the rotation it has.
  if (ahead == Vec3()) return;
  const Vec3 turned(0, 0, std::atan2(ahead.y, ahead.x) * RadiansToDegrees);
  const bool isLocal = _part == TransformPart::LocalPosition;
  WritePart(_object, isLocal ? TransformPart::LocalRotation : TransformPart::Rotation, turned);
}

void ArcMotion::Apply(float part, const Ease& ease, int loops) {
  const double turns = ease.At(part) + loops * ease.At(1);
  // Wrapping in double precision makes whole turns give an angle of 0, so 720 degrees end exactly
  // on the start position.
  const auto angle = static_cast<float>(std::remainder(turns * _degrees, 360.0)) * DegreesToRadians;
  const float sine = std::sin(angle), cosine = std::cos(angle);
  const Vec2 arm = -_center;
  const Vec2 moved = _center + Vec2(arm.x * cosine - arm.y * sine, arm.x * sine + arm.y * cosine);
  _object.GetTransform().SetLocalPosition(_start + Vec3(moved));
}

}  // namespace Engine
