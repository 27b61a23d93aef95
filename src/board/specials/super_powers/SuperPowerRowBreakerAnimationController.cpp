/*
 * Plays the row breaker. Fire reserves the row and hides the figure for a set wait, then Drive
 * shows it, sweeps it from left to right and schedules the hits. The particles stay off until
 * shortly after the sweep has begun, and go off again when the base reports the damage done.
 */
#include "board/specials/super_powers/SuperPowerRowBreakerAnimationController.h"

#include "board/effects/camera/ScreenShaker.h"
#include "board/grid/BoardGeometry.h"
#include "board/items/DamageType.h"
#include "board/specials/SpecialsUtils.h"
#include "engine/assets/RegisterComponent.h"
#include "foundation/constants/Constants.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/UIAnimationConstants.h"
#include "foundation/enums/AudioEnum.h"
#include "guidance/audio/AudioManager.h"

ENGINE_COMPONENT(SuperPowerRowBreakerAnimationController);

using namespace SpecialsUtils;

namespace {

constexpr float RowRunUp = 2;  // world units before the first cell
constexpr int RowRunOutCells = 9;
constexpr float RowLeadCells = 2.45f;
constexpr float RowParticleDelay = 0.05f;

}  // namespace

BoardCells SuperPowerRowBreakerAnimationController::GetAffectedBoardCells(int jIndex) {
  BoardCells cells = BoardUtils::AllBoardCells;
  std::erase_if(cells, [jIndex](const Ref<BoardCell>& cell) { return cell->Location().y != jIndex; });
  return cells;
}

void SuperPowerRowBreakerAnimationController::ChangeParticleSystemsEmissionState(bool state) {
  for (const auto& system : rowBreakerParticleSystems) system->emission.isOn = state;
  glowEffect->SetActive(state);
}

void SuperPowerRowBreakerAnimationController::Fire(int jIndex) {
  BeginUse(SuperPowerType::RowBreaker, GetAffectedBoardCells(jIndex));
  ChangeParticleSystemsEmissionState(false);
  rowBreakerSkeletonAnimation->SetOn(false);  // it is still on its button
  CallLater(ConstantsManager::UIAnimationConstants().rowBreakerWaitDelayForUISpine, this,
            [this, jIndex] { Drive(jIndex); });
}

void SuperPowerRowBreakerAnimationController::Drive(int jIndex) {
  // The use may have ended during the wait, for example with the level; a figure back in the pool
  // must not start driving.
  if (!IsInUse()) return;
  rowBreakerSkeletonAnimation->SetOn(true);
  rowBreakerSkeletonAnimation->ClearTracks();
  rowBreakerSkeletonAnimation->Play(rowBreakerAnimationReferenceAsset);
  AudioManager::Play(Game::Audio::AudioEnum::RowBreaker);
  ShakeBoard(ScreenShaker::RowBreakerScreenShake);

  const float delayPerCell = Timings().rowBreakerDamageDelayPerCell;
  const Vec3 start = BoardUtils::GetWorldPositionFromLocation({0, jIndex}) - Vec3(RowRunUp, 0);
  // With 8 columns the sweep is 8 + 9 = 17 cell widths long, so it runs on well past the last
  // cell.
  const float length =
      Game::Common::Constants::BoardCellSize.x * static_cast<float>(BoardUtils::GetColumnCount() + RowRunOutCells);
  Sweep(start, start + Vec3(length, 0), delayPerCell);
  // By then Sweep has moved the figure to the start of the row.
  CallLater(RowParticleDelay, this, [this] { ChangeParticleSystemsEmissionState(true); });

  BoardCells row;
  // A column too short for this row still gets its empty entry, so the index stays equal to x and
  // later hits keep their timing.
  for (int x = 0; x < BoardUtils::GetColumnCount(); ++x)
    row.emplace_back(BoardUtils::TryGetBoardCellFromLocation({x, jIndex}));
  HitLine(row, DamageType::SuperPowerRowBreaker, RowLeadCells, delayPerCell);
}
