/*
 * Answers requests for the board's effects with empty references, through static getters that need
 * no instance of the manager.
 */
#pragma once
#include "board/effects/MultipleParticleSystemParent.h"
#include "foundation/enums/ItemTypes.h"
#include "foundation/managers/Singleton.h"

// Owns the effects of the board. There are none yet.
class ParticleManager : public Singleton<ParticleManager> {
 public:
  using Group = Ref<MultipleParticleSystemParent>;

  // The result is null whatever the id, so a caller must test it before it calls Play or Stop on
  // the group.
  static Group GetParticle(int /*particleSystemId*/) { return nullptr; }
  static Group GetCloudMakingParticle() { return nullptr; }
  static Group GetColorBlasterComboConverterParticle() { return nullptr; }
  static Group GetCurtainDestroyParticle() { return nullptr; }
  static Group GetEggCrushParticle() { return nullptr; }
  static Group GetPaintBucketSplashParticle(PieceType /*pieceType*/) { return nullptr; }
  // Constant, so code that asks this before it goes on is not held up by a bomb.
  static bool IsAnyBombActive() { return false; }
  void CreateParticlesForCellMetas() {}

  BOOST_DESCRIBE_CLASS(ParticleManager, (Component), (), (), ())
};
