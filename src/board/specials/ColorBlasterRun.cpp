// The targeting loop of a colour blaster, and the steps around it that single blasters and combos share.
#include "board/effects/camera/ScreenShaker.h"
#include "board/effects/particles/ParticleManager.h"
#include "board/effects/skeletons/ColorBlasterSpineController.h"
#include "board/effects/skeletons/SpineTypes.h"
#include "board/grid/BoardCell.h"
#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardLooks.h"
#include "board/grid/LinkRules.h"
#include "board/items/DamageType.h"
#include "board/level/LevelManager.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "board/pool/PoolManager.h"
#include "board/specials/ColorBlasterTargetAnimParams.h"
#include "board/specials/ColorBlasterUtils.h"
#include "board/specials/SpecialsUtils.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/constants/ParticleConstants.h"
#include "foundation/enums/AudioEnum.h"
#include "foundation/signals/SpecialPieceSignals.h"
#include "guidance/audio/AudioManager.h"
#include "guidance/haptics/HapticManager.h"

using namespace SpecialsUtils;

namespace {

constexpr float SwitchParticleDuration = 2;

using Params = std::shared_ptr<ColorBlasterTargetAnimParams>;

// A hit that does not reach the neighbours would never release them, so they must not be reserved.
bool ReachesNeighbours(const BoardCell& cell, int damageId) {
  return cell.Piece() && cell.Piece()->CurrentHealth > 0 && !cell.HasAnyHidingShield() &&
         cell.CanTakeDamage(DamageType::SpecialPieceColorBlaster, damageId, false);
}

}  // namespace

// Takes the figure from the pool; whoever calls this has to give it back through ReturnVisual.
ColorBlasterSpineController& ColorBlasterUtils::ShowVisual(Vec3 position) {
  ColorBlasterSpineController& visual = PoolManager::ColorBlasterSpineController(SpineAnimationType::ColorBlaster);
  visual.GetTransform().SetPosition(position);
  return visual;
}

void ColorBlasterUtils::ReturnVisual(ColorBlasterSpineController& visual, float delay) {
  const Action<> giveBack(&visual, [&visual] {
    // An inactive figure is left alone, so one that has already gone back is not returned twice.
    if (visual.GetObject().IsActive()) PoolManager::ReturnSpineControllerToPool(visual);
  });
  if (Board().IsSkipActionTaken) return giveBack();
  CallLaterOrAtLevelEnd(delay, giveBack);
}

void ColorBlasterUtils::ShowExplosionWithoutTargets(Vec3 position, float duration) {
  ColorBlasterSpineController& visual = ShowVisual(position);
  visual.PlayFinalExplosion(true, true);
  ReturnVisual(visual, duration);
}

void ColorBlasterUtils::PrepareRun(ColorBlasterTargetAnimParams& params, SpinePlayAnimationType startClip) {
  params.startSoundId = StartSound(Game::Audio::AudioEnum::ColorBlasterStart);
  params.humSoundId = StartSound(Game::Audio::AudioEnum::ColorBlasterBg);
  params.colorBlasterSpineController = ShowVisual(params.colorBlasterPos);
  params.colorBlasterSpineController->PlayAnimation(nullptr, startClip);

  BoardCell& first =
      *GetAffectedBoardCell(params.basicPieceType, params.damageId, params.isSpecialPieceComboColorBlaster);
  Aim(first, params);
  // Step works on the last entry of this list, so it needs one before the loop starts.
  params.boardCellsToExplode.emplace_back(first);
  // The first beam waits longer by cbParticleTriggerDelay; Step takes that extra off again once
  // the beam is out.
  params.animationDelayPerPiece = Timings().cbMaxFireDelayPerPiece + Timings().cbParticleTriggerDelay;
}

void ColorBlasterUtils::MarkTarget(ColorBlasterTargetAnimParams& params, const BoardCell& boardCell,
                                   PieceType blasterType) {
  // The cell may have been emptied while the beam was on its way.
  if (!boardCell.Cell) return;
  HapticManager::PlayEmphasisHaptic(0.16f, 0.5f, 1, 0);
  // The particle is looked up by blaster kind and may serve several runs, so the emission id is
  // kept to let StopMarks end only the marks of this run.
  if (const auto mark = ParticleManager::GetPieceColorBlasterParticle(blasterType))
    params.markEmissions.emplace_back(blasterType, mark->Play(&boardCell.Cell->GetTransform(), {}));
}

void ColorBlasterUtils::StopMarks(ColorBlasterTargetAnimParams& params) {
  // The exchange empties the list first, so a second call finds nothing to stop.
  for (const auto& [type, emission] : std::exchange(params.markEmissions, {}))
    ParticleManager::GetPieceColorBlasterParticle(type)->Stop(emission, true);
}

