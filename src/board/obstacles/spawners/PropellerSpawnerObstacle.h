/*
 * Declares a spawner that fires through the base class's Fire hook and keeps what one shot needs
 * between calls: two tweens for the rocket and the id of a delayed call. The fixed offsets and
 * start values are compile-time constants, so instances differ only in the template's references
 * and in this running state.
 */
#pragma once
#include "board/obstacles/spawners/SpawnerObstacle.h"
#include "engine/skeleton/Animator.h"

// Launches a propeller projectile each time its health runs out.
class PropellerSpawnerObstacle : public SpawnerObstacle {
 public:
  // Set by the template.
  Ref<Engine::SpriteRenderer> rocketSpriteRenderer;
  Ref<Engine::Animator> animationController;

  void Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart, int customHealth) override;
  void ResetItem() override;
  void OnTakeDamage(const ItemDamageParams& itemDamageParams) override;

 protected:
  void Fire(const ItemDamageParams& itemDamageParams) override;
  Ref<MultipleParticleSystemParent> GetIdleParticle(int health) const override;

 private:
  static constexpr Vec3 _propellerProjectileOffSet{0.06f, 0.04f, 0};
  static constexpr Vec3 _rocketTargetOffset{0, 1, 0};
  // Full width but half height.
  static constexpr Vec3 _rocketInitialScale{1, 0.5f, 1};
  static constexpr Vec3 _rocketInitialPosition{0, -0.645f, 0};

  Transform& ShowRocket(int spawnerOrder, Vec3 scale);
  void ShowWaitingRocket();
  void StopRocketAnimation();

  Engine::Tween _rocketTween, _rocketFireTween;
  // Starts at -1, before any call has been scheduled.
  int _rocketSpawnDelayId = -1;

  BOOST_DESCRIBE_CLASS(PropellerSpawnerObstacle, (SpawnerObstacle), (rocketSpriteRenderer, animationController), (), ())
};
