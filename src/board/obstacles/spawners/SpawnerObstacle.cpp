/*
 * Keeps two idle particles in step with the health and turns the destroy step into a shot. Fire
 * runs after the destroy animation, and Refill then makes the obstacle ready for the next round.
 */
#include "board/obstacles/spawners/SpawnerObstacle.h"

#include "board/items/ItemMeta.h"

void SpawnerObstacle::ResetItem() {
  Obstacle::ResetItem();
  StopIdleParticles();
}

void SpawnerObstacle::UpdateVisual() {
  Obstacle::UpdateVisual();
  if (CurrentHealth < 1) visualSpriteRenderer->sprite = ItemMeta->sprites.front();
  if (CurrentHealth != 1 && CurrentHealth != 2) return StopIdleParticles();
  // Health 1 shows both particles, health 2 only this one and any other health neither.
  _2HpIdleParticle.Play(GetIdleParticle(2), GetTransform());
  if (CurrentHealth == 1)
    _1HpIdleParticle.Play(GetIdleParticle(1), GetTransform());
  else
    _1HpIdleParticle.Stop();
}

void SpawnerObstacle::StopIdleParticles() {
  _1HpIdleParticle.Stop();
  _2HpIdleParticle.Stop();
}

void SpawnerObstacle::TakeActionForDestroyAnimation(const ItemDamageParams& itemDamageParams) {
  TryPlayDestroySound();
  AfterDestroyAnimation({this, [this, itemDamageParams] { Fire(itemDamageParams); }});
}

void SpawnerObstacle::Refill() {
  UpdateObstacleState(::ObstacleState::Stationary);
  UpdateHealth(ItemMeta->maxHealth);
}
