#pragma once
#include "board/obstacles/spawners/SpawnerObstacle.h"

// Fires a cross of two rockets from its cell each time its health runs out.
class RocketSpawnerObstacle : public SpawnerObstacle {
 public:
  // Spawners that hit each other could otherwise fire for ever.
  static constexpr int MaxCrossesPerLink = 20;

  Ref<Object> _2HpIdleSprite;  // set by the template

  void ResetItem() override;
  void OnTakeDamage(const ItemDamageParams& itemDamageParams) override;
  void UpdateVisual() override;
  // Falls once the spawner has fired often in this move, so that propellers stop chasing it.
  int GetPropellerPriorityPoint(int locationX, int locationY) const override;
  // The sum of the priority points of all other items in its row and column.
  int CalculatePropellerPriorityPoint() const;

  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  void Fire(const ItemDamageParams& itemDamageParams) override;
  Ref<MultipleParticleSystemParent> GetIdleParticle(int health) const override;

 private:
  void ResetDamageCounter() { _spawnedRocketCount = 0; }
  void PlayOnSkeleton(SpinePlayAnimationType clip, int healthAfterwards);
  void FirePendingCross();

  int _rocketSpawnDelayId = -1;
  int _pendingCrossTurnId = -1;
  int _spawnedRocketCount = 0;  // since the last link

  BOOST_DESCRIBE_CLASS(RocketSpawnerObstacle, (SpawnerObstacle), (_2HpIdleSprite), (), ())
};
