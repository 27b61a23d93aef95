/*
 * Runs the combo in which a rainbow blaster takes the colour of the piece it is linked with.
 * OnActivate fixes the colour and an id, then merges the link into the firing cell. Start either
 * ends early for lack of targets or launches the targeting animation, whose completion calls
 * Blast. Both ways consume the firing piece and end in Release, which frees the cell and finishes
 * the explosion. Combo, colour and id travel through the callbacks and params, not through members
 * of the controller.
 */
#include "board/specials/combos/RainbowBlasterWithBasicPieceController.h"

#include "board/effects/camera/ScreenShaker.h"
#include "board/grid/BoardLooks.h"
#include "board/grid/LinkRules.h"
#include "board/items/DamageType.h"
#include "board/level/LevelManager.h"
#include "board/pieces/Piece.h"
#include "board/specials/ColorBlasterTargetAnimParams.h"
#include "board/specials/ColorBlasterUtils.h"
#include "board/specials/SpecialsUtils.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/delayed/MicroDelayedCall.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/SpecialPieceSignals.h"
#include "guidance/haptics/HapticManager.h"

using namespace SpecialsUtils;

namespace {

constexpr float RainbowVisualDuration = 1;
// Length of the visual and also the wait before Release, so that both end together.
constexpr float RainbowDurationWithoutTargets = 0.35f;

// The link may end on either of its two pieces.
PieceType GetLinkedColor(const BoardCell& explodingBoardCell, const BoardCells& otherPiecesBoardCells) {
  // A firing piece that is neither basic nor coin is the blaster; the colour then comes from the
  // first other cell, which has to exist and hold a piece.
  const Piece& firing = *explodingBoardCell.Piece();
  return (firing.IsBasicOrCoin() ? firing : *otherPiecesBoardCells.at(0)->Piece()).GetPieceType();
}

// A merged piece is never hit, so it has to be counted for the missions and the progressive event here.
void CountMergedBasicPiece(BoardCell& boardCell) {
  Piece* piece = boardCell.Piece();
  // The merged piece may be the blaster itself, when the link ended on the basic one. It is not
  // counted here.
  if (!piece || !piece->IsBasicOrCoin()) return;
  piece->PlayMissionElementAnim(true, 0);
  Signals::Get<ItemExploded>().Dispatch(piece->ItemId(), -1, DamageType::SpecialPieceColorBlaster,
                                        PositionOf(boardCell));
  Signals::Get<ItemExplodedByConversion>().Dispatch(piece->ItemId(), DamageType::SpecialPieceColorBlaster,
                                                    PositionOf(boardCell));
}

}  // namespace

// Replaces the base method, so the link decides the colour and the board is not counted for it.
void RainbowBlasterWithBasicPieceController::OnPreActivate(const Combo& combo) {
  blasterColorPieceType =
      BoardUtils::GetColorBlastOfGivenPieceType(GetLinkedColor(*combo.ExplodingBoardCell, combo.OtherPiecesBoardCells));
}

void RainbowBlasterWithBasicPieceController::OnActivate(const ComboPtr& combo) {
  const PieceType color = GetLinkedColor(*combo->ExplodingBoardCell, combo->OtherPiecesBoardCells);
  // The id is incremented once, as the capture is made, not when the lambda runs. The colour is
  // also read before the merge, so Start does not depend on what the pieces have become by then.
  const auto start = [combo, color, colorBlasterId = ++Level::ColorBlasterID] { Start(combo, color, colorBlasterId); };
  Merge(*combo, {DamageType::SpecialPieceColorBlaster, 2, CountMergedBasicPiece}, {combo->Owner(), start});
}

