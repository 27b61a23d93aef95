#pragma once
#include <mutex>

#include "engine/sound/SoundClip.h"
#include "engine/sound/SoundFile.h"

namespace Engine {

// The data behind a SoundClip: its file, its length and its decoded samples.
struct SoundClip::Entry {
  static constexpr double LongestDecoded = 10;  // seconds; longer clips are streamed

  std::string Name;
  std::filesystem::path Path;
  double Length = 0;

  bool IsStreamed() const { return Length > LongestDecoded; }
  // Decodes the whole clip on the first call; thread-safe. Channels() and Rate() are valid after that.
  const std::vector<std::int16_t>& Decoded() const;
  int Channels() const { return _channels; }
  int Rate() const { return _rate; }

 private:
  mutable std::once_flag _decoding;
  mutable std::vector<std::int16_t> _samples;
  mutable int _channels = 1, _rate = 0;
};

}  // namespace Engine
