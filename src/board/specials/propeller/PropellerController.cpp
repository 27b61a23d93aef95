/*
 * Handles both ends of a propeller's flight. OnActivate launches the projectiles from the
 * propeller's cell and hits the cells around it, without waiting for the flight.
 * OperateProjectileTargetReached takes over at the target: it fires a carried rocket or bomb, or
 * adds neighbours to the hit, and passes the cells to OperateProjectileLandingDamaging. Both ends
 * occupy or release cells under the turn id and report destroyed cells as the work of a propeller.
 */
#include "board/specials/propeller/PropellerController.h"

#include "board/effects/camera/ScreenShaker.h"
#include "board/items/DamageType.h"
#include "board/pieces/Piece.h"
#include "board/specials/BoardCellExplosionMeta.h"
#include "board/specials/SpecialPieceManager.h"
#include "board/specials/SpecialsUtils.h"
#include "board/specials/propeller/PropellerConfiguration.h"
#include "board/specials/propeller/PropellerUtils.h"
#include "engine/data/EnumWords.h"
#include "foundation/enums/AudioEnum.h"
#include "foundation/signals/SpecialPieceSignals.h"
#include "guidance/audio/AudioManager.h"
#include "guidance/audio/AudioSettings.h"
#include "guidance/haptics/HapticManager.h"

using namespace SpecialsUtils;
using Game::Audio::AudioEnum;

namespace {

constexpr float TakeOffHitDelay = 0.1f;

void ReportDestroyedCells(const BoardCell& center, const BoardCells& destroyed) {
  Signals::Get<SpecialPieceDestroyedCell>().Dispatch(static_cast<int>(PieceType::Propeller), PositionOf(center),
                                                     destroyed);
}

}  // namespace

BoardCellExplosionMetas PropellerController::GetBoardCellExplosionMetas(Vec2Int location) {
  return PropellerUtils::GetNearByBoardCellExplosionMetas(location, true);
}

// Every type other than the two rockets maps to a bomb, so it is meant for types that carry
// something; FireCargo is called for those alone.
PieceType PropellerController::GetCorrespondingPieceTypeFromPropellerAnimationType(PropellerAnimationType type) {
  if (type == PropellerAnimationType::WithVerticalRocket) return PieceType::RocketVertical;
  return type == PropellerAnimationType::WithHorizontalRocket ? PieceType::RocketHorizontal : PieceType::Bomb;
}

void PropellerController::OnActivate(BoardCell& explodingBoardCell,
                                     const BoardCellExplosionMetas& boardCellExplosionMetas, int turnId, int damageId) {
  BoardCell& cell = explodingBoardCell;
  PropellerUtils::PlayPlaneExplosionFx(PositionOf(cell), PropellerConfiguration::PropellerTakeOffdamageNearbyOnStart);
  // A piece converted to an engaged rocket skips the lift-off and sends one projectile with the
  // given damage id. The normal path takes its count from the configuration, 1 or 3.
  if (cell.Piece() && cell.Piece()->IsConvertedToEngagedRocket)
    PropellerUtils::FireProjectileWithoutPropellerAnimator(PositionOf(cell), PropellerAnimationType::SinglePropeller,
                                                           true, turnId, damageId);
  else
    PropellerUtils::FireProjectiles(cell, PropellerAnimationType::SinglePropeller, false,
                                    PropellerConfiguration::SinglePropeller.ProjectileCount, turnId);

  HapticManager::PlayEmphasisHaptic(0.2704f, 0.42f, 1, 0);
  // The shared sound source is for propellers fired in bulk. The flag is cleared once used, so a
  // later propeller in this cell gets the normal sound; during the piece conversion after a
  // completed mission it is left set.
  if (cell.IsFiredFromColorBlasterOrLevelEnd && Board().BoardState != BoardState::MissionCompletedPieceConversion) {
    AudioManager::PlayOnUniqueSource(AudioEnum::PropellerComboRockets, UniqueAudioSourceType::PropellerComboRocket);
    cell.SetIsFiredFromColorBlasterOrLevelEnd(false);
  } else {
    AudioManager::Play(AudioEnum::PropellerFly);
  }

  // Without cells to hit there is no last hit to wait for, so the cell is finished at once and
  // without a delay.
  if (boardCellExplosionMetas.empty()) return FinishAllExplosionTween(cell, {}, turnId, 0);
  // The metas are captured by value because the callback runs after this method has returned.
  const auto finish = [&cell, boardCellExplosionMetas, turnId](const BoardCells& destroyed) {
    ReportDestroyedCells(cell, destroyed);
    FinishAllExplosionTween(cell, boardCellExplosionMetas, turnId, Timings().propellerDelayBeforeShift);
  };
  ScheduleHits(boardCellExplosionMetas, DamageType::SpecialPiecePropeller, turnId, EnsureDamageId(damageId),
               [](int) { return TakeOffHitDelay; }, {&cell, finish});
}

