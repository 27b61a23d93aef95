#pragma once
#include <functional>
#include <vector>

#include "foundation/Names.h"
#include "foundation/enums/ItemTypes.h"

// Pools of stand-alone particle effects, whose templates are in "particles/". An effect or type without a template
// yields an empty reference, and returning that does nothing.
class ParticlePools {
 public:
  using Particle = Ref<Object>;

  static Particle GetPieceConversionParticle();
  static Particle GetWinStreakConversionParticle();
  static Particle GetSpecialPieceConsumedTrailParticle();
  static Particle GetMoveCountToPieceConverseParticle();
  static Particle GetSpecialPieceGlowParticle();
  static Particle GetDoubleColorBlasterGlowParticle();
  static Particle GetPropellerToRocketConversionParticleSystem();
  static Particle GetPlaneExplosionParticle(bool hitsNearby);
  static Particle GetSpecialPieceLinkHintParticle(bool isCross);
  static Particle GetColorBlasterParticle(PieceType pieceType);
  static Particle GetDoubleColorBlasterSwitchParticle(PieceType pieceType);
  static Particle GetPaintBucketParticle(PieceType pieceType);
  static Particle GetConnectTrailRenderer();

  // Returns the effect to the pool that it was taken from.
  static void ReturnParticleToPool(const Particle& particle);
  static void ReturnConnectTrailToPool(const Particle& trail);

  static Object* GetParticleParentT();

 protected:
  static void SetParticleParent(const Ref<Object>& parent);
  static void QueueParticlePools(std::vector<std::function<void()>>& steps);
  static void ClearParticlePools();
};
