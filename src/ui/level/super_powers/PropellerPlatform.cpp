/*
 * Runs the propeller meter: it fills the arc as points change and flies a propeller from the meter
 * to a board cell on request. A request goes straight to StartFlight when the meter's own
 * propeller is idle; otherwise it waits until OnPropellerUIGenerationComplete picks it up. OnFrame
 * then moves the flying object through Fly until it lands, which ends with the
 * PropellerGenerationAnimationFinished signal. ArrangeUI puts the meter into its starting state
 * for a level, and the same frame callback also times and closes the tooltip.
 */
#include "ui/level/super_powers/PropellerPlatform.h"

#include "analytics/TallymetricEventHelper.h"
#include "board/level/LevelManager.h"
#include "board/play/BoardManager.h"
#include "board/specials/SpecialsUtils.h"
#include "board/specials/propeller/PropellerSpawnController.h"
#include "board/specials/propeller/Steering.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "engine/canvas/CanvasTweens.h"
#include "engine/draw/Renderer.h"
#include "engine/tween/Tweens.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/SortingOrders.h"
#include "foundation/enums/AudioEnum.h"
#include "foundation/enums/GameTypes.h"
#include "foundation/managers/InputHandler.h"
#include "foundation/signals/ScreenSignals.h"
#include "foundation/signals/SpecialPieceSignals.h"
#include "guidance/audio/AudioManager.h"
#include "guidance/haptics/HapticManager.h"
#include "guidance/tutorials/TutorialManager.h"
#include "guidance/tutorials/TutorialSaveData.h"
#include "player/GlobalSaveData.h"
#include "ui/level/hud/LevelSkin.h"

ENGINE_COMPONENT(PropellerPlatform);

using Brivanta::Utility::GenericUtilities::InputHandler;

namespace {

// The gauge is the top arc of a full circle, so only this part of the radial fill is visible.
constexpr float EmptyFill = 0.41f, FullFill = 0.59f;
constexpr float FillDuration = 0.3f;
constexpr float PlacementStartAngle = -80;
// The distance at which a flight counts as landed; StartFlight also uses it as the lower limit of
// a divisor.
constexpr float LandingDistance = 0.52f;

}  // namespace

void PropellerPlatform::OnCreated() {
  lockedContainerButton->Clicked.Add(this, &PropellerPlatform::OnLockedContainerButtonClicked);
  tooltipButton->Clicked.Add(this, &PropellerPlatform::OnTooltipButtonClicked);
  Signals::Get<PropellerTooltipBgClicked>().AddListener(this, &PropellerPlatform::OnPropellerTooltipBgClicked);
}

void PropellerPlatform::OnFrame() {
  HandleTutorialInputs();
  if (_isPlayingPropellerPlacement) Fly();
}

// The tutorial level counts as unlocked even before its tutorial is marked complete. The canvas,
// tooltip and flight are reset for a locked meter too, so nothing from the previous level stays
// open or in the air; the rest is for an unlocked meter.
void PropellerPlatform::ArrangeUI() {
  const bool isTutorialLevel = LevelManager::Instance()->IsCurrentLevelPropellerTutorial();
  const bool isUnlocked = isTutorialLevel || TutorialSaveData::IsPropellerTutorialCompleted;
  // In the tutorial level the tooltip stays off until a flight has landed, when Fly turns it on.
  _canTriggerPropellerTooltip = !isTutorialLevel;
  containerGo->SetActive(isUnlocked);
  lockedContainerGo->SetActive(!isUnlocked);
  ChangeCanvasOverrideState(false);
  ResetTooltipVariablesAndClose();
  StopFlight();
  if (!isUnlocked) return;

  for (const auto& skeleton : {propellerUISkeletonAnimation, propellerPlacementSkeletonAnimation})
    skeleton->SetSkin(SpecialsUtils::IsTriplePlaneLevel() ? "red" : "blue");
  ResetPropellerUIAnimations();
  const float points = PropellerSpawnController::GetTotalPoint();
  // A fill tween still running from before would overwrite the amount that is set directly below.
  _fillTween.Kill();
  propellerProgressBarImage->fillAmount = GetRadialFillAmount(static_cast<int>(points));
  propellerRingParticle->SetActive(points > 0);

  const LevelSkin skin = CurrentSkin();
  propellerPlatformNormalLevelHoleContainer->SetActive(skin == LevelSkin::Normal);
  propellerPlatformHardLevelHoleContainer->SetActive(skin == LevelSkin::Hard);
  propellerPlatformVeryHardLevelHoleContainer->SetActive(skin == LevelSkin::VeryHard);
  platformBottomPartImage->sprite = ForSkin(skin, platformBottomPartNormalLevelSprite,
                                            platformBottomPartHardLevelSprite, platformBottomPartVeryHardLevelSprite);
}

