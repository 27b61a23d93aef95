#pragma once
#include "board/effects/particles/ParticlePlayback.h"
#include "board/obstacles/Obstacle.h"

// Base class of the obstacles that fire when their health runs out and then refill it. They never leave the board.
class SpawnerObstacle : public Obstacle {
 public:
  bool IsFreeable() const override { return false; }
  bool CanPlayOnDamageShakeAnimation() const override { return false; }
  bool ShouldHideVisualOnDestroy() const override { return false; }

  void ResetItem() override;
  void UpdateVisual() override;
  void TakeActionForDestroyAnimation(const ItemDamageParams& itemDamageParams) override;

 protected:
  // Called after the destroy animation. It must complete the hit and refill the health, now or later.
  virtual void Fire(const ItemDamageParams& itemDamageParams) = 0;
  virtual Ref<MultipleParticleSystemParent> GetIdleParticle(int health) const = 0;
  void Refill();

 private:
  void StopIdleParticles();

  ParticlePlayback _1HpIdleParticle, _2HpIdleParticle;

  BOOST_DESCRIBE_CLASS(SpawnerObstacle, (Obstacle), (), (), ())
};
