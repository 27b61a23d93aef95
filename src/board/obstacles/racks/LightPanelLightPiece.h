#pragma once
#include "board/effects/particles/ParticlePlayback.h"
#include "board/items/Shared.h"
#include "board/pool/APoolable.h"
#include "engine/draw/SpriteRenderer.h"

struct LightPanelObstacleMeta;

// One of the four bulbs of a light panel, with its own health.
class LightPanelLightPiece : public APoolable {
 public:
  Ref<Engine::SpriteRenderer> icon;  // set by the template
  int CurrentHealth = 0;
  Vec2Int Location;

  void Initialize(Vec2Int location, int health, float iconZ);
  // Returns whether the bulb lost health. It refuses the damage id of its last hit.
  bool GetHit(int damageId);
  void PlayIdleParticles();
  void StopIdleParticles();
  Engine::Renderer* GetRenderer() const { return icon.Get(); }
  void OnSentBackToPool() override { StopIdleParticles(); }

 private:
  static constexpr int NoDamageId = -998;

  void UpdateVisual();

  int _lastDamageId = NoDamageId;
  Shared<LightPanelObstacleMeta> _lightPanelObstacleMeta;
  ParticlePlayback _idleParticle;
  int _idleParticleDelayId = 0;

  BOOST_DESCRIBE_CLASS(LightPanelLightPiece, (APoolable), (icon), (), ())
};