// Lifts the meter's canvas above the popups, or puts it back to order 0 without an override.
void PropellerPlatform::ChangeCanvasOverrideState(bool shouldOverride) {
  canvas->sortingLayer = Engine::SortingLayer::UI;
  canvas->order = shouldOverride ? ConstantsManager::SortingOrders().rightAbovePopups : 0;
  canvas->SetOverridesSorting(shouldOverride);
}

// Maps whole points to the visible arc. With a spawn score of 2, one point gives 0.5, the middle
// between 0.41 and 0.59, and two or more give 0.59. With another score there are six steps: 3
// points give 0.5206, anything above 5 is held at 0.59, and a negative value gives the empty 0.41.
float PropellerPlatform::GetRadialFillAmount(int value) {
  if (PropellerSpawnController::GetPropellerSpawnScore() == 2)
    return value <= 0 ? EmptyFill : value == 1 ? 0.5f : FullFill;
  constexpr float fills[] = {EmptyFill, 0.4475f, 0.4838f, 0.5206f, 0.5572f, FullFill};
  return fills[std::clamp(value, 0, 5)];
}

void PropellerPlatform::OnPropellerSpawnPointUpdated(float value) {
  const float fill = GetRadialFillAmount(static_cast<int>(value));
  propellerRingParticle->SetActive(value > 0);
  _fillTween.Kill();
  _fillTween = Engine::Tweens::Fill(*propellerProgressBarImage, fill, FillDuration);
  const int score = PropellerSpawnController::GetPropellerSpawnScore();
  // Comparing floats exactly works here because GetRadialFillAmount returns the FullFill constant
  // itself, with no arithmetic on it. The flash is tied to the start of the tween, so it plays as
  // the arc begins to move to full.
  if ((score == 2 || score == 5) && fill == FullFill)
    _fillTween.OnStart(this, &PropellerPlatform::PlayPropellerFlashflashParticles);
}

void PropellerPlatform::PlayPropellerFlashflashParticles() {
  const auto flashes =
      _isPropellerSingleFlashParticlePlaying ? std::vector{propellerSingleFlashParticle} : propellerFlashParticles;
  for (const auto& flash : flashes) {
    if (!flash->IsPlaying()) flash->StopAndClear();
    flash->Play();
  }
}

// The listeners go before the track is cleared, so that the completion callback of an interrupted
// generation is dropped with it.
void PropellerPlatform::StopPropellerUIAnimation() {
  propellerUISkeletonAnimation->Current().RemoveListeners();
  propellerUISkeletonAnimation->ClearTrack();
  propellerUISkeletonAnimation->SetupPose();
}

// Marks the meter as ready, so a request that arrives from now on can fly at once. The time scale
// goes back to 1 because a generation runs faster than that.
void PropellerPlatform::BeginPropellerUIAnimationIdle() {
  StopPropellerUIAnimation();
  propellerUISkeletonAnimation->timeScale = 1;
  propellerUISkeletonAnimation->Play(propellerUIIdleAnimationReferenceAsset, true);
  propellerUISkeletonAnimation->Advance(0);
  _isPropellerUIGenerationCompleted = true;
}

