/*
 * Produces random numbers from a 64-bit state, or from a prepared list of values until that is
 * used up. Both Range overloads scale the result of Unit, so a prepared list steers them as well.
 */
#include "engine/base/Random.h"

#include <random>

namespace Engine {

void RandomSource::Seed(std::uint64_t seed) {
  _state = seed;
  _replay.clear();
  _replayed = 0;
}

void RandomSource::Replay(std::vector<double> draws) {
  _replay = std::move(draws);
  _replayed = 0;
}

std::uint64_t RandomSource::Next() {  // splitmix64
  std::uint64_t z = (_state += 0x9e3779b97f4a7c15u);
  z = (z ^ (z >> 30)) * 0xbf58476d1ce4e5b9u;
  z = (z ^ (z >> 27)) * 0x94d049bb133111ebu;
  return z ^ (z >> 31);
}

double RandomSource::Unit() {
  if (_replayed < _replay.size()) return _replay[_replayed++];
  // The upper 53 bits are what a double holds exactly, so the largest result is 1 - 2^-53.
  return static_cast<double>(Next() >> 11) * 0x1.0p-53;
}

int RandomSource::Range(int from, int to) {
  if (to <= from) return from;
  // Subtracting as double avoids int overflow for distant ends. Range(2, 6) with a draw of 0.5
  // gives 2 + 2 = 4.
  const double span = static_cast<double>(to) - from;
  return static_cast<int>(from + static_cast<long long>(Unit() * span));
}

float RandomSource::Range(float from, float to) {
  const double part = Unit() * (0x1.0p53 / (0x1.0p53 - 1));  // makes the upper end reachable
  return static_cast<float>(from + (static_cast<double>(to) - from) * part);
}

RandomSource& Random() {
  static RandomSource source(std::random_device{}());
  return source;
}

RandomSource& VisualRandom() {
  // The fixed seed gives the same sequence in each run.
  static RandomSource source(1);
  return source;
}

}  // namespace Engine
