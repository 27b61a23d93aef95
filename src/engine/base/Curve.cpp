/*
 * Sorts keys once into an immutable shared vector and evaluates it as cubic Hermite segments. No
 * keys leaves the pointer null, which reads as 0 everywhere.
 */
#include "engine/base/Curve.h"

#include <algorithm>
#include <cmath>

namespace Engine {

Curve::Curve(std::vector<Key> keys) {
  if (keys.empty()) return;
  // Keys at the same time keep their given order and form a jump: just after that time, the last
  // of them counts.
  std::stable_sort(keys.begin(), keys.end(), [](const Key& a, const Key& b) { return a.Time < b.Time; });
  _keys = std::make_shared<const std::vector<Key>>(std::move(keys));
}

const Curve& Curve::Linear() {
  static const Curve curve({{0, 0, 1, 1}, {1, 1, 1, 1}});
  return curve;
}

const Curve& Curve::EaseInOut() {
  static const Curve curve({{0, 0, 0, 0}, {1, 1, 0, 0}});
  return curve;
}

const std::vector<Curve::Key>& Curve::Keys() const {
  static const std::vector<Key> none;
  return _keys ? *_keys : none;
}

float Curve::At(float time) const {
  if (!_keys) return 0;
  const std::vector<Key>& keys = *_keys;
  if (time <= keys.front().Time) return keys.front().Value;
  // Negated so that NaN ends here too. Past this line, both neighbours exist and the span is above
  // 0.
  if (!(time < keys.back().Time)) return keys.back().Value;
  const auto next = std::upper_bound(keys.begin(), keys.end(), time, [](float t, const Key& k) { return t < k.Time; });
  const Key &a = *(next - 1), &b = *next;
  if (!std::isfinite(a.Out) || !std::isfinite(b.In)) return a.Value;
  const float span = b.Time - a.Time, t = (time - a.Time) / span;
  // Slopes are per unit of time, so they are scaled to the segment: slope 3 over a span of 2
  // becomes 6.
  const float rise = b.Value - a.Value, out = a.Out * span, in = b.In * span;
  return a.Value + t * (out + t * (3 * rise - 2 * out - in + t * (out + in - 2 * rise)));
}

}  // namespace Engine
