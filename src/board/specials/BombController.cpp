/*
 * Sets off a bomb: it plays sound, haptics, shake and particles, then damages the cells it was
 * given step by step. The radius chooses the cells and the particle, and a table of delays spaces
 * the steps. When the last hit is done, a signal reports the destroyed cells.
 */
#include "board/specials/BombController.h"

#include "board/effects/camera/ScreenShaker.h"
#include "board/effects/particles/ParticleManager.h"
#include "board/grid/BoardScans.h"
#include "board/items/DamageType.h"
#include "board/specials/SpecialsUtils.h"
#include "board/specials/propeller/PropellerConfiguration.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/enums/AudioEnum.h"
#include "foundation/signals/SpecialPieceSignals.h"
#include "guidance/audio/AudioManager.h"
#include "guidance/audio/AudioSettings.h"
#include "guidance/haptics/HapticManager.h"

using namespace SpecialsUtils;

namespace {

constexpr float ExplosionDuration = 0.6f;

}  // namespace

int BombController::GetBombRadius() const {
  // A bomb carried by a propeller takes its radius from the combo's configuration, whatever the
  // remote setting says.
  if (IsTriggeredFromPropellerProjectile) return PropellerConfiguration::ComboWithBombConfigurationMeta.GetBombRadius();
  return RemoteConfigs::BombExplosionNerfActive ? 1 : 2;
}

BoardCellExplosionMetas BombController::GetBoardCellExplosionMetas(Vec2Int location) {
  return BoardUtils::GetBombBoardCellExplosionMetas(location, GetBombRadius());
}

void BombController::OnActivate(BoardCell& explodingBoardCell, const BoardCellExplosionMetas& boardCellExplosionMetas,
                                int turnId, int damageId) {
  BoardCell* cell = &explodingBoardCell;
  const Vec3 position = PositionOf(*cell);

  const bool isAtLevelEnd = Board().BoardState == BoardState::MissionCompletedPieceConversion;
  // The end of the level is ruled out here, so a bomb that goes off then takes the second branch
  // even in a level with double color blasters.
  if (cell->IsFiredFromColorBlasterOrLevelEnd && !isAtLevelEnd && IsDoubleColorBlasterLevel()) {
    AudioManager::PlayOnUniqueSource(Game::Audio::AudioEnum::Bomb, UniqueAudioSourceType::Bomb, 0.12f, 1);
    HapticManager::PlayEmphasisHaptic(0.64f, 0.42f, 2, 1);
  } else if (cell->IsFiredFromColorBlasterOrLevelEnd || isAtLevelEnd) {
    AudioManager::PlayOnUniqueSource(Game::Audio::AudioEnum::Bomb, UniqueAudioSourceType::Bomb);
    HapticManager::PlayEmphasisHaptic(0.3136f, 0.42f, 2, 1);
  } else {
    AudioManager::Play(Game::Audio::AudioEnum::Bomb);
    HapticManager::PlayEmphasisHaptic(0.5329f, 0.42f, 2, 1);
  }
  // Cleared once the branches above have read it, so that it applies to this explosion alone.
  cell->SetIsFiredFromColorBlasterOrLevelEnd(false);
  ShakeBoard(ScreenShaker::ScreenShakeLow);
  if (const auto blast = ParticleManager::GetBombParticle(GetBombRadius())) blast->Play(nullptr, position);
  CallLaterOrAtLevelEnd(ExplosionDuration, &ParticleManager::ReturnBombParticle);

  // Without cells there are no steps to run, so the bomb's own cell is freed and the board shifted
  // right away.
  if (boardCellExplosionMetas.empty()) {
    cell->FreeBoardCellForTurn(turnId);
    Board().Shift();
    return;
  }
  damageId = EnsureDamageId(damageId);
  const StepDelay delayOf =
      StepDelayFromTable(RemoteConfigs::BombExplosionNerfActive ? Timings().bombRadius1DamageDelayTimes
                                                                : Timings().bombRadius2DamageDelayTimes);
  // The position is captured by value, because the local variable may be gone when the delayed
  // steps are finished.
  const auto onAllHit = [position](const BoardCells& destroyed) {
    Signals::Get<SpecialPieceDestroyedCell>().Dispatch(static_cast<int>(PieceType::Bomb), position, destroyed);
  };
  HitStepByStep(explodingBoardCell, boardCellExplosionMetas, DamageType::SpecialPieceBomb, turnId, damageId, delayOf,
                Action<BoardCells>(cell, onAllHit));
}
