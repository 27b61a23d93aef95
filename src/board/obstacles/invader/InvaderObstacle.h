#pragma once
#include "board/obstacles/Obstacle.h"

namespace Game::Obstacles {

// The obstacle that takes over a neighbouring cell after every turn in which no invader was hit.
class InvaderObstacle : public Obstacle {
 public:
  bool IsTurnBasedItem() const override { return true; }
  bool IsCountedAsDestroyed() const { return _isCountedAsDestroyed; }
  void SetCreationTween(Engine::Tween tween) { _creationTween = tween; }

  void ResetItem() override;
  void OnTakeDamage(const ItemDamageParams& itemDamageParams) override;
  void TakeActionForDestroyAnimation(const ItemDamageParams& itemDamageParams) override;

 private:
  Engine::Tween _creationTween;  // ends the take-over animation that created this invader
  bool _isCountedAsDestroyed = false;

  BOOST_DESCRIBE_CLASS(InvaderObstacle, (Obstacle), (), (), ())
};

}  // namespace Game::Obstacles
