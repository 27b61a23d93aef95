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

// Tracks all playing sounds and holds the mixer's volumes.
class Sounds : public Service {
 public:
  explicit Sounds(Loop& loop);
  ~Sounds() override;
  static Sounds& Current() { return Loop::Of<Sounds>(); }

  static constexpr float Silence = -80, Loudest = 20;  // decibels

  bool isSilent = false;  // the audio device is not opened

  // Opens the audio device. Before that, sounds play inaudibly.
  void StartOutput();
  // Mixes into memory instead, frame by frame, so that tests can measure the result. Call it before StartOutput.
  void StartRecording();
  // Returns the samples recorded since the last call, left and right interleaved.
  std::vector<float> TakeRecording() { return std::exchange(_recording, {}); }

  // The parameter "VolumeOfSound" is the volume of the group "Sound" in decibels; 0 leaves it unchanged.
  void SetParameter(const std::string& name, float value);
  float GetParameter(const std::string& name) const;

  // The clips that are audible now, in the order they were started.
  std::vector<SoundClip> Audible() const;

 private:
  friend class SoundSource;
  struct Voice {
    SoundClip Clip;
    Ref<SoundSource> Source;
    bool IsOneShot;
    float Loudness;
    double Start;         // the value of Now() at which Position applies
    double Position = 0;  // seconds into the clip
    float Pitch = 1;
    float Speed = 1;  // of this voice alone, a factor of its source's pitch
    bool HasBegun = false;
    int Output = 0;
  };

  double Now() const;  // does not advance while the game is paused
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
  double _pausedAt = 0, _pausedSeconds = 0;
  std::vector<float> _recording;
  bool _isPaused = false, _isRecording = false;
};

}  // namespace Engine
