#pragma once

#include "Curve.h"

namespace Sound {

// Where everything is added up: left and right, and what goes to the reverb.
// A loop wraps what rings past its end round to its start.
class Mix {
 public:
  explicit Mix(double loop = 0) : _loop(std::size_t(loop * Rate + 0.5)) { Grow(_loop); }

  void Add(const Samples& samples, double seconds, double gain, double pan = 0, double reverb = 1);

  // Adds the reverb, its tail too, and gives both sides.
  std::vector<Samples> Finish(double reverb, double room);

 private:
  void Grow(std::size_t size);

  std::size_t _loop;
  Samples _left, _right, _send;
};

}  // namespace Sound
