/*
 * Fills a table of 55 numbers from the seed, then draws by subtracting two entries that move round
 * the table together. Each draw replaces an entry, so results depend on the number of earlier
 * calls.
 */
#include "foundation/utils/SeededRandom.h"

#include <cstdlib>
#include <limits>

namespace {
constexpr std::int32_t Big = std::numeric_limits<std::int32_t>::max();
constexpr std::int32_t Start = 161803398;

// Subtracts with 32-bit wrap-around, as the algorithm requires.
std::int32_t Minus(std::int32_t a, std::int32_t b) {
  return static_cast<std::int32_t>(static_cast<std::uint32_t>(a) - static_cast<std::uint32_t>(b));
}
std::int32_t MinusInRange(std::int32_t a, std::int32_t b) {
  const std::int32_t difference = Minus(a, b);
  return difference < 0 ? difference + Big : difference;
}
}  // namespace

SeededRandom::SeededRandom(std::int32_t seed) {
  // The smallest int has no positive counterpart, so std::abs cannot take it. A seed and its
  // negative give the same numbers.
  std::int32_t mj = Start - (seed == std::numeric_limits<std::int32_t>::min() ? Big : std::abs(seed));
  _state[55] = mj;
  std::int32_t mk = 1;
  for (int i = 1; i < 55; ++i) {
    // Visits 21, 42, 8 and so on, reaching each slot from 1 to 54 once, since 21 and 55 share no
    // factor.
    const int at = 21 * i % 55;
    _state[at] = mk;
    mk = MinusInRange(mj, mk);
    mj = _state[at];
  }
  for (int pass = 0; pass < 4; ++pass)
    for (int i = 1; i < 56; ++i) _state[i] = MinusInRange(_state[i], _state[1 + (i + 30) % 55]);
}

std::int32_t SeededRandom::Next() {
  if (++_next > 55) _next = 1;
  if (++_nextp > 55) _nextp = 1;
  std::int32_t draw = Minus(_state[_next], _state[_nextp]);
  // Keeps the result below Big, which the range excludes.
  if (draw == Big) --draw;
  if (draw < 0) draw += Big;
  return _state[_next] = draw;
}
