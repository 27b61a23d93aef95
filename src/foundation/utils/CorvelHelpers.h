#pragma once
#include "engine/base/Math.h"

// Small math helpers. XY ignores the depth and XZ the height; angles are in radians.
namespace Brivanta::Utility::GenericUtilities::CorvelHelpers {

namespace Math {
constexpr float ReMap(float value, float originalMin, float originalMax, float newMin, float newMax) {
  return (value - originalMin) / (originalMax - originalMin) * (newMax - newMin) + newMin;
}
}  // namespace Math

namespace Physics {
// Intersects two line segments in the XZ plane. End points count; parallel segments never intersect.
bool LineLineIntersection(Engine::Vec3 a1, Engine::Vec3 a2, Engine::Vec3 b1, Engine::Vec3 b2,
                          Engine::Vec3& hitPosition);
}  // namespace Physics

namespace Random {
Engine::Vec2 OnUnitCircle();
int Sign();  // 1 or -1
bool Bool();
float GetGaussianDistributedRandom(float mean, float sigma);
float GetGaussianDistributedRange(float min, float max);  // clamped to the range
}  // namespace Random

namespace Vector {
inline float DistanceXY(Engine::Vec3 a, Engine::Vec3 b) { return std::hypot(a.x - b.x, a.y - b.y); }
inline float DistanceXZ(Engine::Vec3 a, Engine::Vec3 b) { return std::hypot(a.x - b.x, a.z - b.z); }
inline Engine::Vec3 AngleToDirectionXY(float radians) { return {std::cos(radians), std::sin(radians), 0}; }
inline Engine::Vec3 AngleToDirectionXZ(float radians) { return {std::cos(radians), 0, std::sin(radians)}; }
inline float DirectionXYToAngle(Engine::Vec3 direction) { return std::atan2(direction.y, direction.x); }
inline float DirectionXZToAngle(Engine::Vec3 direction) { return std::atan2(direction.z, direction.x); }
inline Engine::Vec3 RotatePointAroundPivot(Engine::Vec3 point, Engine::Vec3 pivot, Engine::Quaternion rotation) {
  return pivot + rotation * (point - pivot);
}
inline Engine::Vec3 RotatePointAroundPivot(Engine::Vec3 point, Engine::Vec3 pivot, Engine::Vec3 degrees) {
  return RotatePointAroundPivot(point, pivot, Engine::Quaternion::Euler(degrees));
}
// A point on a horizontal figure eight, which is traced once as the factor goes from 0 to 1.
inline Engine::Vec2 SampleFromEightShape(Engine::Vec2 shapeSize, float factor) {
  return {std::sin(2 * Engine::Pi * factor) * shapeSize.x, -std::sin(4 * Engine::Pi * factor) * shapeSize.y};
}
}  // namespace Vector

}  // namespace Brivanta::Utility::GenericUtilities::CorvelHelpers
