#pragma once
#include <cmath>
#include <cstdint>
#include <string_view>
#include <type_traits>

#include "engine/base/Math.h"
#include "engine/base/Ref.h"

namespace Engine {

class Object;
class Transform;

// A value that can be tweened: a number, a vector or a colour. A single number fills all components.
struct TweenValue {
  double x = 0, y = 0, z = 0, w = 0;

  TweenValue() = default;
  template <class N>
  requires std::is_arithmetic_v<N> TweenValue(N n) : x(static_cast<double>(n)), y(x), z(x), w(x) {}
  TweenValue(double x, double y, double z, double w) : x(x), y(y), z(z), w(w) {}
  TweenValue(Vec2 v) : x(v.x), y(v.y) {}
  TweenValue(Vec3 v) : x(v.x), y(v.y), z(v.z) {}
  TweenValue(Vec4 v) : x(v.x), y(v.y), z(v.z), w(v.w) {}
  TweenValue(Color c) : x(c.r), y(c.g), z(c.b), w(c.a) {}

  template <class T>
  T As() const {
    const auto f = [](double d) { return static_cast<float>(d); };
    if constexpr (std::is_integral_v<T>)
      return static_cast<T>(std::llround(x));
    else if constexpr (std::is_arithmetic_v<T>)
      return static_cast<T>(x);
    else if constexpr (std::is_same_v<T, Vec2>)
      return {f(x), f(y)};
    else if constexpr (std::is_same_v<T, Vec3>)
      return {f(x), f(y), f(z)};
    else
      return T{f(x), f(y), f(z), f(w)};
  }
};
inline TweenValue operator+(const TweenValue& a, const TweenValue& b) {
  return {a.x + b.x, a.y + b.y, a.z + b.z, a.w + b.w};
}
inline TweenValue operator-(const TweenValue& a, const TweenValue& b) {
  return {a.x - b.x, a.y - b.y, a.z - b.z, a.w - b.w};
}
inline TweenValue operator*(const TweenValue& a, double f) { return {a.x * f, a.y * f, a.z * f, a.w * f}; }

// A key to find tweens by: an integer, a string or an object. An object matches the tweens that have it as their id or
// as their target.
class TweenKey {
 public:
  TweenKey() = default;
  template <class N>
  requires std::is_integral_v<N> TweenKey(N number)
      : _kind(Kind::Number), _value(static_cast<std::uint64_t>(static_cast<std::int64_t>(number))) {}
  TweenKey(std::string_view text) : _kind(Kind::Text), _value(std::hash<std::string_view>()(text)) {}
  TweenKey(const char* text) : TweenKey(std::string_view(text)) {}
  TweenKey(const std::string& text) : TweenKey(std::string_view(text)) {}
  TweenKey(const Tracked& object) : TweenKey(&object) {}
  TweenKey(const Tracked* object);
  TweenKey(const Transform& transform);
  template <class T>
  TweenKey(const Ref<T>& object) : TweenKey(static_cast<const Tracked*>(object.Get())) {}

  static const TweenKey All;

  bool operator==(const TweenKey&) const = default;
  bool IsAll() const { return _kind == Kind::All; }
  explicit operator bool() const { return _kind != Kind::None; }
  // Whether the key is an object that has been destroyed.
  bool IsGone() const { return _life && _life->Generation != _value; }

 private:
  enum class Kind : std::uint8_t { None, Number, Text, Object, All };
  Kind _kind = Kind::None;
  const Life* _life = nullptr;
  std::uint64_t _value = 0;
};

// The object whose position, rotation or scale a tween changes.
class TweenTarget {
 public:
  TweenTarget(Object& object) : _object(&object) {}
  TweenTarget(Object* object);
  TweenTarget(const Ref<Object>& object) : _object(&*object) {}
  TweenTarget(const Transform& transform);
  Object& operator*() const { return *_object; }

 private:
  Object* _object;
};

}  // namespace Engine
