/*
 * Declares the controller that holds the parts of the bar and fits them to each level. The public
 * fields are the bound scene parts and their sprites per skin, and the description at the end
 * lists them by name for reflection. The protected hooks subscribe to signals, record the original
 * layout and apply it on opening; the private handlers then react to the signals. The controller
 * also fills the anchors of its second base class from the meter and the three buttons.
 */
#pragma once
#include "board/specials/SuperPowerPanelAnchors.h"
#include "engine/particles/ParticleSystem.h"
#include "foundation/enums/BoardState.h"
#include "ui/framework/APanelController.h"
#include "ui/level/super_powers/PropellerPlatform.h"
#include "ui/level/super_powers/SuperPowerUsageButton.h"

// The bar below the board: the propeller meter, the three super powers and the settings button. A connect-items level
// shows only a settings button and a skip button.
class SuperPowerPanelController : public APanelController<>, public SuperPowerPanelAnchors {
 public:
  using Particles = std::vector<Ref<Engine::ParticleSystem>>;

  // Gets another x and width in a level without the meter, and is hidden in a connect-items level.
  Ref<Object> superPowerUsageButtonsParent;
  // ButtonOf maps each super power type to one of these.
  Ref<SuperPowerUsageButton> tileBreakerButton, rowBreakerButton, columnBreakerButton;
  // ShowPartsForLevel activates one of the two and deactivates the other.
  Ref<Object> settingsButtonParent, settingsButtonParentConnectItemsLevel;
  // Both lead to the same click handler.
  Ref<GenericButton> settingsButton, settingsButtonConnectItemsLevel;
  Ref<Engine::Image> settingsButtonBgImage, settingsButtonInsideImage;
  // One sprite per level skin; ApplySkin makes the choice, here and for the other groups of three.
  Engine::Sprite settingsButtonBgNormalLevelBgSprite, settingsButtonBgHardLevelBgSprite,
      settingsButtonBgVeryHardLevelBgSprite;
  Engine::Sprite settingsButtonNormalLevelInsideSprite, settingsButtonHardLevelInsideSprite,
      settingsButtonVeryHardLevelInsideSprite;
  // The bar is one image; the other two are for a bar that is drawn in parts.
  Ref<Engine::Image> backgroundLeftSideImage, backgroundRightSideImage, backgroundTailImage;
  // Used for all the background images, so the parts of a divided bar look alike.
  Engine::Sprite normalLevelBgSprite, hardLevelBgSprite, veryHardLevelBgSprite;
  // Its whole object is switched off in a level without the meter, while its container and locked
  // look are left to the platform itself.
  Ref<PropellerPlatform> propellerPlatform;
  // Its width is also the distance by which the right side of the background moves when there is
  // no meter.
  Ref<Engine::Image> propellerEnabledBottomPlatformImage;
  Engine::Sprite normalLevelPropellerBottomPlatformBgSprite, hardLevelPropellerBottomPlatformBgSprite,
      veryHardLevelPropellerBottomPlatformBgSprite;
  // OnSuperpowerButtonAnimationRequested plays the list that belongs to the requested type.
  Particles tileBreakerButtonParticleSystems, rowBreakerButtonParticleSystems, columnBreakerButtonParticleSystems;
  // Handed to PropellerSpawnController in AddListeners; the controller does not play it itself.
  Ref<Engine::ParticleSystem> propellerFillGlow;
  Ref<Object> connectItemGameModeSkipButtonContainer;
  Ref<GenericButton> connectItemGameModeSkipButton;

  // Names the fields that a layout may leave empty, so code that dereferences them has to check
  // for null. The names are plain strings: renaming a field means changing them too.
  static constexpr Engine::Note Notes[] = {{"backgroundRightSideImage", Engine::MayBeUnbound},
                                           {"backgroundTailImage", Engine::MayBeUnbound}};

 protected:
  // Has to run before On_UIOPen, because it records the positions that the layout starts from.
  void AddListeners() override;
  void On_UIOPen() override;

 private:
  SuperPowerUsageButton* ButtonOf(SuperPowerType type) const;  // null for an unknown type
  void ListenToPropellerSignals();
  void ArrangeLayout();
  void ApplySkin();
  void ShowPartsForLevel();
  void HandleEvent_SettingsButtonClicked();
  void OnBoardStateChanged(BoardState oldState, BoardState newState);
  void OnSuperpowerButtonAnimationRequested(SuperPowerType superPowerType);

  // The layout as it was before the first change, recorded in AddListeners. ArrangeLayout reads
  // these values but does not write them, so they serve as the base each time the panel opens.
  float _superPowerUsageButtonsParentOriginalXPosition = 0, _superPowerUsageButtonsParentOriginalWidth = 0;
  float _settingsButtonOriginalXPosition = 0, _backgroundRightSideOriginalXPosition = 0;

  // A new public field has to be added to this list as well, or reflection will not find it.
  BOOST_DESCRIBE_CLASS(
      SuperPowerPanelController, (APanelController<>),
      (superPowerUsageButtonsParent, tileBreakerButton, rowBreakerButton, columnBreakerButton, settingsButtonParent,
       settingsButtonParentConnectItemsLevel, settingsButton, settingsButtonConnectItemsLevel, settingsButtonBgImage,
       settingsButtonInsideImage, settingsButtonBgNormalLevelBgSprite, settingsButtonBgHardLevelBgSprite,
       settingsButtonBgVeryHardLevelBgSprite, settingsButtonNormalLevelInsideSprite,
       settingsButtonHardLevelInsideSprite, settingsButtonVeryHardLevelInsideSprite, backgroundLeftSideImage,
       backgroundRightSideImage, backgroundTailImage, normalLevelBgSprite, hardLevelBgSprite, veryHardLevelBgSprite,
       propellerPlatform, propellerEnabledBottomPlatformImage, normalLevelPropellerBottomPlatformBgSprite,
       hardLevelPropellerBottomPlatformBgSprite, veryHardLevelPropellerBottomPlatformBgSprite,
       tileBreakerButtonParticleSystems, rowBreakerButtonParticleSystems, columnBreakerButtonParticleSystems,
       propellerFillGlow, connectItemGameModeSkipButtonContainer, connectItemGameModeSkipButton),
      (), ())
};
