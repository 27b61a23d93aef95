#pragma once
#include "board/items/Shield.h"

class MultipleParticleSystemParent;

// Bubbles, clouds and grass.
class GenericShield : public Shield {
 public:
  void Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart, int customHealth) override;
  void ResetItem() override;
  void OnTakeDamage(const ItemDamageParams& itemDamageParams) override;
  void PlaySpineDamageAnimation() override {}

  // How a shield appears that a cloud maker lays.
  void PlayCloudMakingParticle();
  void PlayIdleBubbleAnimation(float delay);
  void StartAddedToLinkAnim(float interval) override;
  void StopAddedToLinkAnim(bool isLinkFinished, PieceState pieceState, float interval) override;

 private:
  void SetSortingOrderOfVisual(int sortingOrder);

  int _idleSelfLoopDelayedCallDataId = 0;
  int _resetSortingOrderDelayedCallDataId = 0;
  Engine::Tween _cloudMakingScaleTween;
  int _cloudMakingParticleId = -1;
  static inline Ref<MultipleParticleSystemParent> _cloudMakingParticle;

  BOOST_DESCRIBE_CLASS(GenericShield, (Shield), (), (), ())
};
