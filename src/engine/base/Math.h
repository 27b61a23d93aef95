/*
 * Provides the small value types for geometry and colour, passed by value, with arithmetic that is
 * mostly constexpr. Position, rotation and scale meet in Matrix::From, and the resulting matrix
 * maps points with Point and directions with Direction. Products of quaternions or matrices apply
 * the right operand first. Vec2 and Vec3 convert into each other implicitly, which drops z or sets
 * it to 0. Functions that need trigonometry or longer formulas are in Math.cpp.
 */
#pragma once
#include <algorithm>
#include <cmath>
#include <numbers>

namespace Engine {

inline constexpr float Pi = std::numbers::pi_v<float>;
inline constexpr float DegreesToRadians = Pi / 180;
inline constexpr float RadiansToDegrees = 180 / Pi;

// A 2D vector.
struct Vec2 {
  float x = 0, y = 0;
  constexpr Vec2() = default;
  constexpr Vec2(float x, float y) : x(x), y(y) {}
  constexpr bool operator==(const Vec2&) const = default;
  // The operand is a copy, so a += a and a -= a work although x is changed before y is read.
  constexpr Vec2& operator+=(Vec2 b) { return x += b.x, y += b.y, *this; }
  constexpr Vec2& operator-=(Vec2 b) { return x -= b.x, y -= b.y, *this; }
  constexpr Vec2& operator*=(float f) { return x *= f, y *= f, *this; }
};
constexpr Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }
constexpr Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }
constexpr Vec2 operator-(Vec2 a) { return {-a.x, -a.y}; }
constexpr Vec2 operator*(Vec2 a, float f) { return {a.x * f, a.y * f}; }
constexpr Vec2 operator*(float f, Vec2 a) { return a * f; }
// Multiplies component by component, as for a scale. Dot and Cross are the other products.
constexpr Vec2 operator*(Vec2 a, Vec2 b) { return {a.x * b.x, a.y * b.y}; }
constexpr Vec2 operator/(Vec2 a, float f) { return {a.x / f, a.y / f}; }
constexpr float Dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }
// The signed area of the parallelogram: positive if b lies counterclockwise from a, as with (1, 0)
// and (0, 1), which give 1. It is 0 for parallel vectors.
constexpr float Cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }
// std::hypot avoids overflow in the squares of large components.
inline float Length(Vec2 a) { return std::hypot(a.x, a.y); }
inline float Distance(Vec2 a, Vec2 b) { return Length(a - b); }
inline Vec2 Normalized(Vec2 a) {
  const float length = Length(a);
  // A vector too short to have a reliable direction gives zero instead of a division by almost
  // nothing. (3, 4) gives (0.6, 0.8).
  return length > 1e-5f ? a / length : Vec2();
}

