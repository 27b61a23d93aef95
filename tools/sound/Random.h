#pragma once

#include <cstdint>

namespace Sound {

// A small random generator that is the same on every platform, so that a recipe always gives the same sound.
class Random {
 public:
  explicit Random(std::uint64_t seed) : _state(seed * 2 + 1) {}

  double Part() {  // 0 to 1
    _state = _state * 6364136223846793005u + 1442695040888963407u;
    return double(_state >> 33) / double(1u << 31);
  }
  double Signed() { return Part() * 2 - 1; }  // -1 to 1

 private:
  std::uint64_t _state;
};

}  // namespace Sound
