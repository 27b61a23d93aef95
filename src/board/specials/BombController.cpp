#include "board/specials/BombController.h"

#include "board/effects/particles/ParticleManager.h"
#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardScans.h"
#include "board/level/LevelManager.h"
#include "board/play/BoardManager.h"
#include "board/specials/PropellerConfiguration.h"
#include "events/boosts/DoubleColorBlasterEventManager.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/ParticleConstants.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/signals/SpecialPieceSignals.h"
#include "guidance/audio/AudioManager.h"
#include "guidance/haptics/HapticManager.h"

namespace {

constexpr float ExplosionDuration = 0.6f;

}  // namespace

int BombController::GetBombRadius() const {
  if (IsTriggeredFromPropellerProjectile) return PropellerConfiguration::ComboWithBombConfigurationMeta.GetBombRadius();
  return RemoteConfigs::BombExplosionNerfActive ? 1 : 2;
}

BoardCellExplosionMetas BombController::GetBoardCellExplosionMetas(Vec2Int location) {
  return BoardUtils::GetBombBoardCellExplosionMetas(location, GetBombRadius());
}

void BombController::OnActivate(BoardCell& explodingBoardCell, const BoardCellExplosionMetas& boardCellExplosionMetas,
                                int damageId) {
  BoardCell* cell = &explodingBoardCell;
  BoardManager& board = *BoardManager::Instance();
  const Vec3 position = BoardUtils::GetWorldPositionFromLocation(cell->Location());

  const bool isAtLevelEnd = board.BoardState == BoardState::MissionCompletedPieceConversion;
  const auto& doubled = DoubleColorBlasterEventManager::Instance();
  if (cell->IsFiredFromColorBlasterOrLevelEnd && !isAtLevelEnd && doubled && doubled->HasLevelStartedWithActiveEvent) {
    AudioManager::PlayOnUniqueSource(Game::Audio::AudioEnum::Bomb, UniqueAudioSourceType::Bomb, 0.12f, 1);
    HapticManager::PlayEmphasisHaptic(0.64f, 0.42f, 2, 1);
  } else if (cell->IsFiredFromColorBlasterOrLevelEnd || isAtLevelEnd) {
    AudioManager::PlayOnUniqueSource(Game::Audio::AudioEnum::Bomb, UniqueAudioSourceType::Bomb);
    HapticManager::PlayEmphasisHaptic(0.3136f, 0.42f, 2, 1);
  } else {
    AudioManager::Play(Game::Audio::AudioEnum::Bomb);
    HapticManager::PlayEmphasisHaptic(0.5329f, 0.42f, 2, 1);
  }
  cell->SetIsFiredFromColorBlasterOrLevelEnd(false);
  ShakeBoard();
  if (const auto blast = ParticleManager::GetBombParticle(GetBombRadius())) blast->Play(nullptr, position);
  Game::Common::Utils::DelayedCall(ExplosionDuration, Action<>(&board, [] { ParticleManager::ReturnBombParticle(); }),
                                   LevelManager::LevelUniqueId);

  if (boardCellExplosionMetas.empty()) {
    cell->FreeBoardCell();
    board.Shift();
    return;
  }
  if (damageId == -1) damageId = ++Level::DamageID;
  const ParticleConstants& constants = ConstantsManager::ParticleConstants();
  const std::vector<float>& delays = RemoteConfigs::BombExplosionNerfActive ? constants.bombRadius1DamageDelayTimes
                                                                            : constants.bombRadius2DamageDelayTimes;
  // A bomb from a propeller may reach further than the table.
  const auto delayOf = [&delays](int ring) {
    return delays.empty() ? 0 : delays[std::min(static_cast<std::size_t>(ring), delays.size() - 1)];
  };
  const auto onAllHit = [position](const BoardCells& destroyed) {
    Signals::Get<SpecialPieceDestroyedCell>().Dispatch(static_cast<int>(PieceType::Bomb), position, destroyed);
  };
  HitStepByStep(explodingBoardCell, boardCellExplosionMetas, DamageType::SpecialPieceBomb, damageId, delayOf,
                Action<BoardCells>(cell, onAllHit));
}
