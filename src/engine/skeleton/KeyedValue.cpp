/*
 * Interpolates a keyed number over time. The constructor computes the slopes of soft keys once; At
 * then finds the segment that contains a time and evaluates it in the way its end key asks for.
 * There must be at least one key.
 */
#include "engine/skeleton/KeyedValue.h"

#include "engine/base/Math.h"

namespace Engine {

namespace {
using Key = KeyedValue::Key;

// Returns the slope at the middle of three keys with which neither neighbouring segment overshoots.
float SlopeBetween(float before, float value, float after, float timeBefore, float timeAfter) {
  if (timeBefore <= 0 || timeAfter <= 0) return 0;
  const float in = (value - before) / timeBefore, out = (after - value) / timeAfter;
  // A peak, a valley or a flat side gets a level tangent; the divisions below also need both
  // slopes to be nonzero.
  if (in * out <= 0) return 0;
  const float a = 2 * timeAfter + timeBefore, b = timeAfter + 2 * timeBefore;
  // This weighted harmonic mean leans to the flatter side: slopes 1 and 3 over equal times give 6
  // / (3 / 1 + 3 / 3) = 1.5, not 2.
  return (a + b) / (a / in + b / out);
}

float Soft(const Key& from, const Key& to, float part) {
  const float time = to.Time - from.Time, t2 = part * part, t3 = t2 * part;
  return (2 * t3 - 3 * t2 + 1) * from.Value + (t3 - 2 * t2 + part) * time * from.Slope + (3 * t2 - 2 * t3) * to.Value +
         (t3 - t2) * time * to.Slope;
}
}  // namespace

KeyedValue::KeyedValue(std::vector<Key> keys, bool isClosed) : _keys(std::move(keys)) {
  const std::size_t last = _keys.size() - 1;
  const auto isSoft = [&](std::size_t i) { return _keys[i].Reached == Interpolation::Soft; };
  for (std::size_t i = 1; i < last; ++i) {
    const Key &before = _keys[i - 1], &after = _keys[i + 1];
    if (isSoft(i) && isSoft(i + 1))
      _keys[i].Slope = SlopeBetween(before.Value, _keys[i].Value, after.Value, _keys[i].Time - before.Time,
                                    after.Time - _keys[i].Time);
  }
  // The seam counts as an inner key between the last key but one and the second key.
  if (isClosed && last > 1 && isSoft(1) && isSoft(last) && _keys[0].Value == _keys[last].Value)
    _keys[0].Slope = _keys[last].Slope =
        SlopeBetween(_keys[last - 1].Value, _keys[0].Value, _keys[1].Value, _keys[last].Time - _keys[last - 1].Time,
                     _keys[1].Time - _keys[0].Time);
}

float KeyedValue::At(float time) const {
  if (time <= _keys.front().Time) return _keys.front().Value;
  for (std::size_t i = 1; i < _keys.size(); ++i) {
    const Key &from = _keys[i - 1], &to = _keys[i];
    // A time exactly on a key belongs to the next segment, so a Hold has jumped by then, and two
    // keys at one time cause no division by zero.
    if (time >= to.Time) continue;
    const float part = (time - from.Time) / (to.Time - from.Time);
    switch (to.Reached) {
      case Interpolation::Soft: return Soft(from, to, part);
      case Interpolation::Hold: return from.Value;
      case Interpolation::Eased: return Lerp(from.Value, to.Value, Ease(to.Shape).At(part));
    }
  }
  return _keys.back().Value;
}

}  // namespace Engine