// Hits all targets and runs onAllHit once, when the last one has reported back. The list must not
// be empty, because then no hit would ever trigger onAllHit.
void ColorBlasterUtils::HitTargets(const BoardCells& targets, PieceType color, int turnId, int damageId,
                                   const Action<>& onAllHit) {
  HapticManager::PlayEmphasisHaptic(0.2704f, 0.42f, 1, 0);
  ShakeBoard(ScreenShaker::ScreenShakeLow);
  Board().Nearby.ChangeLatestLinkNearbyDamageType(color);
  // Shared by the hit callbacks, which can outlive this call. With three targets it goes 3, 2, 1,
  // 0, and only the callback that reaches 0 continues.
  const auto pending = std::make_shared<std::size_t>(targets.size());
  for (const auto& cell : targets) {
    // Judged before the hit, which may change the health and shields that the test reads.
    if (ReachesNeighbours(*cell, damageId))
      Board().Nearby.FindAndOccupyBoardCellsTakingNearbyDamage(cell->Location(), turnId, false);
    const auto onHit = [pending, onAllHit, color, cell] {
      // Undoes the mark that Aim set.
      cell->SetIsTargetedFromColorBlaster(false);
      if (--*pending > 0) return;
      Board().Nearby.ChangeLatestLinkNearbyDamageType(color);  // another blaster may have changed it
      onAllHit();
    };
    cell->Hit(DamageType::SpecialPieceColorBlaster, turnId, damageId, Action<bool>(cell.Get(), onHit));
  }
}

// Reads the basic colour or the blaster kind depending on the config, so both must be up to date
// before it is called.
SpinePlayAnimationType ColorBlasterUtils::StartClipOf(const ColorBlasterTargetAnimParams& params) {
  return RemoteConfigs::RainbowBlasterIsActive
             ? BoardUtils::GetColorBlasterSpinePlayAnimationTypeFromBasicPiece(params.basicPieceType)
             : BoardUtils::GetColorBlasterSpinePlayAnimationType(params.colorBlasterPieceType);
}

// One round of the loop: it renews the closing call and schedules Step, which comes back here as
// long as it finds another target.
void ColorBlasterUtils::TargetPiecesAndPlayAnimation(const Params& params) {
  const ParticleConstants& constants = Timings();
  if (params->onCompleteMust) {
    // Each closing call remembers its number. If calls 1 and 2 are pending, call 1 finds the count
    // at 2 and does nothing, and call 2 closes the run. If the steps stop coming, the latest call
    // still fires.
    const auto close = [params, call = ++params->closingCallCount] {
      if (call == params->closingCallCount) params->onCompleteMust();
    };
    // Covers the wait before the beam, its flight and the pause after it, so that the run is not
    // closed while this round's beam is still flying.
    CallLater(constants.cbParticleMoveDuration + params->animationDelayPerPiece + constants.cbVisualDisappearDelay,
              &Board(), close);
  }
  CallLater(params->animationDelayPerPiece, &Board(), [params] { Step(params); });
}

// Reserves a cell as a target. It must hold a piece, whose state is changed without a test.
void ColorBlasterUtils::Aim(BoardCell& boardCell, const ColorBlasterTargetAnimParams& params) {
  const bool merges =
      params.switchDoubleColorBlasterConvertedPiecesToMergingState && params.isDoubleColorBlasterTriggered;
  boardCell.Piece()->UpdatePieceState(merges ? PieceState::Merging : PieceState::Exploding);
  boardCell.OccupyBoardCell(params.turnId);
  boardCell.SetIsTargetedFromColorBlaster(true);
  if (params.isSpecialPieceComboColorBlaster) boardCell.SetIsBoardCellInComboFireAction(true);
}

// Fires at the last cell in the list and then reserves the next, so the list stays one target
// ahead of the beams. With targets A, B and C, the first step fires at A and reserves B, the
// second fires at B and reserves C, and the third fires at C, finds nothing more and switches
// colour or ends.
void ColorBlasterUtils::Step(const Params& params) {
  const Ref<BoardCell> next = params->boardCellsToExplode.back();
  // The piece may have been destroyed during the wait. Its cell then gets no beam but stays in the
  // list, so HitTargets still hits it and clears its mark.
  const bool isStillThere = next->Piece() && next->Piece()->CurrentHealth >= 1;
  if (isStillThere) SendBeam(params, next);

  // Searched anew in every step instead of working through a list fixed at the start, so the
  // choice follows the board as it is now.
  BoardCell* further =
      GetAffectedBoardCell(params->basicPieceType, params->damageId, params->isSpecialPieceComboColorBlaster);
  if (!further) {
    if (!SwitchColor(params)) End(params);
    return;
  }
  Aim(*further, *params);
  params->boardCellsToExplode.emplace_back(further);
  const ParticleConstants& constants = Timings();
  float& delay = params->animationDelayPerPiece;
  // SendBeam has already read isFirst, so it can be cleared here.
  if (isStillThere && std::exchange(params->isFirst, false)) delay -= constants.cbParticleTriggerDelay;
  // For example, with a maximum of 0.2, a trigger delay of 0.5 and a multiplier of 0.9, the first
  // wait is 0.7; taking off 0.5 leaves 0.2, and the next waits are 0.18 and 0.162, down to the
  // minimum.
  delay = std::clamp(delay * constants.cbFireDelayReductionPerPieceMultiplier, constants.cbMinFireDelayPerPiece,
                     constants.cbMaxFireDelayPerPiece);
  TargetPiecesAndPlayAnimation(params);
}

