/*
 * Fires a single colour blaster. OnActivate settles the colour and counts its pieces; with none on
 * the board it ends at once through EndWithoutTargets, otherwise StartRun fills a shared parameter
 * object with state and callbacks and hands it to the timed loop in ColorBlasterUtils. The loop
 * calls back when a beam lands, when the targets are to be hit and when sound and visuals are to
 * close. A colour in CurrentlyUsedPieceTypes stays taken until ReleaseColor removes it, which both
 * paths do as their last step.
 */
#include "board/specials/ColorBlasterController.h"

#include "board/effects/camera/ScreenShaker.h"
#include "board/effects/particles/ParticleManager.h"
#include "board/grid/BoardSettings.h"
#include "board/grid/LinkRules.h"
#include "board/level/LevelManager.h"
#include "board/pieces/Piece.h"
#include "board/play/LevelStartHook.h"
#include "board/specials/ColorBlasterTargetAnimParams.h"
#include "board/specials/ColorBlasterUtils.h"
#include "board/specials/SpecialsUtils.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/enums/AudioEnum.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/SpecialPieceSignals.h"
#include "guidance/audio/AudioManager.h"
#include "guidance/haptics/HapticManager.h"

using namespace SpecialsUtils;

namespace {

constexpr float VisualFadeDuration = 1;

// Stops the target marks of a blaster whose level ended before it did.
const LevelStartHook ClearMarks("colour blaster marks", LevelStartHook::BeforeBoard, [] {
  std::vector<PieceType> colors = BoardUtils::GetBasicPieceTypes();
  colors.push_back(PieceType::CoinPiece);
  for (const PieceType color : colors)
    if (const auto mark =
            ParticleManager::GetPieceColorBlasterParticle(BoardUtils::GetColorBlastOfGivenPieceType(color)))
      mark->StopAll(true);
});

// The gold counter adds up the blasters that explode at the end of the level.
void ReportAtLevelEnd(const BoardCell& explodingBoardCell, PieceType blasterType) {
  if (Board().BoardState == BoardState::MissionCompletedPieceConversion)
    Signals::Get<SpecialPieceExplodedInMissionCompletedConversionState>().Dispatch(
        explodingBoardCell.Location().x, blasterType, PositionOf(explodingBoardCell));
}

// Ends what the player sees and hears of a run, while the hits on the targets belong to
// onComplete. It is called as onCompleteMust, so it must not rely on onComplete having run before
// it.
void CloseRun(ColorBlasterTargetAnimParams& params, const BoardCell& explodingBoardCell, PieceType blasterType) {
  StopSound(params.startSoundId);
  StopSound(params.humSoundId);
  AudioManager::Play(Game::Audio::AudioEnum::Bomb);
  Signals::Get<ColorBlasterActionFinished>().Dispatch(params.colorBlasterID);
  ColorBlasterUtils::StopMarks(params);

  params.colorBlasterSpineController->PlayFinalExplosion(true, false);
  ReportAtLevelEnd(explodingBoardCell, blasterType);
  // The figure stays out for VisualFadeDuration so that the final explosion can play before the
  // pool gets it back.
  ColorBlasterUtils::ReturnVisual(*params.colorBlasterSpineController, VisualFadeDuration);
}

}  // namespace

// Removes one entry at most: a colour that is not in the list is ignored, and if it were listed
// twice the second entry would stay.
void ColorBlasterController::ReleaseColor(PieceType color) {
  if (!RemoteConfigs::RainbowBlasterIsActive) return;
  const auto used = std::find(CurrentlyUsedPieceTypes.begin(), CurrentlyUsedPieceTypes.end(), color);
  if (used != CurrentlyUsedPieceTypes.end()) CurrentlyUsedPieceTypes.erase(used);
}

void ColorBlasterController::DealSideDamage(BoardCell& explodingBoardCell, int turnId, int damageId) {
  if (!RemoteConfigs::ColorBlasterBasicSideDamage) return;
  const Vec2Int location = explodingBoardCell.Location();
  Board().Nearby.FindAndOccupyBoardCellsTakingNearbyDamage(location, turnId, false);
  Signals::Get<PieceDamagedByLink>().Dispatch(location, damageId, turnId);
  // Gives back the reservation that OnActivate makes under the same config switch, so the two
  // conditions have to stay alike.
  explodingBoardCell.FreeBoardCellForTurn(turnId);
}

