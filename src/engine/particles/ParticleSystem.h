#pragma once
#include <array>
#include <vector>

#include "engine/draw/Renderer.h"
#include "engine/particles/ParticleSettings.h"

namespace Engine {

class ParticleGraphic;
class Particles;

// Emits, moves and draws particles: in the world, or on a canvas when it is below a ParticleGraphic. It emits by itself
// while it plays, and Emit adds particles at any position. An idle system costs nothing per frame.
class ParticleSystem : public Renderer, public ParticleSettings {
 public:
  // Play does nothing if the object is inactive or the system is already playing.
  void Play(bool withChildren = true);
  void Pause(bool withChildren = true);
  void Stop(bool withChildren = true);  // existing particles live on
  void StopAndClear(bool withChildren = true);
  void Clear(bool withChildren = true);

  bool IsPlaying() const { return _isPlaying && !_isPaused; }  // until its duration is over
  bool IsPaused() const { return _isPaused; }
  bool IsAlive() const { return _isPlaying || !_particles.empty(); }
  int Count() const { return static_cast<int>(_particles.size()); }

  struct EmitAt {
    Vec3 position;  // in particle space; the centre of the emitter shape
    std::optional<float> startSize;
    std::optional<float> startRotation;
  };
  // Emits particles at once. They move whether or not the system is playing.
  void Emit(int count);
  void Emit(const EmitAt& how, int count);
  // Converts a world position to the space of the particles.
  Vec3 ToParticleSpace(Vec3 world) const;

  void Draw(DrawList& list) override;
  void DrawTinted(DrawList& list, Color tint);
  Rect Bounds() const override;
  bool IsSeenBy(const Camera& camera) const override;

 protected:
  void OnSwitched(bool enabled) override;

 private:
  friend class Particles;

  struct Particle {
    Vec2 Place, Speed, Size;
    float Angle, Age, Lifetime;
    float RandomValue;  // from 0 to 1; picks this particle's value from a range
    Color Tint;
    std::uint32_t Picture;
  };
  struct TrailPoints {
    static constexpr int Capacity = 12;
    std::array<Vec2, Capacity> Places;  // the newest first
    int Count = 0;
    float Since = 0;
    void Follow(Vec2 place, float seconds, float length);
  };
  // The transform from the system's local space to the space of its particles.
  struct SpawnTransform {
    Matrix Place;
    Vec2 Scale;
    float Angle;
  };
  // The forces of one step, computed once for all particles.
  struct Forces;

  template <class F>
  void WithChildren(bool withChildren, F act);
  void PlayWithoutChildren();
  void WakeUp();
  void FallAsleep();
  bool Step(float seconds);  // returns false when the system has become idle
  void Advance(float seconds);
  void Run(float seconds);
  void EmitBetween(float from, float to, float left, bool withEnd);
  void EmitOverDistance(float seconds);
  Matrix SystemToWorld() const;     // system to world
  Matrix ParticlesToWorld() const;  // particles to world
  SpawnTransform MakeSpawnTransform() const;
  void Spawn(const SpawnTransform& at, int count, float age, float younger, const EmitAt* how = nullptr);
  Forces MakeForces(float seconds) const;
  void Move(Particle& particle, float seconds, const Forces& forces) const;
  void DrawTrails(DrawList& list, const Matrix& place, Color tint);

  std::vector<Particle> _particles;  // the oldest first
  std::vector<TrailPoints> _trails;
  Ref<Particles> _service;
  Ref<ParticleGraphic> _graphic;
  bool _isPlaying = false, _isPaused = false, _isAwake = false, _hasPlace = false;
  float _time = 0;
  float _pendingByTime = 0, _pendingByDistance = 0;  // fractions of a particle, carried over to the next step
  Vec2 _lastPlace;

  BOOST_DESCRIBE_CLASS(ParticleSystem, (Renderer, ParticleSettings), (), (), ())
};

}  // namespace Engine
