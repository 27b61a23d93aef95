#pragma once
#include <vector>

#include "engine/base/Math.h"
#include "engine/data/JsonOf.h"

namespace Engine {

// A colour that changes over time, alpha included. A gradient without keys is white.
class Gradient {
 public:
  struct Key {
    float Time;
    Color Tint;
    bool operator==(const Key&) const = default;
  };

  Gradient() = default;
  Gradient(Color everywhere) : _keys{{0, everywhere}} {}
  Gradient(std::vector<Key> keys) : _keys(std::move(keys)) {}  // sorted by time

  Color At(float time) const;
  const std::vector<Key>& Keys() const { return _keys; }
  bool IsEmpty() const { return _keys.empty(); }
  bool operator==(const Gradient&) const = default;

 private:
  std::vector<Key> _keys;
};

// One colour, or a list of [time, colour].
template <>
struct JsonOf<Gradient> {
  static void Read(const JsonValue& from, Gradient& into, JsonReader& reader);
  static JsonValue Write(const Gradient& value, JsonWriter& writer);
};

}  // namespace Engine
