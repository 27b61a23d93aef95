#pragma once
#include <vector>

#include "engine/base/Math.h"
#include "engine/data/JsonOf.h"

namespace Engine {

// A cubic Bezier spline through knots, traversed at constant speed.
class Spline {
 public:
  struct Knot {
    Vec3 Position;
    Vec3 In, Out;  // tangents: the control points before and after the knot, relative to it
    bool operator==(const Knot&) const = default;
  };

  Spline() = default;
  Spline(std::vector<Knot> knots, int samples = 10);

  const std::vector<Knot>& Knots() const { return _knots; }
  // Moves an end knot and keeps its tangents.
  void MoveFirst(Vec3 position);
  void MoveLast(Vec3 position);

  Vec3 At(float part) const;
  Vec3 Direction(float part) const;  // a unit vector, or zero where the curve has no direction
  float Length() const;
  bool operator==(const Spline& other) const { return _knots == other._knots; }

 private:
  struct Place {
    std::size_t Segment;
    float Part;
  };
  Place Find(float part) const;
  void Measure() const;

  std::vector<Knot> _knots;
  int _samples = 10;
  mutable std::vector<float> _lengths;  // the arc length up to each sample; computed on demand
};

// A list of knots: {"position": [0, 1], "in": [0, -1], "out": [0, 1]}
template <>
struct JsonOf<Spline> {
  static void Read(const JsonValue& from, Spline& into, JsonReader& reader);
  static JsonValue Write(const Spline& value, JsonWriter& writer);
};

}  // namespace Engine
