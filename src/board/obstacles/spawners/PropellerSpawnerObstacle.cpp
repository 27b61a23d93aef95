#include "board/obstacles/spawners/PropellerSpawnerObstacle.h"

#include "board/effects/particles/ParticleManager.h"
#include "board/grid/BoardGeometry.h"
#include "board/items/ItemMeta.h"
#include "board/level/Level.h"
#include "board/specials/propeller/PropellerAnimationType.h"
#include "board/specials/propeller/PropellerUtils.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/base/Random.h"
#include "engine/tween/Tweens.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/ParticleConstants.h"
#include "foundation/constants/SortingOrders.h"
#include "foundation/delayed/MicroDelayedCall.h"

ENGINE_COMPONENT(PropellerSpawnerObstacle);

void PropellerSpawnerObstacle::Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart,
                                          int customHealth) {
  SpawnerObstacle::Initialize(std::move(itemMeta), boardCell, isOnLevelStart, customHealth);
  StopRocketAnimation();
  if (CurrentHealth == 1) ShowWaitingRocket();
}

void PropellerSpawnerObstacle::ResetItem() {
  SpawnerObstacle::ResetItem();
  StopRocketAnimation();
}

Ref<MultipleParticleSystemParent> PropellerSpawnerObstacle::GetIdleParticle(int health) const {
  return health == 1 ? ParticleManager::GetPropellerSpawner1HpIdleParticle()
                     : ParticleManager::GetPropellerSpawner2HpIdleParticle();
}

void PropellerSpawnerObstacle::OnTakeDamage(const ItemDamageParams& itemDamageParams) {
  if (CurrentHealth == 2) ShowWaitingRocket();
  LoseHealth(itemDamageParams);
}

Transform& PropellerSpawnerObstacle::ShowRocket(int spawnerOrder, Vec3 scale) {
  visualSpriteRenderer->order = spawnerOrder;
  rocketSpriteRenderer->order = spawnerOrder - 1;
  rocketSpriteRenderer->GetObject().SetActive(true);
  Transform& rocket = rocketSpriteRenderer->GetTransform();
  rocket.SetLocalPosition(_rocketInitialPosition);
  rocket.SetLocalRotation({});
  rocket.SetLocalScale(scale);
  return rocket;
}

void PropellerSpawnerObstacle::ShowWaitingRocket() {
  const float duration = ConstantsManager::ParticleConstants().propellerSpawnerFireDelay;
  _rocketTween = Engine::Tweens::ScaleY(ShowRocket(ItemMeta->spriteSortingOrder, _rocketInitialScale), 1, duration);
  _rocketSpawnDelayId = CallLater(Engine::VisualRandom().Range(0.0f, duration),
                                  {this, [this] { animationController->SetOn(CurrentHealth == 1); }});
}

void PropellerSpawnerObstacle::StopRocketAnimation() {
  MicroDelayedCall::Kill(std::exchange(_rocketSpawnDelayId, -1));
  _rocketTween.Kill();
  _rocketFireTween.Kill();
  animationController->SetOn(false);
  rocketSpriteRenderer->GetObject().SetActive(false);
}

void PropellerSpawnerObstacle::Fire(const ItemDamageParams& itemDamageParams) {
  StopRocketAnimation();
  const ParticleConstants& constants = ConstantsManager::ParticleConstants();
  // The rising rocket passes in front of the items above it.
  const int order = ConstantsManager::SortingOrders().cloud + (BoardUtils::MaxActiveBoardCellIndexY - Location.y) * 2;
  _rocketFireTween = Engine::Tweens::MoveLocalBy(ShowRocket(order, {1, 1, 1}), _rocketTargetOffset,
                                                 constants.propellerSpawnerFireDelay)
                         .SetEase(constants.propellerSpawnerFireEase)
                         .OnComplete(this, [this] { rocketSpriteRenderer->GetObject().SetActive(false); });

  const Vec3 start =
      BoardUtils::GetWorldPositionFromLocation(Location) + _propellerProjectileOffSet + _rocketTargetOffset;
  const auto launch = [this, start, damageId = ++Level::DamageID] {
    PropellerUtils::FireProjectileWithoutPropellerAnimator(start, PropellerAnimationType::FromPropellerSpawner, false,
                                                           -1, damageId);
    ResetSortingOrder();
    Refill();
  };
  CallLater(constants.propellerSpawnerFireDelay, {this, launch});
  itemDamageParams.OnComplete(true);
}
