#pragma once
#include <cstdint>
#include <filesystem>
#include <memory>
#include <vector>

namespace Engine {

// A compressed sound that is read piece by piece. Throws std::runtime_error when it is none.
class SoundFile {
 public:
  explicit SoundFile(const std::filesystem::path& path);
  ~SoundFile();

  int Sides() const { return _sides; }           // 1, or 2 for stereo
  int Rate() const { return _rate; }             // samples a second
  std::int64_t Count() const { return _count; }  // samples of each side
  double Length() const { return static_cast<double>(_count) / _rate; }

  // At most this many samples of each side, one side after the other for each moment; fewer only at the end, where a
  // loop begins again.
  std::vector<std::int16_t> Read(std::int64_t count, bool loops = false);

 private:
  struct Decoder;
  std::unique_ptr<Decoder> _decoder;
  int _sides = 0, _rate = 0;
  std::int64_t _count = 0;
};

}  // namespace Engine