// While the ready flag is false, a new request is only queued. The animation runs at 3 times its
// speed with fewer than 2 propellers to generate and at 4.35 times with 2 or more.
void PropellerPlatform::BeginPropellerUIAnimationGeneration() {
  StopPropellerUIAnimation();
  _isPropellerUIGenerationCompleted = false;
  propellerUISkeletonAnimation->timeScale =
      PropellerSpawnController::GetNumberOfGeneratablePropellerCount() < 2 ? 3 : 4.35f;
  propellerUISkeletonAnimation->Play(propellerUIGenerationAnimationReferenceAsset)
      .OnComplete(this, &PropellerPlatform::OnPropellerUIGenerationComplete);
  propellerUISkeletonAnimation->Advance(0);
}

// Also drops a queued request, which could otherwise start a flight when a later generation ends.
void PropellerPlatform::ResetPropellerUIAnimations() {
  BeginPropellerUIAnimationIdle();
  _isPropellerOnBoardGenerationRequested = false;
}

// Idle has to come before StartFlight, which may begin the next generation; in the other order
// idle would cut that one off. The exchange clears the request as it is read, so it starts one
// flight only.
void PropellerPlatform::OnPropellerUIGenerationComplete() {
  BeginPropellerUIAnimationIdle();
  SetWingsAnimation(true);
  if (std::exchange(_isPropellerOnBoardGenerationRequested, false) && _targetBoardCell) StartFlight();
}

// There is room for one target and one callback, so a newer request replaces the stored ones.
void PropellerPlatform::OnPlayPropellerGenerationAnimation(const Ref<BoardCell>& targetBoardCell,
                                                           const Action<>& onComplete) {
  if (!containerGo->IsActive()) return;  // the board then converts the piece without a flight
  BoardManager::Instance()->Propellers.AcceptAnimationRequest();
  _targetBoardCell = targetBoardCell;
  _onComplete = onComplete;
  SetWingsAnimation(false);
  // A flight usually begins a new generation itself. Of two requests in quick succession the first
  // can fly at once, while the second may have to wait for that generation to end.
  if (_isPropellerUIGenerationCompleted)
    StartFlight();
  else
    _isPropellerOnBoardGenerationRequested = true;
}

void PropellerPlatform::StartFlight() {
  // The meter starts on its next propeller as this one leaves. During a skip it does not, so the
  // ready flag stays true and later requests are not held up.
  if (!BoardManager::Instance()->IsSkipActionTaken) BeginPropellerUIAnimationGeneration();
  SetWingsAnimation(false);
  propellerPlacementAnimationImage->SetActive(true);
  propellerPlacementSkeletonAnimation->ClearTrack();
  propellerPlacementSkeletonAnimation->Play(propellerPlacementAnimationReferenceAsset);
  propellerPlacementSkeletonAnimation->Advance(0);

  Transform& flying = propellerPlacementAnimationImage->GetTransform();
  flying.SetPosition(propellerUISkeletonAnimation->GetTransform().Position());
  flying.SetAngle(PlacementStartAngle);
  // Copied once, so the flight keeps its end point even if the cell's position changes on the way.
  _propellerPlacementTargetUIPosition = _targetBoardCell->PositionOnUILayer;
  // The steering timer grows faster on short flights: by 0.5 per second at a distance of 4, but by
  // 0.2 at 10. A distance below 0.52 counts as 0.52, which rules out a division by zero and limits
  // the rate to about 3.85.
  _rotationAngleTimerMultiplier =
      2 /
      std::max(Engine::Distance(Vec2(flying.Position()), Vec2(_propellerPlacementTargetUIPosition)), LandingDistance);
  _rotationAngleTimer = _propellerPlacementFlyTime = 0;
  _isPlayingPropellerPlacement = true;
}

