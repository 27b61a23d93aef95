/*
 * Reads curves from recipes and turns them into one value for each sample. ReadCurve guarantees at
 * least one point and rising times, and Draw relies on both when it looks up the points around a
 * moment and blends them.
 */
#include "Curve.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "Score.h"

namespace Sound {
namespace {

// Pitch moves by equal ratios, so halfway from 220 to 880 is 440. Loudness moves evenly in its
// square root, so halfway from 0 to 1 is 0.25. Values for which a ratio or root makes no sense
// fall back to a straight line.
double Between(double from, double to, double part, Interpolation interpolation) {
  if (interpolation == Interpolation::Pitch && from > 0 && to > 0) return from * std::pow(to / from, part);
  if (interpolation == Interpolation::Loudness && from >= 0 && to >= 0) {
    double root = std::sqrt(from) + (std::sqrt(to) - std::sqrt(from)) * part;
    return root * root;
  }
  return from + (to - from) * part;
}

// Holds the first value before the first point and the last value after the last one. The curve
// needs at least one point.
double At(const Curve& curve, double time, Interpolation interpolation) {
  auto next = std::find_if(curve.Points.begin(), curve.Points.end(), [&](auto& point) { return point.Time > time; });
  if (next == curve.Points.begin()) return next->Value;
  if (next == curve.Points.end()) return curve.Points.back().Value;
  auto last = next - 1;
  return Between(last->Value, next->Value, (time - last->Time) / (next->Time - last->Time), interpolation);
}

double ReadValue(const boost::json::value& value) {
  if (value.is_string()) return Frequency(ReadPitch(std::string(value.as_string())));
  return value.to_number<double>();
}

}  // namespace

Samples Draw(const Curve& curve, double length, std::size_t count, Interpolation interpolation) {
  if (curve.Points.size() == 1) return Samples(count, float(curve.Points[0].Value));
  // The curve is evaluated every 16 samples and interpolated linearly in between, which is inaudible.
  constexpr std::size_t Step = 16;
  // Spread times are fractions, so seconds are divided by the length; otherwise the length plays
  // no part.
  double unit = curve.Spread ? 1 / length : 1;
  Samples values(count);
  double from = At(curve, 0, interpolation);
  for (std::size_t start = 0; start < count; start += Step) {
    // The last step may look past the end, where the curve simply holds its last value.
    double to = At(curve, double(start + Step) / Rate * unit, interpolation);
    for (std::size_t i = start; i < std::min(start + Step, count); ++i)
      values[i] = float(from + (to - from) * double(i - start) / Step);
    from = to;
  }
  return values;
}

Curve ReadCurve(const boost::json::value& value) {
  Curve curve;
  if (!value.is_array()) return ReadValue(value);
  const auto& list = value.as_array();
  if (list.empty()) throw std::runtime_error("a curve needs a value");
  // The first element decides the form for the whole list; an element of the other form makes the
  // conversion throw.
  curve.Spread = !list[0].is_array();
  // Spread values get even times: [1, 0.2, 0] lands on 0, 0.5 and 1. A single value gets 0, which
  // avoids dividing by zero.
  for (std::size_t i = 0; i < list.size(); ++i)
    if (curve.Spread)
      curve.Points.push_back({list.size() == 1 ? 0 : double(i) / double(list.size() - 1), ReadValue(list[i])});
    else
      curve.Points.push_back({list[i].at(0).to_number<double>(), ReadValue(list[i].at(1))});
  for (std::size_t i = 1; i < curve.Points.size(); ++i)
    if (curve.Points[i].Time <= curve.Points[i - 1].Time) throw std::runtime_error("times of a curve must rise");
  return curve;
}

}  // namespace Sound
