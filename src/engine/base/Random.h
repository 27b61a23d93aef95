#pragma once
#include <cstdint>
#include <utility>
#include <vector>

namespace Engine {

// A random number generator. Tests can seed it, or give it a list of values to return first.
class RandomSource {
 public:
  explicit RandomSource(std::uint64_t seed) { Seed(seed); }

  void Seed(std::uint64_t seed);
  void Replay(std::vector<double> draws);  // each value is in [0, 1)

  int Range(int from, int to);        // from <= result < to; from when to <= from
  float Range(float from, float to);  // both ends included
  double Unit();                      // 0 <= result < 1
  bool Chance(float probability) { return Unit() < probability; }

  template <class List>
  void Shuffle(List& list) {
    for (int i = static_cast<int>(list.size()) - 1; i > 0; --i) {
      using std::swap;
      swap(list[i], list[Range(0, i + 1)]);
    }
  }

 private:
  std::uint64_t Next();

  std::uint64_t _state = 0;
  std::vector<double> _replay;
  std::size_t _replayed = 0;
};

// The generator for game rules.
RandomSource& Random();
// The generator for purely visual effects. It is separate so that effects never change the result of a replay.
RandomSource& VisualRandom();

}  // namespace Engine
