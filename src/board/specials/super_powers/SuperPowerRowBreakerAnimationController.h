/*
 * Declares the controller that waits, then sweeps a figure along a row while its cells are hit.
 * Fire is the entry point and leads to Drive after the wait.
 */
#pragma once
#include "board/specials/super_powers/BaseSuperPowerAnimationController.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/skeleton/SkeletonRenderer.h"

// The row breaker: an engine leaves its button and then drives through one row from left to right.
class SuperPowerRowBreakerAnimationController : public BaseSuperPowerAnimationController {
 public:
  Ref<Engine::SkeletonRenderer> rowBreakerSkeletonAnimation;
  std::string rowBreakerAnimationReferenceAsset;
  std::vector<Ref<Engine::ParticleSystem>> rowBreakerParticleSystems;
  Ref<Object> glowEffect;

  void Fire(int jIndex);
  static BoardCells GetAffectedBoardCells(int jIndex);
  void ChangeParticleSystemsEmissionState(bool state);

 protected:
  // Called by the base one cell delay after the last hit has reported back. This is independent of
  // the sweep, so the figure may still be moving.
  void OnDamageDone() override { ChangeParticleSystemsEmissionState(false); }

 private:
  void Drive(int jIndex);

  BOOST_DESCRIBE_CLASS(SuperPowerRowBreakerAnimationController, (BaseSuperPowerAnimationController),
                       (rowBreakerSkeletonAnimation, rowBreakerAnimationReferenceAsset, rowBreakerParticleSystems,
                        glowEffect),
                       (), ())
};
