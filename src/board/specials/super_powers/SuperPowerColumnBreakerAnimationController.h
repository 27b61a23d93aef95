#pragma once
#include "board/specials/super_powers/BaseSuperPowerAnimationController.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/skeleton/SkeletonRenderer.h"

// The column breaker: a drill dives out of its button and then bores through one column from the bottom up.
class SuperPowerColumnBreakerAnimationController : public BaseSuperPowerAnimationController {
 public:
  Ref<Engine::SkeletonRenderer> columnBreakerSkeletonAnimation;
  std::string columnBreakerAnimationReferenceAsset_Dive, columnBreakerAnimationReferenceAsset_Spin;
  float initialDiveYPadding = 0;
  float initialDiveSortingOrderChangeDelay = 0;        // when the dive goes behind the panel
  Ref<Object> fxAnimLayer, fxUILayer;                  // the effects of the sweep and of the dive
  Ref<Engine::ParticleSystem> rocketFxParticleSystem;  // the trail of the dive

  void Fire(int iIndex);
  static BoardCells GetAffectedBoardCells(int iIndex);
  void PlayParticles() { rocketFxParticleSystem->Play(); }

  void OnCreated() override;

 private:
  void SetDiving(bool isDiving);
  void Drill(int iIndex);

  Vec3 _originalScale{1, 1, 1};
  int _originalSortingOrderId = 0;

  BOOST_DESCRIBE_CLASS(SuperPowerColumnBreakerAnimationController, (BaseSuperPowerAnimationController),
                       (columnBreakerSkeletonAnimation, columnBreakerAnimationReferenceAsset_Dive,
                        columnBreakerAnimationReferenceAsset_Spin, initialDiveYPadding,
                        initialDiveSortingOrderChangeDelay, fxAnimLayer, fxUILayer, rocketFxParticleSystem),
                       (), ())
};
