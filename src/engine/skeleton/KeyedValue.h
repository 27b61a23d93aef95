#pragma once
#include <cstdint>
#include <vector>

#include "engine/tween/Ease.h"

namespace Engine {

// A keyframed number in a clip. Each key says how it is interpolated from the previous one.
class KeyedValue {
 public:
  enum class Interpolation : std::uint8_t {
    Soft,  // monotone cubic: smooth, and never overshoots a key
    Hold,  // keeps the previous value, then jumps
    Eased,
  };
  struct Key {
    float Time = 0, Value = 0;
    Interpolation Reached = Interpolation::Soft;
    Ease::Name Shape = Ease::Linear;
    float Slope = 0;  // for Soft interpolation
  };

  // The keys are sorted by time. `isClosed` makes the end join the start smoothly, for loops.
  KeyedValue(std::vector<Key> keys, bool isClosed);

  float At(float time) const;
  const std::vector<Key>& Keys() const { return _keys; }

 private:
  std::vector<Key> _keys;
};

}  // namespace Engine
