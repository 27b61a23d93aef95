/*
 * Flies a single projectile and hands the cell it reached to the caller. FirePropeller either
 * launches at once or first plays the lift-off, whose release point becomes the start of the
 * flight. The instance is pooled, so _isInPool guards the delayed steps: a launcher sent back
 * early neither launches nor reports.
 */
#include "board/specials/propeller/PropellerAnimationController.h"

#include "board/grid/BoardGeometry.h"
#include "board/pool/PoolManager.h"
#include "board/specials/SpecialsUtils.h"
#include "board/specials/propeller/PropellerProjectileController.h"
#include "board/specials/propeller/PropellerUtils.h"
#include "engine/assets/RegisterComponent.h"

ENGINE_COMPONENT(PropellerAnimationController);

using namespace SpecialsUtils;

namespace {
constexpr float ConversionParticleDuration = 5;
}

void PropellerAnimationController::FirePropeller(Vec2Int start, PropellerAnimationType type,
                                                 bool isEngagedRocketAlready, const Action<Ref<BoardCell>>& callback) {
  _propellerAnimationType = type;
  _isInPool = false;
  // An engaged rocket skips the explosion effect and the lift-off and flies straight from its
  // cell.
  if (isEngagedRocketAlready) return Launch(start, callback);

  PlayExplodeParticle(BoardUtils::GetWorldPositionFromLocation(start));
  const auto release = [this, callback](Vec2Int location) {
    // The launcher may have been returned to the pool during the lift-off; without this check it
    // would still send out a projectile.
    if (_isInPool) return;
    PlayPooledParticle(PoolManager::GetPropellerToRocketConversionParticleSystem(),
                       BoardUtils::GetWorldPositionFromLocation(location), ConversionParticleDuration);
    Launch(location, callback);
  };
  PropellerUtils::PlayPropellerAnimator(start, type, {this, release});
}

void PropellerAnimationController::PlayExplodeParticle(Vec3 position) {
  PropellerUtils::PlayPlaneExplosionFx(position, false);
}

void PropellerAnimationController::Launch(Vec2Int location, const Action<Ref<BoardCell>>& callback) {
  const auto onArrived = [this, callback](const Ref<BoardCell>& cell) {
    if (!_isInPool) callback(cell);
  };
  PoolManager::Get<PropellerProjectileController>().Fire(BoardUtils::GetWorldPositionFromLocation(location),
                                                         _propellerAnimationType, false,
                                                         ProjectileInitialStartDirection::Auto, {this, onArrived});
}

void PropellerAnimationController::OnSentBackToPool() {
  // The exchange returns the old flag, so a second return in a row does not ask for another
  // stabilization check.
  if (!std::exchange(_isInPool, true)) CheckStabilizationNextFrame();
}
