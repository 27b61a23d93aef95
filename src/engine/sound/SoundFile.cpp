/*
 * Decodes Ogg Vorbis to 16-bit samples with libvorbisfile. The constructor checks the file and
 * takes its format. Read then continues from the position that the decoder keeps, so calls on one
 * object depend on their order and must not overlap.
 */
#include "engine/sound/SoundFile.h"

#include <vorbis/vorbisfile.h>

#include <bit>
#include <stdexcept>

namespace Engine {

struct SoundFile::Decoder {
  OggVorbis_File File{};
};

SoundFile::SoundFile(const std::filesystem::path& path) : _decoder(std::make_unique<Decoder>()) {
  if (ov_fopen(path.c_str(), &_decoder->File) != 0) throw std::runtime_error("is missing or no sound");
  const vorbis_info* info = ov_info(&_decoder->File, -1);
  _channels = info->channels;
  _rate = static_cast<int>(info->rate);
  _count = ov_pcm_total(&_decoder->File, -1);
  if (_count > 0 && _channels <= 2) return;
  // The destructor does not run when a constructor throws, so the opened file is closed here.
  ov_clear(&_decoder->File);
  throw std::runtime_error("is empty or has more than two channels");
}

SoundFile::~SoundFile() { ov_clear(&_decoder->File); }

std::vector<std::int16_t> SoundFile::Read(std::int64_t count, bool loops) {
  std::vector<std::int16_t> samples(static_cast<std::size_t>(count * _channels));
  std::size_t filled = 0;
  // True after a rewind that has yielded no samples yet. A second end of file in a row then ends
  // the loop instead of rewinding for ever.
  bool isAtStart = false;
  while (filled < samples.size()) {
    int section;
    const long bytes = ov_read(&_decoder->File, reinterpret_cast<char*>(samples.data() + filled),
                               static_cast<int>((samples.size() - filled) * sizeof(std::int16_t)),
                               std::endian::native == std::endian::big, sizeof(std::int16_t), 1, &section);
    if (bytes == OV_HOLE) continue;
    if (bytes > 0) {
      filled += static_cast<std::size_t>(bytes) / sizeof(std::int16_t);
      isAtStart = false;
    } else if (loops && !isAtStart && bytes == 0 && ov_pcm_seek(&_decoder->File, 0) == 0) {
      isAtStart = true;
    } else {
      break;
    }
  }
  samples.resize(filled);
  return samples;
}

}  // namespace Engine