// Does one frame of the flight. The steering gets the timer as it was before this frame's growth,
// so the first step uses 0.
void PropellerPlatform::Fly() {
  Transform& flying = propellerPlacementAnimationImage->GetTransform();
  _propellerPlacementFlyTime += Time::Delta();
  SteerTowards(flying, _propellerPlacementTargetUIPosition, _rotationAngleTimer, Time::Delta() * _forwardSpeed);
  _rotationAngleTimer += Time::Delta() * _rotationAngleTimerMultiplier;

  // Only x and y count, so a difference in depth cannot keep the propeller from landing.
  const bool hasLanded =
      Engine::Distance(Vec2(flying.Position()), Vec2(_propellerPlacementTargetUIPosition)) <= LandingDistance;
  // A skip or four seconds in the air ends the flight as well, so the finish signal goes out even
  // if the steering does not come within range.
  if (!hasLanded && !BoardManager::Instance()->IsSkipActionTaken &&
      _propellerPlacementFlyTime < PropellerPlacementMovementMaxDuration)
    return;
  _canTriggerPropellerTooltip = true;
  // The flight must be stopped before the dispatch: a request made inside it may start a new
  // flight at once, which a later stop would end.
  StopFlight();
  // Copies, because the board may request the next propeller from inside the dispatch.
  Signals::Get<PropellerGenerationAnimationFinished>().Dispatch(Ref(_targetBoardCell), Action<>(_onComplete));
}

// Hides the flying propeller without telling the board; the finish signal is left to Fly, because
// ArrangeUI also calls this when a level starts.
void PropellerPlatform::StopFlight() {
  _isPlayingPropellerPlacement = false;
  propellerPlacementSkeletonAnimation->ClearTrack();
  propellerPlacementSkeletonAnimation->SetupPose();
  propellerPlacementAnimationImage->SetActive(false);
}

void PropellerPlatform::OnLockedContainerButtonClicked() {
  ShowInfoDialog(Engine::Replace(unlockedLocalizedString.Text(), "{[PropellerUnlockLevel]}",
                                 Engine::ToText(RemoteConfigs::PropellerUnlockLevel)));
}

// Does nothing past the configured level, during a tutorial, while the tooltip is turned off, or
// when the same press has just closed the tooltip.
void PropellerPlatform::OnTooltipButtonClicked() {
  if (GlobalSaveData::_level > RemoteConfigs::InGamePlaneTooltipMaxLevel || _isTooltipClosedWithDownInput ||
      TutorialManager::IsRunning() || !_canTriggerPropellerTooltip)
    return;
  HapticManager::FakeButtonClickRequested(ButtonClickType::ButtonClick);
  AudioManager::Play(Game::Audio::AudioEnum::ButtonClick);
  toolTipText->text = toolTipTextLocalizedString.Text();
  tooltipContainer->SetActive(true);
  // Closing the tooltip leaves the timer as it was. After a timeout it would still be at its
  // limit, and the tooltip would close again on the next frame.
  _tooltipTimer = 0;
  TallymetricEventHelper::SendClickEvent(GameScreenNames::Gameplay, ClickButtonNames::PropellerIcon);
}

// The tooltip lies over the board, which must not take this press.
void PropellerPlatform::OnPropellerTooltipBgClicked() {
  // From here until the release, HandleTutorialInputs takes no new press as a reason to close; on
  // release it closes the tooltip and gives the board its input back.
  _canCloseTooltipWithDownInput = false;
  BoardManager::Instance()->SetPropellerTooltipBlockingBoardInput(true);
}

// The tooltip closes in three ways: when its time is up, when a press on its background is
// released, or at once on another press.
void PropellerPlatform::HandleTutorialInputs() {
  const bool isOpen = tooltipContainer->IsSetActive();
  // The timer advances only while the tooltip is open, because the addition is skipped otherwise.
  if (isOpen && (_tooltipTimer += Time::Delta()) >= _tooltipDuration) OnTooltipClosed();
  if (!_canCloseTooltipWithDownInput) {
    if (!InputHandler::GetMouseButton()) ResetTooltipVariablesAndClose();
  } else if (InputHandler::GetMouseButtonDown()) {
    // A press that finds the tooltip open blocks the click that belongs to it. A press that finds
    // it closed lifts the block, so the next click on the button can open it.
    _isTooltipClosedWithDownInput = isOpen;
    OnTooltipClosed();
  }
}

void PropellerPlatform::ResetTooltipVariablesAndClose() {
  _isTooltipClosedWithDownInput = false;
  _canCloseTooltipWithDownInput = true;
  _tooltipTimer = 0;
  OnTooltipClosed();
  // The board is checked for null, so the reset also works while there is none.
  if (const auto& board = BoardManager::Instance()) board->SetPropellerTooltipBlockingBoardInput(false);
}
