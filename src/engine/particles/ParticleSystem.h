#pragma once
#include <array>
#include <vector>

#include "engine/draw/Renderer.h"
#include "engine/particles/ParticleSettings.h"

namespace Engine {

class ParticleGraphic;
class Particles;

// Particles, in the world or, below a ParticleGraphic, on a canvas. It plays by itself, or others emit from it wherever
// they like; at rest it costs nothing.
class ParticleSystem : public Renderer, public ParticleSettings {
 public:
  // Of an inactive object nothing plays. Playing what plays changes nothing.
  void Play(bool withChildren = true);
  void Pause(bool withChildren = true);
  void Stop(bool withChildren = true);  // what is alive flies on
  void StopAndClear(bool withChildren = true);
  void Clear(bool withChildren = true);

  bool IsPlaying() const { return _isPlaying && !_isPaused; }  // until its duration is over
  bool IsPaused() const { return _isPaused; }
  bool IsAlive() const { return _isPlaying || !_particles.empty(); }
  int Count() const { return static_cast<int>(_particles.size()); }

  struct EmitAt {
    Vec3 position;  // in the space of the particles; the shape lies around it
    std::optional<float> startSize;
    std::optional<float> startRotation;
  };
  // They live and move whether the system plays or not.
  void Emit(int count);
  void Emit(const EmitAt& how, int count);
  // A point of the world in the space of the particles.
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
    float Luck;  // its own place between two values
    Color Tint;
    std::uint32_t Picture;
  };
  struct Tail {
    static constexpr int Room = 12;
    std::array<Vec2, Room> Places;  // the youngest first
    int Count = 0;
    float Since = 0;
    void Follow(Vec2 place, float seconds, float length);
  };
  // From the units of the system to the space of its particles.
  struct Birthplace {
    Matrix Place;
    Vec2 Scale;
    float Angle;
  };
  // What moves every particle in one step.
  struct Forces;

  template <class F>
  void WithChildren(bool withChildren, F act);
  void PlayAlone();
  void WakeUp();
  void FallAsleep();
  bool Step(float seconds);  // false: nothing is left to do
  void Advance(float seconds);
  void Run(float seconds);
  void EmitWhile(float from, float to, float left, bool withEnd);
  void EmitAlong(float seconds);
  Matrix Own() const;    // system to world
  Matrix Space() const;  // particles to world
  Birthplace MakeBirthplace() const;
  void Bear(const Birthplace& at, int count, float age, float younger, const EmitAt* how = nullptr);
  Forces MakeForces(float seconds) const;
  void Move(Particle& particle, float seconds, const Forces& forces) const;
  void DrawTails(DrawList& list, const Matrix& place, Color tint);

  std::vector<Particle> _particles;  // the oldest first
  std::vector<Tail> _tails;
  Ref<Particles> _home;
  Ref<ParticleGraphic> _graphic;
  bool _isPlaying = false, _isPaused = false, _isAwake = false, _hasPlace = false;
  float _time = 0;
  float _owed = 0, _owedByWay = 0;  // parts of particles
  Vec2 _lastPlace;

  BOOST_DESCRIBE_CLASS(ParticleSystem, (Renderer, ParticleSettings), (), (), ())
};

}  // namespace Engine
