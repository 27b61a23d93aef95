/*
 * Stores samples as Ogg Vorbis with the recipe's key in the comments, and reads either back. Build
 * compares the result of ReadKey with the current key to skip unchanged clips, so the key must
 * stay readable without decoding. WriteOgg passes the sound through the encoder's stages: samples
 * become blocks, blocks become packets, and packets are gathered into pages for the file.
 */
#include "Ogg.h"

#include <vorbis/vorbisenc.h>
#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <fstream>
#include <stdexcept>

namespace Sound {
namespace {

constexpr const char* KeyName = "RECIPE";

}  // namespace

// Expects at least one channel and equal lengths, as the first channel's size counts for all.
void WriteOgg(const std::filesystem::path& path, const std::vector<Samples>& channels, const std::string& key) {
  // The sound goes to a draft that is renamed at the end. An interrupted run thus cannot leave
  // half a clip whose key looks up to date.
  std::filesystem::path draft = path.string() + ".new";
  std::ofstream file(draft, std::ios::binary);
  vorbis_info info;
  vorbis_info_init(&info);
  if (vorbis_encode_init_vbr(&info, long(channels.size()), long(Rate), 0.5f)) throw std::runtime_error("no encoder");
  vorbis_comment comment;
  vorbis_comment_init(&comment);
  vorbis_comment_add_tag(&comment, KeyName, key.c_str());
  vorbis_dsp_state state;
  vorbis_analysis_init(&state, &info);
  vorbis_block block;
  vorbis_block_init(&state, &block);
  ogg_stream_state stream;
  ogg_stream_init(&stream, 1);

  ogg_page page;
  auto write = [&] {
    file.write(reinterpret_cast<char*>(page.header), page.header_len);
    file.write(reinterpret_cast<char*>(page.body), page.body_len);
  };
  ogg_packet packets[3];
  vorbis_analysis_headerout(&state, &comment, &packets[0], &packets[1], &packets[2]);
  // The three header packets are flushed before any sound, because Vorbis wants the audio to begin
  // on a fresh page.
  for (ogg_packet& packet : packets) ogg_stream_packetin(&stream, &packet);
  while (ogg_stream_flush(&stream, &page)) write();

  constexpr std::size_t Chunk = 4096;
  // The comparison includes the end on purpose. 8192 samples take a third pass with a count of 0,
  // which tells the encoder that the sound is over.
  for (std::size_t at = 0, size = channels[0].size(); at <= size; at += Chunk) {
    std::size_t count = std::min(Chunk, size - at);
    float** buffer = vorbis_analysis_buffer(&state, int(Chunk));
    for (std::size_t channel = 0; channel < channels.size(); ++channel)
      std::copy_n(channels[channel].begin() + std::ptrdiff_t(at), count, buffer[channel]);
    vorbis_analysis_wrote(&state, int(count));
    // A short last chunk ends the loop, so the end is announced here: 5000 samples give 4096, 904
    // and then 0. Either way it is announced once.
    if (count > 0 && count < Chunk) vorbis_analysis_wrote(&state, 0);
    while (vorbis_analysis_blockout(&state, &block) == 1) {
      vorbis_analysis(&block, nullptr);
      vorbis_bitrate_addblock(&block);
      // One block may release no packet or several, and pages come out only when full. The flush
      // after the loop writes the rest.
      for (ogg_packet packet; vorbis_bitrate_flushpacket(&state, &packet);) ogg_stream_packetin(&stream, &packet);
      while (ogg_stream_pageout(&stream, &page)) write();
    }
  }
  while (ogg_stream_flush(&stream, &page)) write();

  // The info goes last because the encoder state refers to it.
  ogg_stream_clear(&stream);
  vorbis_block_clear(&block);
  vorbis_dsp_clear(&state);
  vorbis_comment_clear(&comment);
  vorbis_info_clear(&info);
  // Closing writes what is still buffered, so the check must follow it, and the rename must follow
  // the check.
  file.close();
  if (!file) throw std::runtime_error("cannot write " + path.string());
  std::filesystem::rename(draft, path);
}

std::string ReadKey(const std::filesystem::path& path) {
  // The comments are in the second Ogg page, right after a short first one.
  std::ifstream file(path, std::ios::binary);
  // A file that is missing or lacks the tag leads to an empty key, and a shorter file leaves zeros
  // at the end.
  std::string start(1024, '\0');
  file.read(start.data(), std::streamsize(start.size()));
  std::size_t at = start.find(std::string(KeyName) + "=");
  // Takes 16 characters after the equals sign, so the stored key must have exactly that length to
  // match again.
  return at == std::string::npos ? "" : start.substr(at + std::string(KeyName).size() + 1, 16);
}

std::vector<Samples> ReadOgg(const std::filesystem::path& path) {
  OggVorbis_File file;
  if (ov_fopen(path.c_str(), &file)) throw std::runtime_error(path.string() + ": is no sound");
  std::vector<Samples> channels(std::size_t(ov_info(&file, -1)->channels));
  float** samples;
  int section;
  // The decoder returns at most 4096 samples for each channel, often fewer, and 0 at the end. The
  // pointers lead to its own buffers, so the samples are copied before the next call.
  for (long count; (count = ov_read_float(&file, &samples, 4096, &section)) > 0;)
    for (std::size_t channel = 0; channel < channels.size(); ++channel)
      channels[channel].insert(channels[channel].end(), samples[channel], samples[channel] + count);
  ov_clear(&file);
  return channels;
}

}  // namespace Sound
