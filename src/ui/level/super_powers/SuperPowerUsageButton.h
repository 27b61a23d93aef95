/*
 * Declares the component behind one super power's button in the level. The public references and
 * art are set from outside, and the public methods move the button between its looks: level skin,
 * count, tutorial, and the selection state with its way back. Signal and click handlers stay
 * private, next to the lock flag that they share with those methods.
 */
#pragma once
#include "engine/canvas/Canvas.h"
#include "engine/skeleton/SkeletonGraphic.h"
#include "engine/text/Label.h"
#include "engine/text/LocalisedText.h"
#include "foundation/enums/GameTypes.h"
#include "ui/widgets/controls/GenericButton.h"
#include "ui/widgets/images/AdvancedImage.h"

// The fixed underlying type makes this a complete type, so the handler below can take it by value
// without the tutorial header. It must stay the same as in the full definition.
enum class TutorialType : int;

// The button of one super power: locked, with a count, with a plus sign when none is left, selected, or in a tutorial.
class SuperPowerUsageButton : public Component {
 public:
  Ref<Engine::Canvas> canvas;
  Ref<GenericButton> button;
  Ref<Engine::Image> buttonInnerImage;
  // One colour per difficulty, in the same three steps as the background sprites below: normal,
  // hard, very hard. A new step needs an entry in both.
  Color buttonInnerImageNormalLevelColor, buttonInnerImageHardLevelColor, buttonInnerImageVeryHardLevelColor;
  Ref<Engine::Image> backgroundImage;
  Engine::Sprite normalLevelBgSprite, hardLevelBgSprite, veryHardLevelBgSprite;
  Ref<Object> superPowerSelectedFxGo, iconContainerGo, lockedImageGo;
  Ref<Object> tutorialArrowImageGo, circleImageGo, plusGo, freeImageGo;
  Ref<Engine::Image> superPowerImage;
  Ref<Engine::Label> countText;
  SuperPowerType superPowerType = {};
  Ref<Engine::SkeletonGraphic> rowBreakerUISkeleton;  // only the row breaker has one
  std::string rowBreakerUISkeletonAnimation;
  Engine::LocalisedText unlockedLocalizedString;

  // The field is named by a string, so renaming rowBreakerUISkeleton means changing it here too.
  // Code that uses the skeleton has to test it first.
  static constexpr Engine::Note Notes[] = {{"rowBreakerUISkeleton", Engine::MayBeUnbound}};

  // Applies the level's skin and undoes what a level that ended during a selection or an effect has left.
  void OnLevelLoaded();
  void UpdateValue(SuperPowerType updatedSuperPowerType, int amount);
  void PrepareForTutorial(int tutorialStep);
  void PrepareForSuperPowerSelection();
  void RestoreFromSuperPowerSelectedState();
  void ArrangeCanvasSorting(bool forTutorial);
  // Dereferences without a test, so superPowerImage has to be bound before the first call.
  Engine::Image& GetSuperPowerImage() const { return *superPowerImage; }

  void OnCreated() override;

 private:
  void OnButtonClicked();
  void TutorialManager_OnTutorialStateChanged(bool status, TutorialType tutorialType);
  void OnRequestChangeTileBreakerButtonImageVisibility(SuperPowerType superPowerTypeToChange, bool value);
  void PlayRowBreakerLaunch();
  void ShowIcon(bool isShown);
  void SetClickType(ButtonClickType typeWhenUnlocked);

  // Not in the described list below, so it holds run-time state only and starts as false.
  bool _isLocked = false;

  // The lists name the public, protected and private members in that order. A new public field
  // stays invisible to reflection until it is added to the first one.
  BOOST_DESCRIBE_CLASS(SuperPowerUsageButton, (Component),
                       (canvas, button, buttonInnerImage, buttonInnerImageNormalLevelColor,
                        buttonInnerImageHardLevelColor, buttonInnerImageVeryHardLevelColor, backgroundImage,
                        normalLevelBgSprite, hardLevelBgSprite, veryHardLevelBgSprite, superPowerSelectedFxGo,
                        iconContainerGo, lockedImageGo, tutorialArrowImageGo, circleImageGo, plusGo, freeImageGo,
                        superPowerImage, countText, superPowerType, rowBreakerUISkeleton, rowBreakerUISkeletonAnimation,
                        unlockedLocalizedString),
                       (), ())
};
