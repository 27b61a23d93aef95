/*
 * Runs the combos in which a propeller takes part. Activate marks the firing piece, lets the base
 * reserve the cells and passes the animation type on; after the merge, TakeOff launches the
 * projectiles, makes the first release and schedules the hits around the firing cell. A carried
 * rocket or bomb uses a configured number of projectiles. Two propellers launch either a fixed
 * number or, after a spinning figure, a wave sized by the board. The wave holds the turn id and
 * the settling effect from before the figure plays until its last launch.
 */
#include "board/specials/combos/SpecialComboPropellerPieceController.h"

#include "board/effects/skeletons/ComboSpineController.h"
#include "board/effects/skeletons/SpineTypes.h"
#include "board/grid/BoardGeometry.h"
#include "board/items/DamageType.h"
#include "board/pieces/Piece.h"
#include "board/pool/PoolManager.h"
#include "board/specials/SpecialsUtils.h"
#include "board/specials/propeller/PropellerConfiguration.h"
#include "board/specials/propeller/PropellerUtils.h"
#include "engine/base/Random.h"
#include "engine/data/EnumWords.h"
#include "foundation/constants/Constants.h"
#include "foundation/enums/AudioEnum.h"
#include "guidance/audio/AudioManager.h"
#include "guidance/haptics/HapticManager.h"

using namespace SpecialsUtils;

namespace {

// Applies to the fixed-count launch of two propellers; with the wave or a carried piece the
// take-off hits get a delay of 0.
constexpr float TakeOffHitDelayWithoutWave = 0.1f;

// The projectiles enter from the left and the right in turn. Each takes a damage id of its own when it lands.
void LaunchPropellerWave(BoardCell& owner, int turnId) {
  // The cast drops the fraction: a multiplier of 0.25 on 63 active cells gives 15.75 and so 15
  // projectiles.
  const int count =
      static_cast<int>(PropellerConfiguration::ComboWithPropellerConfigurationMeta.PropellerPropellerFireMultiplier *
                       static_cast<float>(BoardUtils::GetActiveBoardCellCount()));
  // Undoes the AddTurnId and BeginEffect made in PropellerWithPropeller, so it has to run exactly
  // once on each path, also when the count is 0 and nothing is launched.
  const auto endWave = [turnId] {
    Board().RemoveTurnId(turnId);
    Board().Settling.EndEffect();
  };
  if (count <= 0) return endWave();

  const float cellWidth = Game::Common::Constants::BoardCellSize.x;
  const auto columns = static_cast<float>(BoardUtils::GetColumnCount());
  Engine::RandomSource& random = Engine::Random();
  for (int i = 0; i < count; ++i) {
    // Start points lie one to three cell widths outside the board. On nine columns the right side
    // ranges from 10 to 12 cell widths, and even indexes start on the left.
    const Vec3 left{-cellWidth * random.Range(1.0f, 3.0f), random.Range(5.0f, 7.0f)};
    const Vec3 right{cellWidth * (random.Range(1.0f, 3.0f) + columns), random.Range(5.0f, 7.0f)};
    // The last launch comes before endWave, so the hold on the turn is not dropped while a
    // projectile is still to be fired.
    const auto launch = [start = i % 2 == 0 ? left : right, turnId, endWave, isLast = i + 1 == count] {
      PropellerUtils::FireProjectileWithoutPropellerAnimator(start, PropellerAnimationType::PropellerWithPropeller,
                                                             false, turnId, -1);
      if (isLast) endWave();
    };
    // Launches are spaced evenly: the first has delay 0, and with 15 projectiles the last waits 14
    // times the configured delay.
    CallLater(static_cast<float>(i) * Timings().propellerPropellerComboFireDelay, &owner, launch);
  }
}

}  // namespace

void SpecialComboPropellerPieceController::Activate(Vec2Int location, const Pieces& otherPieces,
                                                    PropellerAnimationType propellerAnimationType, int turnId,
                                                    int damageId) {
  // Prepare marks just the other pieces as merging. The firing piece needs the same state here,
  // because HideMergedFiringPiece leaves a piece visible unless it is merging or linking.
  BoardUtils::TryGetBoardCellFromLocation(location, true)->Piece()->UpdatePieceState(PieceState::Merging);
  OnActivate(Prepare(location, otherPieces, turnId, damageId), propellerAnimationType);
}

BoardCellExplosionMetas PropellerWithOtherSpecialPieceController::GetBoardCellExplosionMetas(Vec2Int location) {
  return PropellerUtils::GetNearByBoardCellExplosionMetas(location, true);
}

