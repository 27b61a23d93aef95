#pragma once
#include <array>
#include <cstdint>

// Knuth's subtractive random generator. Its output is the same in every version and on every device, so a seeded
// shuffle is the same for all players.
class SeededRandom {
 public:
  explicit SeededRandom(std::int32_t seed);
  std::int32_t Next();  // 0 <= result < 2147483647

 private:
  std::array<std::int32_t, 56> _state{};  // the first is never read
  int _next = 0, _nextp = 21;
};
