#pragma once
#include "foundation/Names.h"
#include "foundation/enums/ItemTypes.h"

namespace Engine {
class ParticleSystem;
class TrailRenderer;
}  // namespace Engine

// Effects that fly alone, each from a pool of its own. Types that have none give an empty reference.
class ParticlePools {
 public:
  using Particle = Ref<Engine::ParticleSystem>;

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
  static Ref<Engine::TrailRenderer> GetConnectTrailRenderer();

  static void ReturnPieceConversionParticleToPool(const Particle& particle);
  static void ReturnWinStreakConversionParticle(const Particle& particle);
  static void ReturnSpecialPieceConsumedTrailParticleToPool(const Particle& particle);
  static void ReturnMoveCountToPieceConverseParticleToPool(const Particle& particle);
  static void ReturnSpecialPieceGlowParticlePool(const Particle& particle);
  static void ReturnDoubleColorBlasterGlowParticlePool(const Particle& particle);
  static void ReturnPropellerToRocketConversionParticleSystem(const Particle& particle);
  static void ReturnPlaneExplosionParticleToPool(bool hitsNearby, const Particle& particle);
  static void ReturnSpecialPieceLinkHintParticleToPool(bool isCross, const Particle& particle);
  static void ReturnColorBlasterParticleToPool(const Particle& particle, PieceType pieceType);
  static void ReturnDoubleColorBlasterSwitchParticlePool(const Particle& particle, PieceType pieceType);
  static void ReturnPaintBucketParticleToPool(const Particle& particle, PieceType pieceType);
  static void ReturnConnectTrailToPool(const Ref<Engine::TrailRenderer>& trail);

  static Object* GetParticleParentT();

 protected:
  static void CreateParticlePools(Object& parent);  // queued, see PoolManager
  static void ClearParticlePools();
};
