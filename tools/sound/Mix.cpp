/*
 * Places mono sounds in a stereo mix and adds a room to them. Add writes each sound to both
 * channels and a scaled copy to a shared send; Finish runs that send through the reverb once and
 * hands over the channels. A mix with a loop length keeps that length, while any other grows as
 * sounds are added.
 */
#include "Mix.h"

#include <array>
#include <cmath>

namespace Sound {
namespace {

// A feedback delay network of eight lines, tuned to sound like a small room.
class Reverb {
 public:
  explicit Reverb(double seconds) {
    constexpr std::array lengths{1021, 1187, 1361, 1523, 1709, 1873, 2053, 2239};
    for (std::size_t i = 0; i < Count; ++i) {
      _lines[i].resize(lengths[i]);
      // Makes sound fall by 60 dB in the given time in each line. At 0.5 s the line of 1021
      // samples is passed about 21.6 times, so each pass keeps 0.726.
      _loss[i] = std::pow(10, -3 * lengths[i] / (seconds * Rate));
    }
  }

  std::pair<float, float> Next(float input) {
    std::array<double, Count> out;
    double sum = 0, left = 0, right = 0;
    for (std::size_t i = 0; i < Count; ++i) {
      // Reads the oldest value of the line and smooths it, so high tones die away sooner than low
      // ones.
      out[i] = _low[i] += (_lines[i][_at % _lines[i].size()] - _low[i]) * 0.6;
      sum += out[i];
      (i % 2 ? left : right) += i % 4 < 2 ? out[i] : -out[i];
    }
    // Needs the sum of all lines, hence a second loop. Subtracting a quarter of the sum mixes the
    // lines without changing their total energy, so only the loss makes the sound decay.
    for (std::size_t i = 0; i < Count; ++i)
      _lines[i][_at % _lines[i].size()] = (out[i] - sum * 2 / Count) * _loss[i] + (i % 2 ? input : -input);
    ++_at;
    return {float(left), float(right)};
  }

 private:
  static constexpr std::size_t Count = 8;
  std::array<std::vector<double>, Count> _lines;
  std::array<double, Count> _loss{}, _low{};
  std::size_t _at = 0;
};

}  // namespace

void Mix::Grow(std::size_t size) {
  if (size <= _left.size()) return;
  for (Samples* channel : {&_left, &_right, &_send}) channel->resize(size);
}

void Mix::Add(const Samples& samples, double seconds, double gain, double pan, double reverb) {
  std::size_t start = std::size_t(std::max(0.0, seconds) * Rate + 0.5);
  if (!_loop) Grow(start + samples.size());
  // The factor is a quarter of pi. Pan 0 gives both sides the plain gain, and -1 gives the left
  // 1.41 times the gain and the right none, so the power stays the same.
  double angle = (pan + 1) * 0.785398;
  float left = float(gain * std::cos(angle) * 1.41421), right = float(gain * std::sin(angle) * 1.41421);
  float send = float(gain * reverb);
  for (std::size_t i = 0; i < samples.size(); ++i) {
    std::size_t at = _loop ? (start + i) % _loop : start + i;
    _left[at] += samples[i] * left;
    _right[at] += samples[i] * right;
    _send[at] += samples[i] * send;
  }
}

// Moves the channels out, so the mix is spent afterwards. Without a loop, silence as long as the
// room time is appended first to leave space for the tail.
std::vector<Samples> Mix::Finish(double reverb, double room) {
  if (reverb > 0) {
    if (!_loop) Grow(_left.size() + std::size_t(room * Rate));
    Reverb ringing(room);
    // For a loop the reverb is first fed one whole pass, so that its tail carries over to the start.
    if (_loop)
      for (float sample : _send) ringing.Next(sample);
    for (std::size_t i = 0; i < _left.size(); ++i) {
      auto [left, right] = ringing.Next(_send[i]);
      _left[i] += left * float(reverb * 0.35);
      _right[i] += right * float(reverb * 0.35);
    }
  }
  return {std::move(_left), std::move(_right)};
}

}  // namespace Sound
