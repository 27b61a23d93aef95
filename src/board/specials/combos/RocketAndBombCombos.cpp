/*
 * Plays the three combos made of rockets and bombs. Each merges the link into the firing cell, and
 * its Blast then reserves the cells in combo->Metas, starts the effects, runs PreExplosionTween
 * and leaves the hits to HitAndFinish. The two combos with a bomb put a Charge step between merge
 * and blast, which shows a pooled visual and gives it back before the explosion. The combo is
 * passed along in the callbacks, so the steps share its metas, turn id and damage id.
 */
#include "board/specials/combos/RocketAndBombCombos.h"

#include "board/effects/camera/ScreenShaker.h"
#include "board/effects/particles/ParticleManager.h"
#include "board/effects/skeletons/ComboSpineController.h"
#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardLooks.h"
#include "board/grid/BoardScans.h"
#include "board/items/DamageType.h"
#include "board/pieces/Piece.h"
#include "board/pool/PoolManager.h"
#include "board/specials/SpecialPieceController.h"
#include "board/specials/SpecialsUtils.h"
#include "board/specials/combos/ComboVisuals.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/enums/AudioEnum.h"
#include "guidance/audio/AudioManager.h"
#include "guidance/haptics/HapticManager.h"

using namespace SpecialsUtils;
using Game::Audio::AudioEnum;

namespace {

constexpr float DoubleBombParticleDuration = 1;

// The active cells of the rows and then of the columns that lie within `halfWidth` of the centre.
BoardCellExplosionMetas GetCrossExplosionMetas(Vec2Int center, int halfWidth) {
  BoardCellExplosionMetas metas;
  const auto add = [&](int x, int y) {
    BoardCell* cell = BoardUtils::TryGetBoardCellFromLocation({x, y});
    // The larger of the two offsets is the distance, and the centre itself, at 0, is left out.
    // Direct neighbours get step 0. Around (4, 4) with halfWidth 1, cell (0, 5) has distance 4 and
    // step 3.
    const int distance = std::max(std::abs(x - center.x), std::abs(y - center.y));
    // Rows and columns overlap near the centre, and the list check keeps a cell from being added
    // twice. On a fully active 9 by 9 board with centre (4, 4) and halfWidth 1, 27 + 27 cells
    // share 9, which leaves 45, or 44 without the centre.
    if (cell && cell->IsActive() && distance > 0 &&
        !SpecialPieceController::HasBoardCellExplosionMetaListContainsBoardCell(metas, *cell))
      metas.push_back({cell, distance - 1});
  };
  for (int x = 0; x < BoardUtils::GetColumnCount(); ++x)
    for (int y = center.y - halfWidth; y <= center.y + halfWidth; ++y) add(x, y);
  for (int x = center.x - halfWidth; x <= center.x + halfWidth; ++x)
    for (int y = 0; y < BoardUtils::GetRowCount(); ++y) add(x, y);
  return metas;
}

// Sets both the hit area and the size of the particle. Blast picks its delay table by the same
// flag, so a changed radius needs a matching table there.
int DoubleBombRadius() { return RemoteConfigs::BombExplosionNerfActive ? 2 : 3; }

}  // namespace

BoardCellExplosionMetas RocketWithRocketController::GetBoardCellExplosionMetas(Vec2Int location) {
  return GetCrossExplosionMetas(location, 0);
}

void RocketWithRocketController::OnActivate(const ComboPtr& combo) {
  Merge(*combo, {DamageType::SpecialPieceRocketVertical}, {combo->Owner(), [combo] { Blast(combo, false); }});
  // With no other pieces there is nothing to merge, so the blast starts directly and is marked as
  // fired by a rocket spawner. This relies on Merge not calling back for an empty list, or Blast
  // would run twice.
  if (combo->OtherPiecesBoardCells.empty()) Blast(combo, true);
}

void RocketWithRocketController::Blast(const ComboPtr& combo, bool isFiredByRocketSpawner) {
  ControlPruneAndOccupyExplosionMetas(combo->Metas, combo->TurnId, combo->DamageId);
  // The flights start first: they keep the board from settling when every reserved cell is empty.
  for (const PieceType rocket : {PieceType::RocketHorizontal, PieceType::RocketVertical})
    BoardUtils::FireRocketAnimationParts(combo->Position(), rocket, isFiredByRocketSpawner);
  PreExplosionTween(*combo, true);
  HapticManager::PlayEmphasisHaptic(0.36f, 0.94f, 7, 1);
  AudioManager::Play(AudioEnum::Rocketv2);
  HitAndFinish(combo, DamageType::SpecialPieceRocketHorizontal, RocketStepDelay);
}

// Covers one row and one column to either side of the centre as well, the same lanes along which
// Blast sends its six rockets.
BoardCellExplosionMetas RocketWithBombController::GetBoardCellExplosionMetas(Vec2Int location) {
  return GetCrossExplosionMetas(location, 1);
}

// One vertical rocket anywhere in the combo is enough for the vertical animation. A cell without a
// piece counts as not vertical.
SpinePlayAnimationType RocketWithBombController::GetSpinePlayAnimationType(const BoardCell& explodingBoardCell,
                                                                           const BoardCells& otherPiecesBoardCells) {
  const auto isVertical = [](const BoardCell& cell) {
    return cell.Piece() && cell.Piece()->GetPieceType() == PieceType::RocketVertical;
  };
  bool hasVertical = isVertical(explodingBoardCell);
  for (const auto& cell : otherPiecesBoardCells) hasVertical = hasVertical || isVertical(*cell);
  return hasVertical ? SpinePlayAnimationType::RocketVerticalWithBomb
                     : SpinePlayAnimationType::RocketHorizontalWithBomb;
}