void PropellerWithOtherSpecialPieceController::OnActivate(const ComboPtr& combo,
                                                          PropellerAnimationType propellerAnimationType) {
  if (propellerAnimationType == PropellerAnimationType::PropellerWithPropeller)
    Board().SetShouldWaitStabilizationAfterSpecialPieceAction(true);
  // TakeOff is reached through the arrival of the last merging piece, so this combo needs at least
  // one other piece.
  Merge(*combo, {DamageType::SpecialPiecePropeller},
        {combo->Owner(), [combo, propellerAnimationType] { TakeOff(combo, propellerAnimationType); }});
}

void PropellerWithOtherSpecialPieceController::TakeOff(const ComboPtr& combo, PropellerAnimationType type) {
  BoardCell& cell = *combo->ExplodingBoardCell;
  const int turnId = combo->TurnId;
  ControlPruneAndOccupyExplosionMetas(combo->Metas, turnId, combo->DamageId);
  // The launch registers the turn, so it comes before the pre-explosion, which may release the turn's last cell.
  float hitDelay = 0;
  if (type == PropellerAnimationType::PropellerWithPropeller)
    hitDelay = PropellerWithPropeller(cell, turnId);
  else
    PropellerWithOthers(cell, type, turnId);
  PreExplosionTween(*combo, true);
  HapticManager::PlayEmphasisHaptic(0.2704f, 0.42f, 1, 0);
  AudioManager::Play(Game::Audio::AudioEnum::PropellerFly);
  PropellerUtils::PlayPlaneExplosionFx(combo->Position(), combo->Metas.size() > 1);
  // The lambda holds the combo, so its metas and ids outlive this method, while the cell owns the
  // delayed call.
  CallLater(hitDelay, &cell, [combo] {
    HitAndFinish(
        combo, DamageType::SpecialPiecePropeller, [](int) { return 0.0f; }, PieceType::Propeller);
  });
}

// The carried piece decides the count. A type that is neither rocket nor bomb is logged and still
// fires one projectile.
void PropellerWithOtherSpecialPieceController::PropellerWithOthers(BoardCell& explodingBoardCell,
                                                                   PropellerAnimationType type, int turnId) {
  int count = 1;
  if (type == PropellerAnimationType::WithVerticalRocket || type == PropellerAnimationType::WithHorizontalRocket)
    count = PropellerConfiguration::ComboWithRocketConfiguration.ProjectileCount;
  else if (type == PropellerAnimationType::WithBomb)
    count = PropellerConfiguration::ComboWithBombConfigurationMeta.ProjectileCount;
  else
    Log::Error("Unhandled case at PropellerWithOthers for : {}", Engine::EnumName(type));
  PropellerUtils::FireProjectiles(explodingBoardCell, type, false, count, turnId);
}

float PropellerWithOtherSpecialPieceController::PropellerWithPropeller(BoardCell& explodingBoardCell, int turnId) {
  const auto& configuration = PropellerConfiguration::ComboWithPropellerConfigurationMeta;
  // With the weak preset the wave can be switched off. The projectiles then leave at once from the
  // cell, and no turn or effect hold is taken, since there is no later launch to wait for.
  if (!configuration.PlayDefaultAnimation) {
    PropellerUtils::FireProjectiles(explodingBoardCell, PropellerAnimationType::PropellerWithPropeller, false,
                                    configuration.GeneratedProjectileCount, turnId);
    return TakeOffHitDelayWithoutWave;
  }

  // Both are held until the last launch: between the animation and the launches nothing else may be in the air.
  Board().AddTurnId(turnId);
  Board().Settling.BeginEffect();
  ComboSpineController& figure = PoolManager::GetComboSpineController(SpineAnimationType::ComboPropellerWithPropeller);
  figure.GetTransform().SetPosition(PositionOf(explodingBoardCell));
  figure.SetTimeScale(1);
  const Vec2Int at = explodingBoardCell.Location();
  // Picks the turning direction by cell: (6, 3) and (0, 7) count as near the top right and play
  // counter-clockwise, while (5, 6) plays clockwise.
  const bool isNearTopRight = (at.x >= 6 && at.y >= 3) || at.y >= 7;
  // The figure goes back to the pool before the wave starts, and it must not be used after that,
  // as the pool may hand it out again.
  const auto onSpunUp = [&figure, &explodingBoardCell, turnId] {
    PoolManager::ReturnSpineControllerToPool(figure);
    LaunchPropellerWave(explodingBoardCell, turnId);
  };
  figure.Play(isNearTopRight ? SpinePlayAnimationType::PropellerCcw : SpinePlayAnimationType::PropellerCw,
              {&explodingBoardCell, onSpunUp});
  return 0;
}
