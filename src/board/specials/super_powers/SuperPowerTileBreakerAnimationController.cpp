/*
 * Plays one shot of the hammer, from leaving its button to coming back. Fire occupies the target
 * cell and begins a settling effect, then starts two timelines that don't wait for each other: a
 * tween that carries this object to the cell and back, and a delayed strike on the cell. The
 * strike's release step frees the cell and ends the settling effect. The end of the tween restores
 * the button's image and calls the caller back.
 */
#include "board/specials/super_powers/SuperPowerTileBreakerAnimationController.h"

#include "board/effects/camera/ScreenShaker.h"
#include "board/effects/skeletons/SpineTypes.h"
#include "board/grid/BoardCell.h"
#include "board/grid/BoardGeometry.h"
#include "board/items/DamageType.h"
#include "board/specials/SpecialsUtils.h"
#include "board/specials/SuperPowerPanelAnchors.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/tween/Tweens.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/UIAnimationConstants.h"
#include "foundation/enums/AudioEnum.h"
#include "foundation/signals/SpecialPieceSignals.h"
#include "guidance/audio/AudioManager.h"
#include "guidance/haptics/HapticManager.h"
#include "ui/framework/UIFrameHelper.h"

ENGINE_COMPONENT(SuperPowerTileBreakerAnimationController);

using namespace SpecialsUtils;
using Game::Audio::AudioEnum;

namespace {

void ShowHammerOnButton(bool isShown) {
  Signals::Get<RequestChangeSuperPowerButtonImageVisibility>().Dispatch(SuperPowerType::TileBreaker, isShown);
}

// Without a damage id, so that an item that was hit in this turn is hit again.
void StrikeCell(BoardCell& cell) {
  AudioManager::Play(AudioEnum::FreezerFirstHit);
  HapticManager::PlayEmphasisHaptic(0.4096f, 1, 1, 0);
  ShakeBoard(ScreenShaker::ScreenShakeMedium);
  // Undoes the two holds that Fire took. Without it the cell would stay occupied and the settling
  // effect open.
  const auto release = [&cell] {
    AudioManager::Play(AudioEnum::HammerStart);
    cell.FreeBoardCell();
    Board().Settling.EndEffect();
  };
  const auto onHit = [&cell, release] {
    CallLaterOrAtLevelEnd(ConstantsManager::UIAnimationConstants().tileBreakerShiftDelay, &cell, release);
  };
  cell.Hit(DamageType::SuperPowerTileBreaker, -1, -1, {&cell, onHit});
}

}  // namespace

void SuperPowerTileBreakerAnimationController::OnCreated() { spineController->Init(SpineAnimationType::TileBreaker); }

void SuperPowerTileBreakerAnimationController::OnSentBackToPool() {
  // The object is reused from the pool, so a flight left running would go on moving it during its
  // next use.
  _flight.Kill();
  spineController->OnSentBackToPool();
}

// The location must be that of an existing cell, because the result of the lookup is dereferenced
// at once.
void SuperPowerTileBreakerAnimationController::Fire(int locationX, int locationY, const Action<>& completedCallBack) {
  BoardCell& cell = *BoardUtils::TryGetBoardCellFromLocation({locationX, locationY});
  // Both holds are taken before anything is scheduled, so they cover the whole wait until the
  // strike.
  cell.OccupyBoardCell(-1);
  Board().Settling.BeginEffect();
  AudioManager::Play(AudioEnum::HammerStart);
  ShowHammerOnButton(false);
  Signals::Get<RequestSuperpowerButtonAnimation>().Dispatch(SuperPowerType::TileBreaker);

  const auto& constants = ConstantsManager::UIAnimationConstants();
  const Vec3 button = SuperPowerPanelAnchors::PositionOf(SuperPowerPanelAnchors::TileBreakerButtonTransform);
  const auto onReturned = [completedCallBack] {
    ShowHammerOnButton(true);
    completedCallBack();
  };
  // The flight runs in UI space: the cell's world position is converted, while the button's is
  // used as it is.
  GetTransform().SetPosition(button);
  _flight = Engine::Tweens::NewSequence()
                .Append(Engine::Tweens::Move(GetObject(), UIFrameHelper::GetWorldToUIPosition(PositionOf(cell)),
                                             constants.tileBreakerMoveToTargetDuration))
                .AppendInterval(constants.tileBreakerAtTargetWaitDuration)
                .Append(Engine::Tweens::Move(GetObject(), button, constants.tileBreakerMoveToBackDuration))
                .OnComplete(this, onReturned);
  spineController->BasicPlayAnimation(SpinePlayAnimationType::TileBreaker, false);

  // The effect needs this controller's spine, whereas the strike needs just the cell, so the
  // effect is a separate action that belongs to this object.
  const Action<> playFx(this, [this, position = PositionOf(cell)] { spineController->PlayFx(position); });
  // This delay counts from the launch, not from the hammer's arrival. Whoever changes the flight's
  // duration has to adjust it too, or the hit and the hammer drift apart.
  CallLaterOrAtLevelEnd(constants.tileBreakerBoardDamageDelayDuration, &cell, [&cell, playFx] {
    StrikeCell(cell);
    playFx();
  });
}
