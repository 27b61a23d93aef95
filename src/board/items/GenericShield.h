/*
 * Declares a shield that loses one health per accepted hit and keeps track of its delayed calls
 * and its creation effect, so that both can be stopped when it is reset.
 */
#pragma once
#include "board/items/Shield.h"

class MultipleParticleSystemParent;

// The shield class for bubbles, clouds and grass.
class GenericShield : public Shield {
 public:
  void Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart, int customHealth) override;
  void ResetItem() override;
  void OnTakeDamage(const ItemDamageParams& itemDamageParams) override;
  void PlaySpineDamageAnimation() override {}

  // The animation of a shield that a cloud maker creates.
  void PlayCloudMakingParticle();
  void PlayIdleBubbleAnimation(float delay);
  void StartAddedToLinkAnim(float interval) override;
  void StopAddedToLinkAnim(bool isLinkFinished, PieceState pieceState, float interval) override;

 private:
  void SetSortingOrderOfVisual(int sortingOrder);

  // For both delayed call ids, 0 means that nothing is pending.
  int _idleSelfLoopDelayedCallDataId = 0;
  int _resetSortingOrderDelayedCallDataId = 0;
  Engine::Tween _cloudMakingScaleTween;
  // Is -1 while this shield has no burst of its own in the shared particle object below.
  int _cloudMakingParticleId = -1;
  static inline Ref<MultipleParticleSystemParent> _cloudMakingParticle;

  BOOST_DESCRIBE_CLASS(GenericShield, (Shield), (), (), ())
};
