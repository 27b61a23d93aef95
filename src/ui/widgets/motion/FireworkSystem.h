#pragma once
#include "engine/particles/ParticleSystem.h"
#include "foundation/Names.h"

// One firework of a celebration: it rises, bursts, and can be reused after a delay.
class FireworkSystem : public Component {
 public:
  Ref<Engine::ParticleSystem> fireworksTrail, fireworksExplosion;
  float fireworksActiveDurationSeconds = 2;  // after the burst
  Ref<Object> fireworksColors;

  bool IsActive() const { return _isActive; }

  void Fire();
  void FireworkExplosionInstant(int positionIndex);
  void ResetFireworks();
  static Vec2 GetRandomFireworkExplosionPosition();

  void OnStarted() override;

 private:
  void Explode();

  bool _isActive = false;
  float _trailDuration = 0.6f;
  int _use = 0;  // invalidates the callbacks of an earlier use

  BOOST_DESCRIBE_CLASS(FireworkSystem, (Component),
                       (fireworksTrail, fireworksExplosion, fireworksActiveDurationSeconds, fireworksColors), (), ())
};
