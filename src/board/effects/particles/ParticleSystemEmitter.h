#pragma once
#include <map>
#include <optional>
#include <vector>

#include "engine/particles/ParticleSystem.h"
#include "engine/tween/Tween.h"
#include "foundation/records/ViewRecords.h"

// Lets one particle system play at many positions, by emitting for each of them with the system's emission settings.
class ParticleSystemEmitter : public Component {
 public:
  void Emit(const Transform* targetTransform, Vec3 offset, int id, const ChangeableVariables* changeableVariables,
            bool isReadOnceVariables);
  void Stop(int emitterId, bool clearParticles);
  void StopAll(bool clearParticles);
  // Works only for emissions that were started with variables.
  void ChangeSize(int emitterId, float size, bool isRelative, float tweenDuration, const Engine::Ease& tweenEase);

  // Reads the system's emission settings again after they have changed.
  void CalculateEmitCount();

  void OnCreated() override;
  void OnDisabled() override { StopAll(false); }

 private:
  friend class PlayingEmitters;

  struct Place {
    int Id;
    bool HasTarget;
    Ref<Object> Target;
    Vec3 Offset;
    std::int64_t Frame;  // the frame of its last step
  };
  struct OverTime : Place {
    float Owed;     // seconds since the last particle
    float Elapsed;  // seconds since the start
  };
  struct OverDistance : Place {
    Vec3 Last;  // where the last particle was emitted
    float Rest;
  };
  struct Bursting : Place {
    float Time;
    std::size_t Next;
  };
  struct Burst {
    float Delay;
    int BurstCount;
  };
  struct Variables {
    std::optional<float> StartSize;
    Engine::Tween Resizing;
  };

  bool Step();  // returns false when nothing is playing
  template <class Plays, class F>
  void StepAll(Plays& plays, F step);
  // Each returns whether the emission continues.
  bool StepOverTime(OverTime& play);
  bool StepOverDistance(OverDistance& play);
  bool StepBurst(Bursting& play);

  void EmitAt(const Place& place, Vec3 position, int count, std::optional<float> rotation = {}) const;
  Vec3 CalculatePosition(const Place& place) const;
  Vec3 WorldPosition(const Place& place) const;
  float Length() const { return _particleSystem->duration / _particleSystem->simulationSpeed; }
  void RestartRateOverTimeEmitting();
  void CheckAndClearChangeableVariables(int emitterId);
  bool IsPlaying() const { return !_overTime.empty() || !_overDistance.empty() || !_bursting.empty(); }

  Ref<Engine::ParticleSystem> _particleSystem;
  std::vector<Burst> _bursts;
  float _emissionRateOverTime = 0;      // seconds per particle; 0: none
  float _emissionRateOverDistance = 0;  // distance per particle; 0: none

  std::vector<OverTime> _overTime;
  std::vector<OverDistance> _overDistance;
  std::vector<Bursting> _bursting;
  std::map<int, Variables> _changeableVariables;
  bool _isAwake = false;

  BOOST_DESCRIBE_CLASS(ParticleSystemEmitter, (Component), (), (), ())
};
