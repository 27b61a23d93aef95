/*
 * Ties an invader's damage, destruction and reuse to InvaderController, and ends a running
 * take-over before the obstacle is destroyed or reset.
 */
#include "board/obstacles/invader/InvaderObstacle.h"

#include "engine/assets/RegisterComponent.h"
#include "foundation/signals/ObstacleSignals.h"

using Game::Obstacles::InvaderObstacle;

ENGINE_COMPONENT(InvaderObstacle);

void InvaderObstacle::ResetItem() {
  // Comes before the base reset, so that the take-over's end still finds the invader in its old
  // state.
  _creationTween.Complete();
  Obstacle::ResetItem();
  SetMaterialForVisualSpriteRenderer(nullptr);
  _isCountedAsDestroyed = false;
}

void InvaderObstacle::OnTakeDamage(const ItemDamageParams& itemDamageParams) {
  // Sent before the health is lost, so the invader has left the registry by then.
  Signals::Get<InvaderTookDamage>().Dispatch(itemDamageParams.TurnId, this);
  LoseHealth(itemDamageParams);
}

void InvaderObstacle::TakeActionForDestroyAnimation(const ItemDamageParams& itemDamageParams) {
  // First, because the end of the take-over shows the invader's sprite.
  _creationTween.Complete();
  const auto finish = [this, itemDamageParams] {
    // Set before the reports go out, so that a recount they cause leaves this invader out.
    _isCountedAsDestroyed = true;
    DispatchItemExploded(itemDamageParams);
    itemDamageParams.OnComplete(true);
  };
  AfterDestroyAnimation({this, finish});
}