void RainbowBlasterWithBasicPieceController::Start(const ComboPtr& combo, PieceType color, int colorBlasterId) {
  BoardCell& cell = *combo->ExplodingBoardCell;
  const int turnId = combo->TurnId;
  PreExplosionTweenForComboColorBlaster(*combo, true);
  cell.SetIsComboCbExplodingBoardCell(true);
  HapticManager::PlayEmphasisHaptic(0.2704f, 0.42f, 1, 0);
  ShakeBoard(ScreenShaker::ScreenShakeLow);
  Board().Nearby.ChangeLatestLinkNearbyDamageType(color);
  cell.SetIsTargetedFromColorBlaster(true);
  if (RemoteConfigs::ColorBlasterBasicSideDamage) cell.OccupyBoardCell(turnId);

  // With nothing to hit, no targeting run is created. The firing piece is consumed at once as the
  // first hit, and the finish signal and Release follow after the short delay.
  if (ColorBlasterUtils::GetAffectedBoardCellCount(color, combo->DamageId, false) == 0) {
    ColorBlasterUtils::ShowExplosionWithoutTargets(combo->Position(), RainbowDurationWithoutTargets);
    ConsumeFiringPiece(*combo, color, colorBlasterId, true);
    const auto end = [combo, color, colorBlasterId] {
      Signals::Get<ColorBlasterActionFinished>().Dispatch(colorBlasterId);
      Release(*combo, color, {});
    };
    MicroDelayedCall::DelayedCall(RainbowDurationWithoutTargets, {&cell, end}, true, LevelManager::LevelUniqueId);
    return;
  }

  // The callbacks below refer to params by reference. If they captured this shared pointer, the
  // object would own itself through them and never be freed.
  const auto loop = std::make_shared<ColorBlasterTargetAnimParams>();
  ColorBlasterTargetAnimParams& params = *loop;  // owns the callbacks that refer to it
  params.colorBlasterPos = combo->Position();
  params.colorBlasterPieceType = BoardUtils::GetColorBlastOfGivenPieceType(color);
  params.basicPieceType = color;
  params.colorBlasterID = colorBlasterId;
  params.turnId = turnId;
  params.damageId = combo->DamageId;
  ColorBlasterUtils::PrepareRun(params,
                                BoardUtils::GetColorBlasterSpinePlayAnimationType(params.colorBlasterPieceType));
  const auto markTarget = [&params](const Ref<BoardCell>& target, PieceType type, bool) {
    ColorBlasterUtils::MarkTarget(params, *target, type);
  };
  params.callBackWhenParticleReached = {&cell, markTarget};
  params.onComplete = {&cell, [combo, color, &params] { Blast(combo, params, color); }};
  ColorBlasterUtils::TargetPiecesAndPlayAnimation(loop);
}

void RainbowBlasterWithBasicPieceController::Blast(const ComboPtr& combo, ColorBlasterTargetAnimParams& params,
                                                   PieceType color) {
  ColorBlasterUtils::StopMarks(params);
  params.colorBlasterSpineController->PlayFinalExplosion(true, false);
  ConsumeFiringPiece(*combo, color, params.colorBlasterID, false);

  // The target list is copied, because this callback may run after params is gone. Release is
  // called here and not at the end of Blast, so the firing cell is not freed before the hits are
  // done.
  const auto onAllHit = [combo, color, targets = params.boardCellsToExplode] {
    Signals::Get<SpecialPieceDestroyedCell>().Dispatch(
        static_cast<int>(BoardUtils::GetColorBlastOfGivenPieceType(color)), combo->Position(), targets);
    Release(*combo, color, targets);
  };
  ColorBlasterUtils::HitTargets(params.boardCellsToExplode, color, params.turnId, combo->DamageId,
                                {combo->Owner(), onAllHit});
  StopSound(params.startSoundId);
  StopSound(params.humSoundId);
  Signals::Get<ColorBlasterActionFinished>().Dispatch(params.colorBlasterID);
  ColorBlasterUtils::ReturnVisual(*params.colorBlasterSpineController, RainbowVisualDuration);
}

// The piece stays Merging until the release, so that no other effect hits it.
void RainbowBlasterWithBasicPieceController::ConsumeFiringPiece(const Combo& combo, PieceType color, int colorBlasterId,
                                                                bool isFirstHit) {
  Piece* piece = combo.ExplodingBoardCell->Piece();
  if (!piece) return;
  Signals::Get<ColorBlasterHitCountIncreased>().Dispatch(colorBlasterId, 1, isFirstHit, combo.Position());
  piece->HideVisual();
  piece->PieceTypeIsChangedByColorBlaster(color);
}

// Both endings come through here; targets is empty when nothing was hit. The cell is freed for the
// same turn id under which Start may have occupied it.
void RainbowBlasterWithBasicPieceController::Release(const Combo& combo, PieceType color, const BoardCells& targets) {
  Board().Nearby.ChangeLatestLinkNearbyDamageType(color);
  combo.ExplodingBoardCell->FreeBoardCellForTurn(combo.TurnId);
  FinishAllExplosionTweenForColorBlaster(*combo.ExplodingBoardCell, {}, targets, combo.TurnId, combo.DamageId, true);
}
