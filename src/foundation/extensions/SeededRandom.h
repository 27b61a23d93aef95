#pragma once
#include <array>
#include <cstdint>

// Knuth's subtractive generator. Its draws never change between versions and devices, so that orders made from a seed
// are the same for every player.
class SeededRandom {
 public:
  explicit SeededRandom(std::int32_t seed);
  std::int32_t Next();  // 0 <= result < 2147483647

 private:
  std::array<std::int32_t, 56> _state{};  // the first is never read
  int _next = 0, _nextp = 21;
};