void ColorBlasterController::OnActivate(BoardCell& explodingBoardCell, const BoardCellExplosionMetas&, int turnId,
                                        int damageId) {
  Board().CancelLink(true);
  // The cell may have lost its piece; None then goes into the colour choice, which answers None
  // for anything that is not a blaster.
  const PieceType type = explodingBoardCell.Piece() ? explodingBoardCell.Piece()->GetPieceType() : PieceType::None;
  const PieceType color = ColorBlasterUtils::GetCorrespondingBasicPieceType(type, damageId, CurrentlyUsedPieceTypes);
  HapticManager::PlayEmphasisHaptic(0.2916f, 1, 1, 0);
  // Made before the paths part, because side damage can follow on either of them.
  if (RemoteConfigs::ColorBlasterBasicSideDamage) explodingBoardCell.OccupyBoardCell(turnId);
  if (ColorBlasterUtils::GetAffectedBoardCellCount(color, damageId, false) == 0) {
    // CloseRun reports the explosion for a run, but this path never reaches it.
    ReportAtLevelEnd(explodingBoardCell, type);
    return EndWithoutTargets(explodingBoardCell, color, turnId, damageId);
  }
  StartRun(explodingBoardCell, color, turnId, EnsureDamageId(damageId));
}

void ColorBlasterController::EndWithoutTargets(BoardCell& explodingBoardCell, PieceType color, int turnId,
                                               int damageId) {
  ColorBlasterUtils::ShowExplosionWithoutTargets(PositionOf(explodingBoardCell), VisualFadeDuration);
  HapticManager::PlayEmphasisHaptic(0.2704f, 0.42f, 1, 0);
  ShakeBoard(ScreenShaker::ScreenShakeLow);
  Board().Nearby.ChangeLatestLinkNearbyDamageType(color);
  DealSideDamage(explodingBoardCell, turnId, damageId);
  // Needed besides the release in DealSideDamage, which returns early when side damage is off. The
  // shift comes after it so that it finds the cell free.
  explodingBoardCell.FreeBoardCellForTurn(turnId);
  Board().Shift();
  ReleaseColor(color);
}

// Needs at least one target of the colour, which OnActivate has checked, because PrepareRun
// dereferences the first one it finds.
void ColorBlasterController::StartRun(BoardCell& explodingBoardCell, PieceType color, int turnId, int damageId) {
  const PieceType blasterType = BoardUtils::GetColorBlastOfGivenPieceType(color);
  const auto run = std::make_shared<ColorBlasterTargetAnimParams>();
  // The callbacks stored in the object capture it by reference, since a shared pointer there would
  // make it own itself and never be freed. The delayed calls of the loop hold the shared pointer
  // and keep it alive.
  ColorBlasterTargetAnimParams& params = *run;  // owns the callbacks that refer to it
  params.colorBlasterPos = PositionOf(explodingBoardCell);
  params.colorBlasterID = ++Level::ColorBlasterID;
  params.turnId = turnId;
  params.damageId = damageId;
  params.basicPieceType = color;
  params.colorBlasterPieceType = blasterType;
  ColorBlasterUtils::PrepareRun(params, ColorBlasterUtils::StartClipOf(params));
  params.colorBlasterSpineController->SetTimeScale(BoardSettings::ColorBlasterAnimationSpeedMultiplier);

  BoardCell* cell = &explodingBoardCell;
  const auto markTarget = [&params](const Ref<BoardCell>& target, PieceType type, bool) {
    ColorBlasterUtils::MarkTarget(params, *target, type);
  };
  const auto hitTargets = [=, &params] {
    // Copies the target list, because the last hit may report back after the run and its
    // parameters are gone.
    const auto release = [=, targets = params.boardCellsToExplode] {
      Signals::Get<SpecialPieceDestroyedCell>().Dispatch(static_cast<int>(blasterType), PositionOf(*cell), targets);
      FinishAllExplosionTweenForColorBlaster(*cell, {}, targets, turnId, damageId, false);
      ReleaseColor(color);
    };
    ColorBlasterUtils::HitTargets(params.boardCellsToExplode, color, turnId, damageId, {cell, release});
  };
  params.callBackWhenParticleReached = {cell, markTarget};
  params.onComplete = {cell, hitTargets};
  params.onCompleteMust = {cell, [=, &params] { CloseRun(params, *cell, blasterType); }};
  // Comes last because the loop tests onCompleteMust as soon as it starts and schedules no closing
  // call if it is unset.
  ColorBlasterUtils::TargetPiecesAndPlayAnimation(run);
}
