#pragma once
#include <cstdint>
#include <map>
#include <memory>
#include <vector>

#include "engine/sound/SoundClip.h"

namespace Engine {

// The loudspeaker, through OpenAL. What it plays is steered from outside; it has no say in when a sound ends.
class SoundOutput {
 public:
  static constexpr int MostVoices = 32;

  // None when the machine has no way to sound.
  static std::unique_ptr<SoundOutput> Open();
  ~SoundOutput();

  // Names what sounds; 0 when all voices are taken.
  int Start(const SoundClip& clip, bool loops, float gain, float pitch);
  void Change(int voice, float gain, float pitch);
  void Stop(int voice);
  void Pause(bool paused);
  void Step();  // once a frame: goes on reading what is streamed

 private:
  struct Stream;
  struct Voice {
    unsigned Source = 0;
    bool IsTaken = false;
    std::shared_ptr<Stream> Read;
  };

  SoundOutput() = default;
  void Feed(Voice& voice);

  void* _device = nullptr;
  void* _context = nullptr;
  std::vector<Voice> _voices;
  std::map<SoundClip, unsigned> _buffers;
};

}  // namespace Engine
