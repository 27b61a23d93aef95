#pragma once
#include <algorithm>
#include <cstdint>
#include <limits>

// A sum that stays at the highest or lowest number instead of overflowing. For scores and amounts from the backend or
// the remote config, which may have any size.
constexpr int CappedSum(std::int64_t a, std::int64_t b) {
  return static_cast<int>(
      std::clamp<std::int64_t>(a + b, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}
