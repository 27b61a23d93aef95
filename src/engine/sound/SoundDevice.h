#pragma once
#include <functional>
#include <memory>

namespace Engine {

// The system's audio device. It plays what a function renders. When the device or the sound server goes away, it is
// opened again as soon as there is one.
class SoundDevice {
 public:
  // Writes this many frames, left and right interleaved. The device's own thread calls it.
  using Render = std::function<void(float* samples, int frames)>;

  SoundDevice(int rate, Render render);
  ~SoundDevice();

  void Pause(bool paused);
  void Step();  // call once per frame; it opens the device if that is necessary
  bool IsOpen() const;

 private:
  struct State;

  std::shared_ptr<State> _state;
};

}  // namespace Engine
