/*
 * Declares the meter component and the state that carries a flight and a tooltip from frame to
 * frame. Its owner calls ArrangeUI for a new level and afterwards passes on points and flight
 * requests. A request leaves its cell and callback here, waits while a generation is running, and
 * is then moved along by the flight timers until it lands. The tooltip has a timer and press flags
 * of its own, so it works whether or not a propeller is flying.
 */
#pragma once
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/skeleton/SkeletonGraphic.h"
#include "engine/text/Label.h"
#include "engine/text/LocalisedText.h"
#include "engine/tween/Tween.h"
#include "ui/widgets/controls/GenericButton.h"

// A forward declaration is enough here, since the header uses the cell only through Ref; the
// source file needs the full type.
class BoardCell;

// The propeller meter on the super-power panel: a gauge for the points, the propeller that flies from it to the board,
// a tooltip, and a locked look until the propeller tutorial.
class PropellerPlatform : public Component {
 public:
  // Gets a sorting override while the meter has to show above the popups.
  Ref<Engine::Canvas> canvas;
  // ArrangeUI activates one of the two and deactivates the other.
  Ref<Object> containerGo, lockedContainerGo;
  Ref<GenericButton> lockedContainerButton;
  // The click handler replaces {[PropellerUnlockLevel]} in this text with the configured level.
  Engine::LocalisedText unlockedLocalizedString;
  // ArrangeUI shows the one that fits the level's skin.
  Ref<Object> propellerPlatformNormalLevelHoleContainer, propellerPlatformHardLevelHoleContainer,
      propellerPlatformVeryHardLevelHoleContainer;
  Ref<Engine::Image> platformBottomPartImage;
  Engine::Sprite platformBottomPartNormalLevelSprite, platformBottomPartHardLevelSprite,
      platformBottomPartVeryHardLevelSprite;
  // Its fill amount runs from 0.41 for empty to 0.59 for full, not from 0 to 1.
  Ref<Engine::Image> propellerProgressBarImage;

  Ref<Engine::SkeletonGraphic> propellerUISkeletonAnimation;  // the propeller on the meter
  std::string propellerUIGenerationAnimationReferenceAsset, propellerUIIdleAnimationReferenceAsset;
  Ref<Object> propellerPlacementAnimationImage;  // the object that flies
  Ref<Engine::SkeletonGraphic> propellerPlacementSkeletonAnimation;
  std::string propellerPlacementAnimationReferenceAsset;

  // The ring shows while there are points. The wings are switched off by a flight request and on
  // again when a generation ends.
  Ref<Object> propellerRingParticle, propellerWingsParticleContainer;
  // Played together when the meter becomes full, unless the flag below selects the single one.
  std::vector<Ref<Engine::ParticleSystem>> propellerFlashParticles;
  Ref<Engine::ParticleSystem> propellerSingleFlashParticle;
  bool _isPropellerSingleFlashParticlePlaying = false;  // a template sets it for a smaller flash of one particle
  // The meter does not use it; the panel controller passes it on as one of its anchors.
  Ref<Object> passiveAbilityTransform;

  Ref<GenericButton> tooltipButton;
  Ref<Object> tooltipContainer;
  Ref<Engine::Label> toolTipText;
  Engine::LocalisedText toolTipTextLocalizedString;

  void ArrangeUI();  // for the level that starts
  // Takes the total, not the change, since the arc is set from this value alone.
  void OnPropellerSpawnPointUpdated(float value);
  // Dispatches PropellerGenerationAnimationFinished with both arguments when the propeller has landed.
  void OnPlayPropellerGenerationAnimation(const Ref<BoardCell>& targetBoardCell, const Action<>& onComplete);
  void SetWingsAnimation(bool status) { propellerWingsParticleContainer->SetActive(status); }
  void ChangeCanvasOverrideState(bool shouldOverride);
  static float GetRadialFillAmount(int value);

  void OnCreated() override;
  void OnFrame() override;

 private:
  // Seconds after which a flight counts as landed, wherever the propeller is.
  static constexpr float PropellerPlacementMovementMaxDuration = 4;

  void PlayPropellerFlashflashParticles();
  void StopPropellerUIAnimation();
  void BeginPropellerUIAnimationIdle();
  void BeginPropellerUIAnimationGeneration();
  void OnPropellerUIGenerationComplete();
  void ResetPropellerUIAnimations();
  // Needs _targetBoardCell to be set, because it reads the cell's position.
  void StartFlight();
  void Fly();
  void StopFlight();

  void OnLockedContainerButtonClicked();
  void OnTooltipButtonClicked();
  void OnPropellerTooltipBgClicked();
  void HandleTutorialInputs();
  void ResetTooltipVariablesAndClose();
  void OnTooltipClosed() { tooltipContainer->SetActive(false); }

  // Kept so that a new value or a new level can stop a fill that is still running.
  Engine::Tween _fillTween;
  // False while the generation animation plays; a request that arrives then has to wait.
  bool _isPropellerUIGenerationCompleted = true;
  bool _isPropellerOnBoardGenerationRequested = false;  // while the generation animation was still running
  // The cell and the callback of the latest request. They stay set after the landing, until
  // another request replaces them.
  Ref<BoardCell> _targetBoardCell;
  Action<> _onComplete;

  bool _isPlayingPropellerPlacement = false;
  Vec3 _propellerPlacementTargetUIPosition;
  // The timer starts each flight at 0 and grows by the multiplier per second. StartFlight replaces
  // the 0.3 before the first step.
  float _rotationAngleTimer = 0, _rotationAngleTimerMultiplier = 0.3f;
  // Distance per second: a frame of 0.02 seconds hands a step of 0.2 to the steering.
  float _forwardSpeed = 10;
  float _propellerPlacementFlyTime = 0;

  // Seconds the tooltip has been open, and the limit at which it closes by itself.
  float _tooltipTimer = 0, _tooltipDuration = 3;
  // False from a press on the tooltip's background until that press is released.
  bool _canCloseTooltipWithDownInput = true;
  bool _isTooltipClosedWithDownInput = false;  // so that the click of that same press does not open it again
  // Off from the start of the tutorial level until a flight has landed.
  bool _canTriggerPropellerTooltip = true;

  BOOST_DESCRIBE_CLASS(PropellerPlatform, (Component),
                       (canvas, containerGo, lockedContainerGo, lockedContainerButton, unlockedLocalizedString,
                        propellerPlatformNormalLevelHoleContainer, propellerPlatformHardLevelHoleContainer,
                        propellerPlatformVeryHardLevelHoleContainer, platformBottomPartImage,
                        platformBottomPartNormalLevelSprite, platformBottomPartHardLevelSprite,
                        platformBottomPartVeryHardLevelSprite, propellerProgressBarImage, propellerUISkeletonAnimation,
                        propellerUIGenerationAnimationReferenceAsset, propellerUIIdleAnimationReferenceAsset,
                        propellerPlacementAnimationImage, propellerPlacementSkeletonAnimation,
                        propellerPlacementAnimationReferenceAsset, propellerRingParticle,
                        propellerWingsParticleContainer, propellerFlashParticles, propellerSingleFlashParticle,
                        _isPropellerSingleFlashParticlePlaying, passiveAbilityTransform, tooltipButton,
                        tooltipContainer, toolTipText, toolTipTextLocalizedString),
                       (), ())
};
