// How a blaster goes from target to target.
#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardLooks.h"
#include "board/grid/LinkRules.h"
#include "board/level/LevelManager.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "board/pool/PoolManager.h"
#include "board/specials/ColorBlasterUtils.h"
#include "events/boosts/DoubleColorBlasterEventManager.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/ParticleConstants.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/signals/SpecialPieceSignals.h"

namespace {

constexpr float SwitchParticleDuration = 2;

using Params = std::shared_ptr<ColorBlasterTargetAnimParams>;

const ParticleConstants& Constants() { return ConstantsManager::ParticleConstants(); }

// Ends with the level.
template <class F>
int Later(float delay, F step) {
  return Game::Common::Utils::DelayedCall(delay, Action<>(BoardManager::Instance().Get(), step),
                                          LevelManager::LevelUniqueId, false);
}

}  // namespace

SpinePlayAnimationType ColorBlasterUtils::StartClipOf(const ColorBlasterTargetAnimParams& params) {
  return RemoteConfigs::RainbowBlasterIsActive
             ? BoardUtils::GetColorBlasterSpinePlayAnimationTypeFromBasicPiece(params.basicPieceType)
             : BoardUtils::GetColorBlasterSpinePlayAnimationType(params.colorBlasterPieceType);
}

void ColorBlasterUtils::TargetPiecesAndPlayAnimation(const Params& params) {
  const ParticleConstants& constants = Constants();
  if (params->onCompleteMust) {
    MicroDelayedCall::Kill(params->closingCallId);
    params->closingCallId =
        Later(constants.cbParticleMoveDuration + params->animationDelayPerPiece + constants.cbVisualDisappearDelay,
              [params] { params->onCompleteMust(); });
  }
  Later(params->animationDelayPerPiece, [params] { Step(params); });
}

void ColorBlasterUtils::Aim(BoardCell& boardCell, const ColorBlasterTargetAnimParams& params) {
  const bool merges =
      params.switchDoubleColorBlasterConvertedPiecesToMergingState && params.isDoubleColorBlasterTriggered;
  boardCell.Piece()->UpdatePieceState(merges ? PieceState::Merging : PieceState::Exploding);
  boardCell.OccupyBoardCell(params.turnId);
  boardCell.SetIsTargetedFromColorBlaster(true);
  if (params.isSpecialPieceComboColorBlaster) boardCell.SetIsBoardCellInComboFireAction(true);
}

void ColorBlasterUtils::Step(const Params& params) {
  const Ref<BoardCell> next = params->boardCellsToExplode.back();
  const bool isStillThere = next->Piece() && next->Piece()->CurrentHealth >= 1;
  if (isStillThere) SendBeam(params, next);

  BoardCell* further =
      GetAffectedBoardCell(params->basicPieceType, params->damageId, params->isSpecialPieceComboColorBlaster);
  if (!further) {
    if (!SwitchColor(params)) End(params);
    return;
  }
  Aim(*further, *params);
  params->boardCellsToExplode.emplace_back(further);
  const ParticleConstants& constants = Constants();
  float& delay = params->animationDelayPerPiece;
  if (isStillThere && std::exchange(params->isFirst, false)) delay -= constants.cbParticleTriggerDelay;
  delay = std::clamp(delay * constants.cbFireDelayReductionPerPieceMultiplier, constants.cbMinFireDelayPerPiece,
                     constants.cbMaxFireDelayPerPiece);
  TargetPiecesAndPlayAnimation(params);
}

void ColorBlasterUtils::SendBeam(const Params& params, const Ref<BoardCell>& cell) {
  Signals::Get<ColorBlasterHitCountIncreased>().Dispatch(params->colorBlasterID, 1, params->isFirst,
                                                         params->colorBlasterPos);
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

// Gives whether there is a second colour to go on with.
bool ColorBlasterUtils::SwitchColor(const Params& params) {
  const auto& event = DoubleColorBlasterEventManager::Instance();
  if (!event || !event->HasLevelStartedWithActiveEvent || params->isDoubleColorBlasterTriggered) return false;
  const std::optional<PieceType> color = GetRandomAnotherPieceType(params->basicPieceType);
  if (!color) return false;
  params->damageId = ++Level::DamageID;
  BoardCell* target = GetAffectedBoardCell(*color, params->damageId, params->isSpecialPieceComboColorBlaster);
  if (!target) return false;

  const PieceType blaster = BoardUtils::GetColorBlastOfGivenPieceType(*color);
  if (const PoolManager::Particle flash = PoolManager::GetDoubleColorBlasterSwitchParticle(blaster)) {
    flash->GetTransform().SetPosition(params->colorBlasterPos);
    Game::Common::Utils::DelayedCall(SwitchParticleDuration,
                                     Action<>(flash.Get(), [flash] { PoolManager::ReturnParticleToPool(flash); }),
                                     LevelManager::LevelUniqueId);
  }
  params->colorBlasterSpineController->StopInitialParticle();
  params->isDoubleColorBlasterTriggered = true;
  Aim(*target, *params);
  MicroDelayedCall::Kill(params->closingCallId);

  Later(Constants().delayBetweenColorSwitch, [params, color, blaster, cell = Ref<BoardCell>(target)] {
    params->basicPieceType = *color;
    params->colorBlasterPieceType = blaster;
    params->firstConvertedBoardCellForDoubleColorBlaster = cell;
    params->boardCellsToExplode.push_back(cell);
    params->colorBlasterSpineController->UpdateColorBlasterParticle(StartClipOf(*params));
    params->colorBlasterSpineController->UpdateSkin(GetColorBlasterSkinForBasicPieceType(*color));
    params->isFirst = false;
    params->damageIdForDoubleColorBlaster = params->damageId;
    TargetPiecesAndPlayAnimation(params);
  });
  return true;
}

void ColorBlasterUtils::End(const Params& params) {
  const float landed = Constants().cbParticleMoveDuration + params->comboCbFireDelayPerPiece;
  if (params->callBackBeforeOnComplete) Later(landed, [params] { params->callBackBeforeOnComplete(); });
  Later(landed + Constants().cbVisualDisappearDelay, [params] {
    params->onComplete(params->isDoubleColorBlasterTriggered, params->firstConvertedBoardCellForDoubleColorBlaster);
  });
}
