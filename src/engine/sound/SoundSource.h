#pragma once
#include <string>

#include "engine/base/Describe.h"
#include "engine/objects/Component.h"
#include "engine/sound/SoundClip.h"

namespace Engine {

// Makes sounds: its clip, and beside it any number of others once each. Fields may be written while it plays. Sounds go
// by the unscaled clock, and take as long when nobody can hear them.
class SoundSource : public Component {
 public:
  SoundClip clip;
  float volume = 1;
  float pitch = 1;  // times the speed of the recording
  bool loop = false;
  bool mute = false;
  bool playsOnCreation = false;
  int priority = 128;  // 0 is the last to fall silent when too much is to be heard
  std::string group;   // of the mixer

  void Play() { PlayAfter(0); }  // from the start
  void PlayAfter(double seconds);
  void PlayOnce(const SoundClip& once, float loudness = 1);
  void Stop() { Stop(false); }

  // Its own clip, also while that waits for its start.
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
