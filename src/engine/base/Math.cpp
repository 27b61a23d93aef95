/*
 * Implements the rotations and the affine matrix. Angles come in as degrees and are halved for the
 * quaternion. Products apply the right operand first, and the formulas expect quaternions of
 * length 1.
 */
#include "engine/base/Math.h"

namespace Engine {

Quaternion Quaternion::AngleAxis(float degrees, Vec3 axis) {
  const Vec3 n = Normalized(axis) * std::sin(degrees * DegreesToRadians / 2);
  return {n.x, n.y, n.z, std::cos(degrees * DegreesToRadians / 2)};
}

Quaternion Quaternion::AroundZ(float degrees) {
  const float half = degrees * DegreesToRadians / 2;
  return {0, 0, std::sin(half), std::cos(half)};
}

Quaternion Quaternion::Euler(Vec3 degrees) {
  // Gives the same result as the full product, without two multiplications by the identity.
  if (degrees.x == 0 && degrees.y == 0) return AroundZ(degrees.z);
  return AngleAxis(degrees.y, {0, 1, 0}) * AngleAxis(degrees.x, {1, 0, 0}) * AroundZ(degrees.z);
}

Vec3 Quaternion::ToEuler() const {
  // The rotation's third column and second row hold all that is needed for the order y, x, z.
  const float sinX = 2 * (w * x - y * z);
  Vec3 angles;
  // Near 90 degrees (from about 89.7), y and z turn around the same axis and cannot be told apart.
  // So z becomes 0 and y takes the whole turn.
  if (std::abs(sinX) > 0.99999f) {
    angles = {std::copysign(90.0f, sinX), 2 * std::atan2(y, w) * RadiansToDegrees, 0};
  } else {
    angles.x = std::asin(sinX) * RadiansToDegrees;
    angles.y = std::atan2(2 * (w * y + x * z), 1 - 2 * (x * x + y * y)) * RadiansToDegrees;
    angles.z = std::atan2(2 * (w * z + x * y), 1 - 2 * (x * x + z * z)) * RadiansToDegrees;
  }
  for (float* angle : {&angles.x, &angles.y, &angles.z}) {
    if (*angle < 0) *angle += 360;
    // A tiny negative angle plus 360 can round to exactly 360, which must become 0 to stay below
    // it.
    if (*angle >= 360) *angle -= 360;
  }
  return angles;
}

Quaternion operator*(Quaternion a, Quaternion b) {
  return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
          a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
}

Vec3 operator*(Quaternion q, Vec3 v) {
  const Vec3 axis{q.x, q.y, q.z};
  // Equals q * v * inverse of q with fewer operations. For 90 degrees around z and v = (1, 0, 0),
  // t is about (0, 1.41, 0); t * w adds (0, 1, 0), the last cross product adds (-1, 0, 0), and the
  // sum is (0, 1, 0).
  const Vec3 t = Cross(axis, v) * 2;
  return v + t * q.w + Cross(axis, t);
}

Matrix Matrix::From(Vec3 position, Quaternion rotation, Vec3 scale) {
  if (rotation.x == 0 && rotation.y == 0) {  // fast path: almost everything rotates around z only
    // Double-angle formulas: z and w are the sine and cosine of half the angle, so no
    // trigonometric call is needed.
    const float cosine = 1 - 2 * rotation.z * rotation.z, sine = 2 * rotation.z * rotation.w;
    return {{cosine * scale.x, sine * scale.x, 0}, {-sine * scale.y, cosine * scale.y, 0}, {0, 0, scale.z}, position};
  }
  // Each column is a scaled axis after the rotation, so scale acts first, then rotation, then
  // position.
  return {rotation * Vec3(scale.x, 0, 0), rotation * Vec3(0, scale.y, 0), rotation * Vec3(0, 0, scale.z), position};
}

Matrix Matrix::Inverse() const {
  // A 2D scale leaves z at 0. Treating it as 1 keeps the matrix invertible and changes nothing in the plane.
  const Vec3 depth = Z == Vec3() ? Vec3(0, 0, 1) : Z;
  // Cross products of the columns, divided by the determinant, are the rows of the inverse. They
  // are transposed into columns below.
  const Vec3 rowX = Cross(Y, depth), rowY = Cross(depth, X), rowZ = Cross(X, Y);
  const float determinant = Dot(X, rowX);
  if (determinant == 0) return {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}, -Origin};
  const float f = 1 / determinant;
  Matrix inverse{
      Vec3(rowX.x, rowY.x, rowZ.x) * f, Vec3(rowX.y, rowY.y, rowZ.y) * f, Vec3(rowX.z, rowY.z, rowZ.z) * f, {}};
  // Undoes the translation in the inverted axes: with X = (2, 0, 0) and Origin = (6, 0, 0), the
  // new origin is (-3, 0, 0).
  inverse.Origin = -inverse.Direction(Origin);
  return inverse;
}

}  // namespace Engine
