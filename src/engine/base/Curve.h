#pragma once
#include <memory>
#include <vector>

namespace Engine {

// An animation curve: a value over time, interpolated between keys with tangents. It is constant before the first key
// and after the last. Copies share their keys.
class Curve {
 public:
  struct Key {
    float Time = 0, Value = 0;
    float In = 0, Out = 0;  // slopes before and after the key; an infinite one holds the value up to the next key
    bool operator==(const Key&) const = default;
  };

  Curve() = default;  // 0 everywhere
  Curve(std::vector<Key> keys);

  // Both curves run from (0, 0) to (1, 1).
  static const Curve& Linear();
  static const Curve& EaseInOut();

  float At(float time) const;
  const std::vector<Key>& Keys() const;
  bool IsEmpty() const { return !_keys; }
  bool operator==(const Curve& other) const { return _keys == other._keys || Keys() == other.Keys(); }

 private:
  std::shared_ptr<const std::vector<Key>> _keys;
};

}  // namespace Engine
