#pragma once
// What the output knows of a clip.
#include <mutex>

#include "engine/sound/SoundClip.h"
#include "engine/sound/SoundFile.h"

namespace Engine {

struct SoundClip::Entry {
  static constexpr double LongestDecoded = 10;  // seconds; what is longer is read while it plays

  std::string Name;
  std::filesystem::path Path;
  double Length = 0;

  bool IsStreamed() const { return Length > LongestDecoded; }
  // The whole sound, from any thread. Its sides and rate count from then on.
  const std::vector<std::int16_t>& Decoded() const;
  int Sides() const { return _sides; }
  int Rate() const { return _rate; }

 private:
  mutable std::once_flag _decoding;
  mutable std::vector<std::int16_t> _samples;
  mutable int _sides = 1, _rate = 0;
};

}  // namespace Engine
