#pragma once

#include "Curve.h"

namespace Sound {

// A stereo mix with a reverb send. In a loop, sound that lasts past the end wraps around to the start.
class Mix {
 public:
  explicit Mix(double loop = 0) : _loop(std::size_t(loop * Rate + 0.5)) { Grow(_loop); }

  void Add(const Samples& samples, double seconds, double gain, double pan = 0, double reverb = 1);

  // Adds the reverb with its tail, and returns both channels.
  std::vector<Samples> Finish(double reverb, double room);

 private:
  void Grow(std::size_t size);

  std::size_t _loop;
  Samples _left, _right, _send;
};

}  // namespace Sound