void ColorBlasterUtils::SendBeam(const Params& params, const Ref<BoardCell>& cell) {
  Signals::Get<ColorBlasterHitCountIncreased>().Dispatch(params->colorBlasterID, 1, params->isFirst,
                                                         params->colorBlasterPos);
  // The blaster kind is copied at firing time, because SwitchColor can change it in the parameters
  // while the beam is in flight.
  const auto onReached = [params, cell, type = params->colorBlasterPieceType] {
    if (cell)
      params->callBackWhenParticleReached(
          cell, type,
          params->isDoubleColorBlasterTriggered && params->switchDoubleColorBlasterConvertedPiecesToMergingState);
  };
  BoardUtils::FireColorBlasterParticleToTarget(params->colorBlasterPieceType, params->colorBlasterPos,
                                               BoardUtils::GetWorldPositionFromLocation(cell->Location()),
                                               Action<>(BoardManager::Instance().Get(), onReached));
}

// Returns whether the run continues with a second colour.
bool ColorBlasterUtils::SwitchColor(const Params& params) {
  // A run switches once at most. Any false from this method makes Step end the run.
  if (!IsDoubleColorBlasterLevel() || params->isDoubleColorBlasterTriggered) return false;
  const std::optional<PieceType> color = GetRandomAnotherPieceType(params->basicPieceType);
  if (!color) return false;
  // The second colour gets a damage id of its own, and the search below already needs it.
  params->damageId = ++Level::DamageID;
  BoardCell* target = GetAffectedBoardCell(*color, params->damageId, params->isSpecialPieceComboColorBlaster);
  if (!target) return false;

  const PieceType blaster = BoardUtils::GetColorBlastOfGivenPieceType(*color);
  PlayPooledParticle(PoolManager::GetDoubleColorBlasterSwitchParticle(blaster), params->colorBlasterPos,
                     SwitchParticleDuration);
  params->colorBlasterSpineController->StopInitialParticle();
  // Set before Aim, which reads it to choose between merging and exploding.
  params->isDoubleColorBlasterTriggered = true;
  Aim(*target, *params);
  // Outdates the pending closing call, which could otherwise close the run during the pause. The
  // loop schedules a new one when it resumes.
  ++params->closingCallCount;

  // The target is reserved at once, but colour, kind and list change only after the pause, just
  // before the loop needs them.
  CallLater(Timings().delayBetweenColorSwitch, &Board(), [params, color, blaster, cell = Ref<BoardCell>(target)] {
    params->basicPieceType = *color;
    params->colorBlasterPieceType = blaster;
    params->firstConvertedBoardCellForDoubleColorBlaster = cell;
    params->boardCellsToExplode.push_back(cell);
    // StartClipOf reads the two fields assigned above, so they have to come first.
    params->colorBlasterSpineController->UpdateColorBlasterParticle(StartClipOf(*params));
    params->colorBlasterSpineController->UpdateSkin(GetColorBlasterSkinForBasicPieceType(*color));
    params->isFirst = false;
    params->damageIdForDoubleColorBlaster = params->damageId;
    // The delay is not reset, so the second colour carries on at the pace the first one had
    // reached.
    TargetPiecesAndPlayAnimation(params);
  });
  return true;
}

// Waits until the last beam has landed. The callback before completion is optional, but onComplete
// is called without a test and must be set.
void ColorBlasterUtils::End(const Params& params) {
  const float landed = Timings().cbParticleMoveDuration + params->comboCbFireDelayPerPiece;
  if (params->callBackBeforeOnComplete) CallLater(landed, &Board(), [params] { params->callBackBeforeOnComplete(); });
  CallLater(landed + Timings().cbVisualDisappearDelay, &Board(), [params] {
    params->onComplete(params->isDoubleColorBlasterTriggered, params->firstConvertedBoardCellForDoubleColorBlaster);
  });
}
