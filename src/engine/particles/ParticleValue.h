#pragma once
#include "engine/base/Curve.h"
#include "engine/particles/Gradient.h"

namespace Engine {

// A number that is evaluated for each particle: a constant, a random value in a range, or the value of a curve.
class ParticleValue {
 public:
  enum class Kind : std::uint8_t { Constant, Between, Curved };

  ParticleValue(float constant = 0) : _low(constant), _high(constant) {}
  ParticleValue(float low, float high) : _low(low), _high(high) {}
  ParticleValue(Curve curve, float times = 1) : _low(0), _high(times), _curve(std::move(curve)) {}

  Kind GetKind() const { return !_curve.IsEmpty() ? Kind::Curved : _low == _high ? Kind::Constant : Kind::Between; }
  bool IsZero() const { return _low == 0 && _high == 0; }
  float Low() const { return _low; }
  float High() const { return _high; }
  const Curve& GetCurve() const { return _curve; }

  // The constant, the upper end of the range, or the curve's factor. Setting it scales the whole range.
  float Multiplier() const { return _high; }
  void SetMultiplier(float multiplier);

  // `random` is a random number from 0 to 1.
  float At(float time, float random) const {
    return _curve.IsEmpty() ? _low + (_high - _low) * random : _curve.At(time) * _high;
  }
  bool operator==(const ParticleValue&) const = default;

 private:
  float _low, _high;
  Curve _curve;
};

// A colour that is evaluated for each particle: a constant, a random mix of two, one of a list, or a gradient.
class ParticleColor {
 public:
  enum class Kind : std::uint8_t { Constant, Between, OneOf, OverTime };

  ParticleColor(Color constant = {}) : _colors(constant) {}
  ParticleColor(Color a, Color b) : ParticleColor(Kind::Between, Gradient({{0, a}, {1, b}})) {}
  ParticleColor(Kind kind, Gradient colors) : _kind(kind), _colors(std::move(colors)) {}

  Kind GetKind() const { return _kind; }
  const Gradient& GetColors() const { return _colors; }
  Color At(float time, float random) const;
  bool operator==(const ParticleColor&) const = default;

 private:
  Kind _kind = Kind::Constant;
  Gradient _colors;
};

// In JSON: a constant 2, a range [1, 3], a curve, or {"curve": ..., "times": 3}.
template <>
struct JsonOf<ParticleValue> {
  static void Read(const JsonValue& from, ParticleValue& into, JsonReader& reader);
  static JsonValue Write(const ParticleValue& value, JsonWriter& writer);
};
// In JSON: "#ff0000", a range ["#ff0000", "#00ff00"], {"oneOf": [...]}, or a list of [time, colour].
template <>
struct JsonOf<ParticleColor> {
  static void Read(const JsonValue& from, ParticleColor& into, JsonReader& reader);
  static JsonValue Write(const ParticleColor& value, JsonWriter& writer);
};

}  // namespace Engine
