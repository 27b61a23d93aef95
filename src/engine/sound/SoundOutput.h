#pragma once
#include <cstdint>
#include <map>
#include <memory>
#include <vector>

#include "engine/sound/SoundClip.h"
#include "engine/sound/SoundDevice.h"

namespace Engine {

// Mixes sounds with OpenAL, for the audio device or into memory. Sounds decides when a sound ends, so the timing is the
// same without an audio device.
class SoundOutput {
 public:
  static constexpr int MaxVoices = 32;
  static constexpr int Rate = 44'100;
  enum class Target { Device, Memory };

  static std::unique_ptr<SoundOutput> Open(Target target);
  ~SoundOutput();

  // Returns the id of the voice, or 0 if all voices are in use.
  int Start(const SoundClip& clip, bool loops, float gain, float pitch);
  void Change(int voice, float gain, float pitch);
  // Both give the voice back. The device lags behind the game's clock, so Release lets the rest of the clip play.
  void Release(int voice);
  void Stop(int voice);  // fades out within a few milliseconds, since a sudden end would click
  void Pause(bool paused);
  void Step();  // call once per frame to refill the streams
  // For Target::Memory: plays on for this long and appends the result, left and right interleaved.
  void Render(double seconds, std::vector<float>& samples);

 private:
  struct Stream;
  struct Voice {
    unsigned Source = 0;
    enum { Free, Released, Taken } State = Free;
    float PanningGain = 1;
    double ReleasedUntil = 0;  // the game time at which a released voice is cleared
    std::shared_ptr<Stream> Read;
  };

  SoundOutput() = default;
  void Feed(Voice& voice);
  void Clear(Voice& voice);

  std::unique_ptr<SoundDevice> _speaker;
  void* _device = nullptr;
  void* _context = nullptr;
  std::vector<Voice> _voices;
  std::map<SoundClip, unsigned> _buffers;
};

}  // namespace Engine
