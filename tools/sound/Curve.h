#pragma once

#include <boost/json.hpp>
#include <vector>

namespace Sound {

constexpr double Rate = 44100;

using Samples = std::vector<float>;

// A value that may change while a sound lasts. In a recipe it is a number, a note ("C5"), values spread evenly over
// the sound ([1, 0.2, 0]) or pairs of seconds and value ([[0, 1], [0.1, 0]]).
struct Curve {
  struct Point {
    double Time, Value;
  };
  std::vector<Point> Points;
  bool Spread = false;  // times are fractions of the whole length

  Curve() = default;
  Curve(double value) : Points{{0, value}} {}
  bool Empty() const { return Points.empty(); }
};

// How to interpolate between two points, so that the change sounds even.
enum class Interpolation { Straight, Loudness, Pitch };

Samples Draw(const Curve& curve, double length, std::size_t count, Interpolation interpolation);

Curve ReadCurve(const boost::json::value& value);

}  // namespace Sound
