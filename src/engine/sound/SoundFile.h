#pragma once
#include <cstdint>
#include <filesystem>
#include <memory>
#include <vector>

namespace Engine {

// Decodes an Ogg Vorbis file in chunks. The constructor throws std::runtime_error if the file is missing or invalid.
class SoundFile {
 public:
  explicit SoundFile(const std::filesystem::path& path);
  ~SoundFile();

  int Channels() const { return _channels; }     // 1, or 2 for stereo
  int Rate() const { return _rate; }             // samples per second
  std::int64_t Count() const { return _count; }  // samples per channel
  double Length() const { return static_cast<double>(_count) / _rate; }

  // Reads `count` samples per channel, interleaved. At the end of the file it returns fewer, or wraps around if
  // `loops`.
  std::vector<std::int16_t> Read(std::int64_t count, bool loops = false);

 private:
  struct Decoder;
  std::unique_ptr<Decoder> _decoder;
  int _channels = 0, _rate = 0;
  std::int64_t _count = 0;
};

}  // namespace Engine
