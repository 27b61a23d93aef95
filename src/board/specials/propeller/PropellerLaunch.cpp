// How propeller projectiles are launched.
#include "board/grid/BoardGeometry.h"
#include "board/level/LevelManager.h"
#include "board/link/NearbyDamage.h"
#include "board/pieces/Piece.h"
#include "board/pool/PoolManager.h"
#include "board/specials/SpecialPieceManager.h"
#include "board/specials/SpecialsUtils.h"
#include "board/specials/propeller/PropellerAnimationType.h"
#include "board/specials/propeller/PropellerAnimatorController.h"
#include "board/specials/propeller/PropellerConfiguration.h"
#include "board/specials/propeller/PropellerProjectileController.h"
#include "board/specials/propeller/PropellerUtils.h"

using namespace SpecialsUtils;

namespace {

constexpr float PlaneExplosionDuration = 3;
constexpr float SideProjectileOffset = 0.3f;

// The caller has registered the turn.
void LaunchProjectile(Vec3 start, ProjectileInitialStartDirection direction, PropellerAnimationType type,
                      bool converted, int turnId, int damageId) {
  // Everything is captured by value because this runs at the end of the flight, long after the
  // launch has returned. The landing is handled while the turn is still registered; only then is
  // the turn released and the board asked to shift.
  const auto onArrived = [=](const Ref<BoardCell>& cell) {
    SpecialPieceManager::OperateProjectileTargetReached(*cell, type, converted, turnId, damageId);
    Board().RemoveTurnId(turnId);
    Board().Shift();
  };
  PoolManager::Get<PropellerProjectileController>().Fire(start, type, converted, direction, {&Board(), onArrived});
}

}  // namespace

void PropellerUtils::FireProjectiles(BoardCell& explodingBoardCell, PropellerAnimationType type, bool converted,
                                     int projectileCount, int turnId) {
  // One registration per projectile is made before the animator starts, since the launches come
  // later. Each landing removes one, so three projectiles add three and take away three.
  for (int i = 0; i < projectileCount; ++i) Board().AddTurnId(turnId);
  const auto release = [=](Vec2Int location) {
    using enum ProjectileInitialStartDirection;
    const Vec3 position = BoardUtils::GetWorldPositionFromLocation(location);
    for (int i = 0; i < projectileCount; ++i) {
      // A single projectile goes up. Of three, the first goes left from 0.3 units to the left, the
      // second straight up and the third right from 0.3 to the right; a pair would be left and up.
      const auto direction = projectileCount < 2 ? Up : i == 0 ? Left : i == 2 ? Right : Up;
      const float offset = direction == Left ? -SideProjectileOffset : direction == Right ? SideProjectileOffset : 0;
      // The id is raised for each projectile, so the hits of one salvo carry different damage ids.
      LaunchProjectile(position + Vec3(offset, 0), direction, type, converted, turnId, ++Level::DamageID);
    }
  };
  PlayPropellerAnimator(explodingBoardCell.Location(), type, {&explodingBoardCell, release});
}

void PropellerUtils::FireProjectileWithoutPropellerAnimator(Vec3 start, PropellerAnimationType type, bool converted,
                                                            int turnId, int damageId) {
  // LaunchProjectile counts on this registration, which its landing callback removes.
  Board().AddTurnId(turnId);
  LaunchProjectile(start, ProjectileInitialStartDirection::Auto, type, converted, turnId, damageId);
}

void PropellerUtils::PlayPropellerAnimator(Vec2Int start, PropellerAnimationType type,
                                           const Action<Vec2Int>& callback) {
  auto& animator = PoolManager::Get<PropellerAnimatorController>();
  animator.GetTransform().SetPosition(BoardUtils::GetWorldPositionFromLocation(start));
  // The release point is two rows up and two columns towards the wider side: from (5, 1) it is (3,
  // 3), from (2, 1) it is (4, 3).
  const bool goesLeft = start.x > 2;
  // The callback is copied, as the parameter may be gone when the animation ends. The animator
  // goes back to its pool only after the projectiles have been released.
  const auto onLifted = [&animator, callback, release = start + Vec2Int(goesLeft ? -2 : 2, 2)] {
    callback(release);
    PoolManager::ReturnToPool(animator);
  };
  animator.cargo->Show(type);
  animator.Play(goesLeft, {&animator, onLifted});
}

BoardCellExplosionMetas PropellerUtils::GetNearByBoardCellExplosionMetas(Vec2Int location, bool checkTakeOffCondition) {
  // With the check on, the location must hold a cell, because the result is dereferenced at once.
  // An empty cell falls under the plain take-off setting, and an empty result means that no
  // neighbour is hit.
  if (checkTakeOffCondition) {
    const Piece* piece = BoardUtils::TryGetBoardCellFromLocation(location, true)->Piece();
    const bool damagesNeighbours =
        piece && piece->IsConvertedToEngagedRocket
            ? PropellerConfiguration::ComboWithColorBlasterConfigurationMeta.ConvertedProjectileDamageNearbyOnStart
            : PropellerConfiguration::PropellerTakeOffdamageNearbyOnStart;
    if (!damagesNeighbours) return {};
  }
  BoardCellExplosionMetas metas;
  for (const auto& cell : NearbyDamage::GetNearbyBoardCells(location)) metas.push_back({cell, 0});
  return metas;
}

void PropellerUtils::PlayPlaneExplosionFx(Vec3 position, bool hitsNearby) {
  PlayPooledParticle(PoolManager::GetPlaneExplosionParticle(hitsNearby), position, PlaneExplosionDuration);
}
