#pragma once
#include <cstdint>
#include <utility>
#include <vector>

namespace Engine {

// Draws numbers. Tests seed it or hand it a recorded list, which is drawn first.
class RandomSource {
 public:
  explicit RandomSource(std::uint64_t seed) { Seed(seed); }

  void Seed(std::uint64_t seed);
  void Replay(std::vector<double> draws);  // each from 0 up to, but not including, 1

  int Range(int from, int to);          // from <= result < to; from when to <= from
  float Range(float from, float to);    // both ends included
  double Unit();                        // 0 <= result < 1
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

// What the rules of the game draw from.
RandomSource& Random();
// What is only seen draws from a source of its own, so that drawing never changes a replay.
RandomSource& LooksRandom();

}  // namespace Engine