// A 3D vector.
struct Vec3 {
  float x = 0, y = 0, z = 0;
  constexpr Vec3() = default;
  constexpr Vec3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
  // Implicit, so a Vec2 can be passed wherever a Vec3 is expected. It then lies in the plane z =
  // 0.
  constexpr Vec3(Vec2 v, float z = 0) : x(v.x), y(v.y), z(z) {}
  // Also implicit: z is lost without a cast.
  constexpr operator Vec2() const { return {x, y}; }
  constexpr bool operator==(const Vec3&) const = default;
  constexpr Vec3& operator+=(Vec3 b) { return x += b.x, y += b.y, z += b.z, *this; }
  constexpr Vec3& operator-=(Vec3 b) { return x -= b.x, y -= b.y, z -= b.z, *this; }
  constexpr Vec3& operator*=(float f) { return x *= f, y *= f, z *= f, *this; }
};
constexpr Vec3 operator+(Vec3 a, Vec3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
constexpr Vec3 operator-(Vec3 a, Vec3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
constexpr Vec3 operator-(Vec3 a) { return {-a.x, -a.y, -a.z}; }
constexpr Vec3 operator*(Vec3 a, float f) { return {a.x * f, a.y * f, a.z * f}; }
constexpr Vec3 operator*(float f, Vec3 a) { return a * f; }
constexpr Vec3 operator*(Vec3 a, Vec3 b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
constexpr Vec3 operator/(Vec3 a, float f) { return {a.x / f, a.y / f, a.z / f}; }
constexpr float Dot(Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
// Perpendicular to both, and its sign depends on the order: x cross y is z, while y cross x is -z.
constexpr Vec3 Cross(Vec3 a, Vec3 b) { return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x}; }
inline float Length(Vec3 a) { return std::sqrt(Dot(a, a)); }
inline float Distance(Vec3 a, Vec3 b) { return Length(a - b); }
inline Vec3 Normalized(Vec3 a) {
  const float length = Length(a);
  // As in 2D, a vector of almost no length gives zero, so callers may get a result whose length is
  // not 1.
  return length > 1e-5f ? a / length : Vec3();
}

// A 4D vector.
struct Vec4 {
  float x = 0, y = 0, z = 0, w = 0;
  constexpr bool operator==(const Vec4&) const = default;
};
constexpr Vec4 operator+(Vec4 a, Vec4 b) { return {a.x + b.x, a.y + b.y, a.z + b.z, a.w + b.w}; }
constexpr Vec4 operator-(Vec4 a, Vec4 b) { return {a.x - b.x, a.y - b.y, a.z - b.z, a.w - b.w}; }
constexpr Vec4 operator*(Vec4 a, float f) { return {a.x * f, a.y * f, a.z * f, a.w * f}; }

// A 2D vector of integers.
struct Vec2Int {
  int x = 0, y = 0;
  constexpr Vec2Int() = default;
  constexpr Vec2Int(int x, int y) : x(x), y(y) {}
  // Orders by x first, then by y, so (1, 9) comes before (2, 0). This makes it usable as a key in
  // sorted containers.
  constexpr auto operator<=>(const Vec2Int&) const = default;
  // Exact up to 16777216 in either direction; beyond that, a float cannot hold every integer.
  constexpr operator Vec2() const { return {static_cast<float>(x), static_cast<float>(y)}; }
};
constexpr Vec2Int operator+(Vec2Int a, Vec2Int b) { return {a.x + b.x, a.y + b.y}; }
constexpr Vec2Int operator-(Vec2Int a, Vec2Int b) { return {a.x - b.x, a.y - b.y}; }
constexpr Vec2Int operator*(Vec2Int a, int f) { return {a.x * f, a.y * f}; }

// A 3D vector of integers.
struct Vec3Int {
  int x = 0, y = 0, z = 0;
  // Compares x, then y, then z.
  constexpr auto operator<=>(const Vec3Int&) const = default;
};

// An RGBA colour with channels from 0 to 1.
struct Color {
  // The default is opaque white, which leaves another colour unchanged when multiplied with it.
  float r = 1, g = 1, b = 1, a = 1;
  constexpr bool operator==(const Color&) const = default;
  constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
  // Only declared here, because Color is still incomplete inside its own definition. The values
  // follow below the struct.
  static const Color White, Black, Clear;
};
// The operators include alpha and do not clamp, so results can leave the range from 0 to 1: White
// + White has an alpha of 2.
constexpr Color operator+(Color p, Color q) { return {p.r + q.r, p.g + q.g, p.b + q.b, p.a + q.a}; }
constexpr Color operator-(Color p, Color q) { return {p.r - q.r, p.g - q.g, p.b - q.b, p.a - q.a}; }
constexpr Color operator*(Color p, float f) { return {p.r * f, p.g * f, p.b * f, p.a * f}; }
// Tints one colour with another, channel by channel.
constexpr Color operator*(Color p, Color q) { return {p.r * q.r, p.g * q.g, p.b * q.b, p.a * q.a}; }
inline constexpr Color Color::White{1, 1, 1, 1}, Color::Black{0, 0, 0, 1}, Color::Clear{0, 0, 0, 0};

// A rectangle given by its lower left corner and its size.
struct Rect {
  float x = 0, y = 0, width = 0, height = 0;
  constexpr bool operator==(const Rect&) const = default;
  constexpr Vec2 Min() const { return {x, y}; }
  constexpr Vec2 Max() const { return {x + width, y + height}; }
  constexpr Vec2 Size() const { return {width, height}; }
  constexpr Vec2 Center() const { return {x + width / 2, y + height / 2}; }
  // The left and lower edges belong to the rectangle, the right and upper ones do not. So a point
  // on the border of two adjacent rectangles is in just one, and a rectangle without size contains
  // nothing.
  constexpr bool Contains(Vec2 p) const { return p.x >= x && p.y >= y && p.x < x + width && p.y < y + height; }
};

constexpr float Clamp01(float value) { return std::clamp(value, 0.0f, 1.0f); }
template <class T>
constexpr T Lerp(T a, T b, float part) {
  // The part is not clamped: Lerp(10.0f, 20.0f, 1.5f) gives 25. Use Clamp01 on the part to stay
  // between a and b. T needs +, - and a product with a float.
  return a + (b - a) * part;
}

// A rotation in 3D.
struct Quaternion {
  // The default is the identity, which rotates nothing.
  float x = 0, y = 0, z = 0, w = 1;
  constexpr bool operator==(const Quaternion&) const = default;
  // Creates a rotation from degrees, applied around z, then x, then y.
  static Quaternion Euler(Vec3 degrees);
  static Quaternion AroundZ(float degrees);
  // The axis may have any length above the threshold of Normalized.
  static Quaternion AngleAxis(float degrees, Vec3 axis);
  Vec3 ToEuler() const;  // each angle is in [0, 360)
  // The conjugate, which is the inverse only for a quaternion of length 1. It saves a division.
  constexpr Quaternion Inverse() const { return {-x, -y, -z, w}; }
};
// Applies b first, then a. The order matters unless both turn around the same axis.
Quaternion operator*(Quaternion a, Quaternion b);
Vec3 operator*(Quaternion q, Vec3 v);

// An affine transform: three columns for the axes and one for the origin.
struct Matrix {
  // The default is the identity. The axes hold rotation and scale together, so their lengths are
  // the scale factors in a matrix made by From.
  Vec3 X{1, 0, 0}, Y{0, 1, 0}, Z{0, 0, 1}, Origin;
  static Matrix From(Vec3 position, Quaternion rotation, Vec3 scale);
  constexpr Vec3 Point(Vec3 p) const { return X * p.x + Y * p.y + Z * p.z + Origin; }
  // Leaves out Origin, as directions do not move: with Origin (5, 0, 0) and default axes, (1, 0,
  // 0) stays as it is, while Point gives (6, 0, 0).
  constexpr Vec3 Direction(Vec3 d) const { return X * d.x + Y * d.y + Z * d.z; }
  Matrix Inverse() const;  // for a singular matrix, only the translation is inverted
};
constexpr Matrix operator*(const Matrix& a, const Matrix& b) {
  // Applies b first, then a, so a parent's matrix goes on the left. The origin of b is a position
  // and needs Point; its axes are directions.
  return {a.Direction(b.X), a.Direction(b.Y), a.Direction(b.Z), a.Point(b.Origin)};
}

}  // namespace Engine