// A converted projectile counts as a single propeller whatever its type, so it carries nothing and
// may hit neighbours. A colour blaster type is accepted only when converted.
void PropellerController::OperateProjectileTargetReached(BoardCell& cell, PropellerAnimationType type, bool converted,
                                                         int turnId, int damageId) {
  using enum PropellerAnimationType;
  if (!converted && type == WithColorBlaster)
    return Log::Error("Unhandled Case in OperateProjectileTargetReached : {}", Engine::EnumName(type));

  // The target itself is in the list in every case, so it takes the propeller's own hit even when
  // a carried piece is fired there.
  BoardCellExplosionMetas metas{{cell, 0}};
  if (!converted && (type == WithVerticalRocket || type == WithHorizontalRocket || type == WithBomb)) {
    FireCargo(cell, type, turnId, damageId);
  } else {
    HapticManager::PlayEmphasisHaptic(0.2704f, 0.42f, 1, 0);
    if (PropellerUtils::GetProjectileEffectType(converted ? SinglePropeller : type, converted, false) ==
        ProjectileEffectType::Neighbour)
      for (const auto& neighbour : PropellerUtils::GetNearByBoardCellExplosionMetas(cell.Location(), false))
        metas.push_back(neighbour);
  }
  OperateProjectileLandingDamaging(cell, metas, turnId, damageId, converted || type == PropellerWithPropeller);
}

void PropellerController::FireCargo(BoardCell& cell, PropellerAnimationType type, int turnId, int damageId) {
  if (type != PropellerAnimationType::WithBomb &&
      PropellerConfiguration::ComboWithRocketConfiguration.ProjectileHitsCrossForRocket) {
    // A combo reserves its firing cell once and frees it twice. No piece merged here, so this
    // extra reservation balances the second release.
    cell.OccupyBoardCell(turnId);
    SpecialPieceManager::Activate(cell.Location(), Game::SpecialPiece::SpecialComboPieceType::RocketWithRocket, turnId,
                                  damageId);
  } else {
    SpecialPieceManager::Activate(GetCorrespondingPieceTypeFromPropellerAnimationType(type), cell.Location(), true,
                                  turnId, damageId);
  }
}

void PropellerController::OperateProjectileLandingDamaging(BoardCell& cell, const BoardCellExplosionMetas& metas,
                                                           int turnId, int damageId, bool isMultiplePropellerAction) {
  // Resolved once, before any hit, so the target and its neighbours are damaged under one id.
  damageId = EnsureDamageId(damageId);
  if (isMultiplePropellerAction)
    AudioManager::PlayOnUniqueSource(AudioEnum::PropellerBlueRocketHit, UniqueAudioSourceType::PropellerBlueRocketHit);
  else
    AudioManager::Play(AudioEnum::PropellerBlueRocketHit);
  ShakeBoard(ScreenShaker::ScreenShakeMedium);
  PropellerUtils::PlayPlaneExplosionFx(PositionOf(cell), metas.size() > 1);

  Board().Settling.BeginEffect();  // the projectile is gone, and the cells may be empty
  Board().Shift();
  // The cells are reserved under the turn before the second Shift, so the board takes the new
  // reservations into account until the release below.
  ControlPruneAndOccupyExplosionMetas(metas, turnId, damageId);
  Board().Shift();
  // Pairs with the reservation and the BeginEffect above: the cells are freed first, then the
  // effect ends, so the board is not reported as settled while they are still held.
  const auto release = [metas, turnId] {
    for (const BoardCellExplosionMeta& meta : metas) meta.BoardCell->FreeBoardCellForTurn(turnId);
    Board().Settling.EndEffect();
  };
  // The release waits for the last hit and then a short delay. It goes through the call that also
  // covers the level end, since a skipped release would leave the settling effect open.
  const auto onAllHit = [&cell, release](const BoardCells& destroyed) {
    ReportDestroyedCells(cell, destroyed);
    CallLaterOrAtLevelEnd(Timings().propellerDelayBeforeShift, &cell, release);
  };
  ScheduleHits(metas, DamageType::SpecialPiecePropeller, turnId, damageId, [](int) { return 0.0f; }, {&cell, onAllHit});
}