void RocketWithBombController::OnActivate(const ComboPtr& combo) {
  Merge(*combo, {.ShieldDamageType = DamageType::SpecialPieceRocketVertical, .OnPieceArrived = HideItem},
        {combo->Owner(), [combo] { Charge(combo); }});
}

void RocketWithBombController::Charge(const ComboPtr& combo) {
  HapticManager::PlayEmphasisHaptic(0.2704f, 0.42f, 1, 0);
  HideItem(*combo->ExplodingBoardCell);
  AudioManager::Play(AudioEnum::BombRocketCombo);

  // If the level ends first, the pools take either visual back themselves.
  Action<> returnVisual;
  // Each branch binds the object it took to the matching pool call, so the delayed step can give
  // it back without knowing which kind it was.
  if (Timings().useSpineForRocketWithBomb) {
    ComboSpineController& figure = PoolManager::GetComboSpineController(SpineAnimationType::ComboRocketWithBomb);
    figure.GetTransform().SetPosition(combo->Position());
    figure.Play(GetSpinePlayAnimationType(*combo->ExplodingBoardCell, combo->OtherPiecesBoardCells), {});
    returnVisual = {&figure, [&figure] { PoolManager::ReturnSpineControllerToPool(figure); }};
  } else {
    auto& visual = PoolManager::Get<RocketWithBombAnimController>();
    visual.GetTransform().SetPosition(combo->Position());
    returnVisual = {&visual, [&visual] { PoolManager::ReturnToPool(visual); }};
  }
  // The visual goes back before Blast, so the charging figure is gone when the explosion starts.
  CallLater(Timings().rocketWithBombAnimDuration, combo->Owner(), [combo, returnVisual] {
    returnVisual();
    Blast(combo);
  });
}

void RocketWithBombController::Blast(const ComboPtr& combo) {
  ControlPruneAndOccupyExplosionMetas(combo->Metas, combo->TurnId, combo->DamageId);
  AudioManager::Play(AudioEnum::Rocketv2);
  AudioManager::Play(AudioEnum::Bomb);
  PreExplosionTween(*combo, true);
  HapticManager::PlayEmphasisHaptic(0.36f, 0.94f, 7, 1);

  const auto fire = [center = combo->ExplodingBoardCell->Location()](Vec2Int offset, PieceType rocket) {
    BoardUtils::FireRocketAnimationParts(BoardUtils::GetWorldPositionFromLocation(center + offset), rocket, false);
  };
  // Around centre (4, 4) the horizontal rockets start at (4, 4), (4, 5) and (4, 3), the vertical
  // ones at (4, 4), (5, 4) and (3, 4).
  for (const int row : {0, 1, -1}) fire({0, row}, PieceType::RocketHorizontal);
  for (const int column : {0, 1, -1}) fire({column, 0}, PieceType::RocketVertical);
  HitAndFinish(combo, DamageType::SpecialPieceRocketVertical, RocketStepDelay);
}

BoardCellExplosionMetas BombWithBombController::GetBoardCellExplosionMetas(Vec2Int location) {
  return BoardUtils::GetBombBoardCellExplosionMetas(location, DoubleBombRadius());
}

void BombWithBombController::OnActivate(const ComboPtr& combo) {
  const auto onPieceArrived = [](BoardCell& cell) {
    HapticManager::PlayEmphasisHaptic(0.2704f, 0.42f, 1, 0);
    HideItem(cell);
  };
  Merge(*combo, {.ShieldDamageType = DamageType::SpecialPieceBomb, .OnPieceArrived = onPieceArrived},
        {combo->Owner(), [combo] { Charge(combo); }});
}

void BombWithBombController::Charge(const ComboPtr& combo) {
  ComboSpineController& figure = PoolManager::GetComboSpineController(SpineAnimationType::ComboBombWithBomb);
  figure.GetTransform().SetPosition(combo->Position());
  HideItem(*combo->ExplodingBoardCell);
  // The fuse sound starts as this lambda is created, because its capture is evaluated at once. The
  // kept id lets the end of the animation stop that very sound.
  const auto onCharged = [combo, &figure, fuseSound = StartSound(AudioEnum::BombFuse)] {
    StopSound(fuseSound);
    PoolManager::ReturnSpineControllerToPool(figure);
    Blast(combo);
  };
  figure.Play(SpinePlayAnimationType::BombWithBomb, {combo->Owner(), onCharged});
}

void BombWithBombController::Blast(const ComboPtr& combo) {
  ControlPruneAndOccupyExplosionMetas(combo->Metas, combo->TurnId, combo->DamageId);
  AudioManager::Play(AudioEnum::Bomb);
  PreExplosionTween(*combo, true);
  HapticManager::PlayEmphasisHaptic(0.64f, 0.42f, 2, 1);
  ShakeBoard(ScreenShaker::ScreenShakeMedium);
  // If no particle is obtained, the blast goes on without it.
  if (const auto blast = ParticleManager::GetBombParticle(DoubleBombRadius())) blast->Play(nullptr, combo->Position());
  // Also runs at the level's end, so the particle goes back even if the wait is cut short.
  CallLaterOrAtLevelEnd(DoubleBombParticleDuration, &ParticleManager::ReturnBombParticle);

  const auto& delays = RemoteConfigs::BombExplosionNerfActive ? Timings().bombRadius2DamageDelayTimes
                                                              : Timings().bombRadius3DamageDelayTimes;
  HitAndFinish(combo, DamageType::SpecialPieceBomb, StepDelayFromTable(delays), PieceType::Bomb);
}
