/*
 * Chooses skeletons and animations for items from their id, health or piece type, and launches two
 * pooled effects: a particle that flies along an arc and a rocket that fires its parts. The
 * choices are plain lookups that fall back to a default for values they do not list. Each effect
 * takes its object from PoolManager and hands it back in a delayed or completion callback, so the
 * object stays in use after the launching function has returned. The timers and tweens started
 * here carry the id of the current level.
 */
#include "board/grid/BoardLooks.h"

#include "board/grid/LinkRules.h"
#include "board/items/MetaManager.h"
#include "board/level/LevelManager.h"
#include "board/pool/PoolManager.h"
#include "board/specials/RocketSpecialPieceAnimationController.h"
#include "engine/tween/Tweens.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/ParticleConstants.h"
#include "foundation/delayed/DelayedCall.h"

namespace Tweens = Engine::Tweens;

namespace Game::Common::BoardUtils {

namespace {

// Counted from the launch, not from the arrival. The move duration has to stay below this value,
// because the return to the pool does not wait for the tween.
constexpr float LongestParticleFlight = 1.5f;

}  // namespace

// Samples a cubic Bézier curve whose two inner control points lie at 33% and 66% of the way, both
// shifted sideways by the bend. From (0, 0) to (10, 0) with offset 0.5, the bend is (0, 2.5) and
// the control points are (3.3, 2.5) and (6.6, 2.5). The curve itself rises to three quarters of
// the bend, here 1.875.
std::vector<Vec3> GetArcPoints(Vec2 start, Vec2 end, float offset, int points) {
  // With fewer than two points the division by points - 1 below would fail. Two points give just
  // the start and the end.
  points = std::max(points, 2);
  const Vec2 way = end - start;
  const float length = Engine::Length(way);
  // A way of almost no length has no direction to normalise, so the bend is dropped instead of
  // dividing by about zero.
  const Vec2 aside = 0.52f * length <= 0.00001f ? Vec2() : Vec2(-way.y, way.x) / length;
  const Vec2 bend = aside * (offset * length * 0.5f);
  const Vec2 first = start + way * 0.33f + bend, second = start + way * 0.66f + bend;
  std::vector<Vec3> arc;
  for (int i = 0; i < points; ++i) {
    const float t = static_cast<float>(i) / static_cast<float>(points - 1), u = 1 - t;
    arc.emplace_back(start * (u * u * u) + first * (3 * t * u * u) + second * (3 * t * t * u) + end * (t * t * t));
  }
  return arc;
}

// An id without meta also gives None.
SpineAnimationType GetSpineAnimationForCellType(int cellID) {
  const Shared<ItemMeta> meta = MetaManager::TryGetItemMeta(cellID);
  return meta ? meta->skeleton : SpineAnimationType::None;
}

// Health 1 uses the plain idle animation, and so does each value outside 2 to 5.
SpinePlayAnimationType GetCorrespondingSpineIdleType(int currentHealth) {
  switch (currentHealth) {
    case 2: return SpinePlayAnimationType::IdleOnHp2;
    case 3: return SpinePlayAnimationType::IdleOnHp3;
    case 4: return SpinePlayAnimationType::IdleOnHp4;
    case 5: return SpinePlayAnimationType::IdleOnHp5;
    default: return SpinePlayAnimationType::Idle;
  }
}

SpinePlayAnimationType GetCorrespondingSpineTakeDamageType(int currentHealth) {
  switch (currentHealth) {
    case 2: return SpinePlayAnimationType::TakeDamage2;
    case 3: return SpinePlayAnimationType::TakeDamage3;
    case 4: return SpinePlayAnimationType::TakeDamage4;
    case 5: return SpinePlayAnimationType::TakeDamage5;
    default: return SpinePlayAnimationType::TakeDamage;
  }
}

// Yellow is also the fallback: types not listed here, None included, get its animation.
SpinePlayAnimationType GetColorBlasterSpinePlayAnimationType(PieceType pieceType) {
  switch (pieceType) {
    case PieceType::ColorBlasterGreen: return SpinePlayAnimationType::ColorBlasterGreenExplosionStart;
    case PieceType::ColorBlasterBlue: return SpinePlayAnimationType::ColorBlasterBlueExplosionStart;
    case PieceType::ColorBlasterRed: return SpinePlayAnimationType::ColorBlasterRedExplosionStart;
    case PieceType::ColorBlasterPurple: return SpinePlayAnimationType::ColorBlasterPurpleExplosionStart;
    case PieceType::ColorBlasterCoin: return SpinePlayAnimationType::ColorBlasterCoinExplosionStart;
    default: return SpinePlayAnimationType::ColorBlasterYellowExplosionStart;
  }
}

// A piece that is not basic is passed on as None and so ends up with the yellow animation.
SpinePlayAnimationType GetColorBlasterSpinePlayAnimationTypeFromBasicPiece(PieceType pieceType) {
  return GetColorBlasterSpinePlayAnimationType(IsBasicPiece(pieceType) ? GetColorBlastOfGivenPieceType(pieceType)
                                                                       : PieceType::None);
}

// The callback marks the end of the movement. The particle goes back to the pool later, on a timer
// of its own.
void FireColorBlasterParticleToTarget(PieceType pieceType, Vec3 startPosition, Vec3 endPosition,
                                      const Action<>& completedCallback) {
  const ParticleConstants& constants = ConstantsManager::ParticleConstants();
  const PoolManager::Particle particle = PoolManager::GetColorBlasterParticle(pieceType);
  if (!particle) {  // nothing is shown, but the callback still comes on time
    Tweens::Call(constants.cbParticleMoveDuration, completedCallback).SetId(LevelManager::LevelUniqueId);
    return;
  }
  particle->GetTransform().SetPosition(startPosition);
  Tweens::Path(
      particle,
      GetArcPoints(startPosition, endPosition, constants.cbParticleArcOffset, constants.cbParticleArcResolution),
      constants.cbParticleMoveDuration)
      .SetEase(constants.cbParticleAnimationCurve)
      .SetId(LevelManager::LevelUniqueId)
      .OnComplete(completedCallback);
  // The lambda keeps its own copy of the particle handle, since the local one is gone when the
  // timer fires.
  Utils::DelayedCall(LongestParticleFlight,
                     Action<>(particle.Get(), [particle] { PoolManager::ReturnParticleToPool(particle); }),
                     LevelManager::LevelUniqueId);
}

void FireRocketAnimationParts(Vec3 position, PieceType pieceType, bool isFiredByRocketSpawner) {
  auto& rocket = PoolManager::Get<RocketSpecialPieceAnimationController>();
  // Stays 0 when no timer is started, which is the case for rockets that do not come from a
  // spawner.
  int showing = 0;
  if (isFiredByRocketSpawner) {
    rocket.GetObject().SetActive(false);
    const Action<> show(&rocket, [&rocket] { rocket.GetObject().SetActive(true); });
    showing = Utils::DelayedCall(ConstantsManager::ParticleConstants().rocketSpawnerShowRocketsDelay, show,
                                 LevelManager::LevelUniqueId, false);
  }
  rocket.FireParts(position, pieceType, Action<>(&rocket, [&rocket, showing] {
                     // A show timer that is still pending must end before the rocket is returned.
                     // Otherwise it could switch on an object that already lies in the pool or
                     // serves another shot.
                     MicroDelayedCall::Kill(showing);
                     PoolManager::ReturnToPool(rocket);
                   }));
}

}  // namespace Game::Common::BoardUtils
