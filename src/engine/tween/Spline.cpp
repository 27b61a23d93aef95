/*
 * Evaluates a cubic Bezier spline by arc length, so that equal steps of `part` cover about equal
 * distances. Measure fills a table of cumulative lengths the first time it is needed, Find turns a
 * part of the total length into a segment and a position within it, and PointOf computes the point
 * there. Whatever changes a knot's position must clear the table, or Find would go on using the
 * old lengths.
 */
#include "engine/tween/Spline.h"

#include <algorithm>

#include "engine/base/Describe.h"
#include "engine/data/Record.h"

namespace Engine {

namespace {
// The field names here become the keys in the JSON, which is why they are lower case, unlike those
// of Spline::Knot.
struct KnotRecord {
  Vec3 position, in, out;
};
BOOST_DESCRIBE_STRUCT(KnotRecord, (), (position, in, out))

Vec3 PointOf(const Spline::Knot& a, const Spline::Knot& b, float t) {
  const float s = 1 - t;
  return a.Position * (s * s * s) + (a.Position + a.Out) * (3 * s * s * t) + (b.Position + b.In) * (3 * s * t * t) +
         b.Position * (t * t * t);
}
}  // namespace

// At least one sample per segment is needed, because Measure and Find divide by the count.
Spline::Spline(std::vector<Knot> knots, int samples) : _knots(std::move(knots)), _samples(std::max(samples, 1)) {}

void Spline::MoveFirst(Vec3 position) {
  if (!_knots.empty()) _knots.front().Position = position;
  _lengths.clear();
}

void Spline::MoveLast(Vec3 position) {
  if (!_knots.empty()) _knots.back().Position = position;
  _lengths.clear();
}

void Spline::Measure() const {
  if (!_lengths.empty()) return;
  _lengths.reserve(_knots.empty() ? 1 : (_knots.size() - 1) * _samples + 1);
  _lengths.push_back(0);
  // Written as i + 1 < size, since size - 1 would wrap round for an empty spline.
  for (std::size_t i = 0; i + 1 < _knots.size(); ++i) {
    Vec3 last = _knots[i].Position;
    for (int s = 1; s <= _samples; ++s) {
      const Vec3 point = PointOf(_knots[i], _knots[i + 1], static_cast<float>(s) / static_cast<float>(_samples));
      _lengths.push_back(_lengths.back() + Distance(last, point));
      last = point;
    }
  }
}

float Spline::Length() const {
  Measure();
  return _lengths.back();
}

Spline::Place Spline::Find(float part) const {
  Measure();
  const float length = std::clamp(part, 0.0f, 1.0f) * _lengths.back();
  // Leaving the first and last entries out of the search keeps `next` on a real entry with another
  // before it, even at part 1. This needs at least two knots, which At and Direction check first.
  const auto next = std::upper_bound(_lengths.begin() + 1, _lengths.end() - 1, length);
  const std::size_t sample = next - _lengths.begin() - 1;
  const float before = _lengths[sample], span = *next - before;
  const float within = static_cast<float>(sample % _samples) + (span > 0 ? (length - before) / span : 0);
  // With 10 samples per segment, a length halfway between entries 13 and 14 gives segment 1 and
  // part 3.5 / 10 = 0.35.
  return {sample / _samples, within / static_cast<float>(_samples)};
}

Vec3 Spline::At(float part) const {
  if (_knots.empty()) return {};
  if (_knots.size() == 1 || part <= 0) return _knots.front().Position;
  if (part >= 1) return _knots.back().Position;
  const Place place = Find(part);
  return PointOf(_knots[place.Segment], _knots[place.Segment + 1], place.Part);
}

Vec3 Spline::Direction(float part) const {
  if (_knots.size() < 2) return {};
  const Place place = Find(part);
  const Knot &a = _knots[place.Segment], &b = _knots[place.Segment + 1];
  constexpr float reach = 0.005f;
  // A short chord is used instead of the derivative, which is zero at a knot without tangents. At
  // the ends of a segment the chord is one-sided.
  return Normalized(PointOf(a, b, std::min(place.Part + reach, 1.0f)) -
                    PointOf(a, b, std::max(place.Part - reach, 0.0f)));
}

void JsonOf<Spline>::Read(const JsonValue& from, Spline& into, JsonReader& reader) {
  std::vector<KnotRecord> records;
  JsonOf<std::vector<KnotRecord>>::Read(from, records, reader);
  std::vector<Spline::Knot> knots;
  for (const KnotRecord& record : records) knots.push_back({record.position, record.in, record.out});
  // The sample count is not stored, so a spline that is read gets the default.
  into = Spline(std::move(knots));
}

JsonValue JsonOf<Spline>::Write(const Spline& value, JsonWriter& writer) {
  std::vector<KnotRecord> records;
  for (const Spline::Knot& knot : value.Knots()) records.push_back({knot.Position, knot.In, knot.Out});
  return JsonOf<std::vector<KnotRecord>>::Write(records, writer);
}

}  // namespace Engine
