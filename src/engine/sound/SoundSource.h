#pragma once
#include <string>

#include "engine/base/Describe.h"
#include "engine/objects/Component.h"
#include "engine/sound/SoundClip.h"

namespace Engine {

// Plays its own clip and any number of one-shot clips. Its fields may be changed while it plays. Sounds use unscaled
// time, and last just as long without an audio device.
class SoundSource : public Component {
 public:
  SoundClip clip;
  float volume = 1;
  float pitch = 1;  // playback speed
  bool loop = false;
  bool mute = false;
  bool playsOnCreation = false;
  int priority = 128;  // 0 is the highest; the lowest lose their voices first
  std::string group;   // the mixer group

  void Play() { PlayAfter(0); }  // from the start
  void PlayAfter(double seconds);
  void PlayOnce(const SoundClip& once, float loudness = 1, float speed = 1);
  void Stop() { Stop(false); }

  // Whether its own clip is playing or waiting for its delay. One-shots do not count.
  bool IsPlaying() const;

 protected:
  void OnSwitched(bool enabled) override;

 private:
  void Stop(bool onlyClip);

  bool _wasOn = false;
  BOOST_DESCRIBE_CLASS(SoundSource, (Component), (clip, volume, pitch, loop, mute, playsOnCreation, priority, group),
                       (), ())
};

}  // namespace Engine
