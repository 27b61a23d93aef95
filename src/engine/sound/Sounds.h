#pragma once
#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/frame/Loop.h"
#include "engine/sound/SoundSource.h"

namespace Engine {

class SoundOutput;

// All that sounds now, and the mixer.
class Sounds : public Service {
 public:
  explicit Sounds(Loop& loop);
  ~Sounds() override;
  static Sounds& Current() { return Loop::Of<Sounds>(); }

  static constexpr float Silence = -80, Loudest = 20;  // decibels

  bool isSilent = false;  // for a run that nobody listens to

  // Until then everything sounds without being heard.
  void StartOutput();

  // "VolumeOfSound" in decibels is how loud the group "Sound" is; 0 as recorded.
  void SetParameter(const std::string& name, float value);
  float GetParameter(const std::string& name) const;

  // What could be heard now, in the order it began.
  std::vector<SoundClip> Audible() const;

 private:
  friend class SoundSource;
  struct Voice {
    SoundClip Clip;
    Ref<SoundSource> Source;
    bool IsOnce;
    float Loudness;
    double Start;         // on our clock; the position counts from there
    double Position = 0;  // in the clip
    float Pitch = 1;
    bool HasBegun = false;
    int Output = 0;
  };

  double Now() const;  // stands still during a pause
  double PositionOf(const Voice& voice) const;
  bool HasEnded(const Voice& voice) const;
  float GainOf(const Voice& voice) const;
  void Begin(Voice& voice);
  void End(Voice& voice);
  template <class Test>
  void EndAll(Test test);
  void Pause(bool paused);
  void Step();

  std::vector<Voice> _voices;
  std::map<std::string, float> _parameters;
  std::unique_ptr<SoundOutput> _output;
  double _pausedAt = 0, _lost = 0;
  bool _isPaused = false;
};

}  // namespace Engine
