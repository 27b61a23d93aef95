#pragma once
#include <cstdint>
#include <vector>

#include "engine/tween/Ease.h"

namespace Engine {

// A number over the time of a clip. Each key says how it is reached from the one before.
class KeyedValue {
 public:
  enum class Way : std::uint8_t {
    Soft,  // slows down where it turns back, flows through where it goes on, never passes beyond a key
    Hold,  // stays at the last value and jumps
    Eased,
  };
  struct Key {
    float Time = 0, Value = 0;
    Way Reached = Way::Soft;
    Ease::Name Shape = Ease::Linear;
    float Slope = 0;  // of soft ways
  };

  // Keys in the order of time. A closed value begins again without a seam.
  KeyedValue(std::vector<Key> keys, bool isClosed);

  float At(float time) const;
  const std::vector<Key>& Keys() const { return _keys; }

 private:
  std::vector<Key> _keys;
};

}  // namespace Engine
