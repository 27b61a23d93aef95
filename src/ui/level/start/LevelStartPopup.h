/*
 * Declares a popup that gets its references, texts, pictures and layout numbers from outside,
 * through public fields that are listed again in the description at its end. The private methods
 * each draw or update a part of it from saved data and the remote config, so little state is kept
 * here: just two tweens and the input blocks that go with them. The streak helpers are static,
 * which lets the win streak info popup show the same count without holding an instance.
 */
#pragma once
#include <vector>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/text/Label.h"
#include "engine/text/LocalisedText.h"
#include "engine/tween/Tween.h"
#include "events/progressive/popup/DoubleRewardToolTip.h"
#include "ui/level/hud/OpenMissions.h"
#include "ui/level/start/ALevelStartPopup.h"
#include "ui/level/start/BoosterUIItem.h"
#include "ui/level/start/LockedBoosterTooltip.h"
#include "ui/manager/UIInputBlockController.h"
#include "ui/widgets/controls/GenericButton.h"
#include "ui/widgets/images/SlicedFilledImage.h"

// The popup before a normal level: its goals, the boosters to take along, the win streak and the double-rewards boost.
class LevelStartPopup : public ALevelStartPopup {
 public:
  Ref<OpenMissions> goals;

  Ref<Object> basePopupHeaderRT;
  // One height for each level skin. AdJustHardnessText picks one and puts the header at x 0.
  float normalLevelHeaderPosY = 0, hardLevelHeaderPosY = 0, veryHardLevelHeaderPosY = 0;
  Ref<Engine::Label> levelHardnessLabelSkewText;
  Engine::LocalisedText hardLevelHardnessLocalizedString, veryHardLevelHardnessLocalizedString;
  // The first is switched off on a normal level; the second is always shown a picture chosen by
  // the skin.
  Ref<Engine::Image> levelHardnessBG, popupBackgroundSpriteRenderer;
  Engine::Sprite levelHardnessBGHardSprite, levelHardnessBGVeryHardSprite;
  Engine::Sprite normalLevelPopupBg, hardLevelPopupBg, veryHardLevelPopupBg;

  Ref<Object> contentsTransform;
  // These eight numbers form two sets of four, for an unlocked and for a locked win streak.
  // AdjustLayout takes a whole set at once, so a change to one height usually calls for a look at
  // the other three values of its set.
  float withWinStreakExtraContentBgYPos = 0, withWinStreakExtraContentHeight = 0;
  float withWinStreakStartPopupYPos = 0, withWinStreakStartPopupHeight = 0;
  float withoutWinStreakExtraContentBgYPos = 0, withoutWinStreakExtraContentHeight = 0;
  float withoutWinStreakStartPopupYPos = 0, withoutWinStreakStartPopupHeight = 0;

  // Its sorting is switched by a signal from outside, not by the popup's own methods.
  Ref<Engine::Canvas> boosterSelectionContainerCanvas;
  Ref<BoosterUIItem> rocketBoosterUIItem, bombBoosterUIItem, colorBlasterBoosterUIItem;
  Ref<Engine::Label> boostersTitle;
  Ref<LockedBoosterTooltip> lockedBoosterTooltip;

  Ref<Object> winStreakTransform, winStreakProgressBarSections;
  // Raised to the UI sorting layer by the win streak tutorial. OnDisabled ends the override if no
  // info button was clicked before.
  Ref<Engine::Canvas> winStreakCanvas;
  // Both open the same window. The second hides after a click on either, and stays hidden from the
  // start once the tutorial is saved as shown.
  Ref<GenericButton> winStreakInfoButton, winStreakOneTimeInfoButton;
  Ref<SlicedFilledImage> slicedFillImage;
  Ref<Engine::Label> fillText, winStreakUnlocksAtText;
  Engine::LocalisedText winStreakUnlockLocalizedString;
  Ref<Engine::Image> winStreakGiftImage;
  // Must not be empty; a streak beyond the end takes the last picture.
  std::vector<Engine::Sprite> winStreakGifSprites;  // by the length of the streak, from 0

  Ref<Object> doubleBoosterIndicator;
  // Empty while no double-rewards boost is active.
  Ref<Engine::Label> doubleBoostTimerText;
  Ref<GenericButton> doubleRewardTooltipButton;
  Ref<DoubleRewardToolTip> doubleRewardToolTip;

  // The configured unlock level itself already counts as unlocked.
  static bool IsWinStreakUnlocked();
  static int ShownWinStreak();  // 0 while the win streak is locked

  void OnDisabled() override;

 protected:
  void AddListeners() override;
  void On_UIOPen() override;

 private:
  void AdJustHardnessText();
  void AdjustBoosterItems();
  void AdjustWinStreakActions();
  void AdjustLevelHardnessBackground();
  void AdjustLayout();
  void AdjustButtonInteractable(bool interactable);
  void CheckForWinStreakTutorial();
  void CheckForBoosterUnlockedTutorial();
  void UpdateDoubleBoostIndicator();
  void WriteDoubleBoostTime();
  void OnWinStreakInfoButtonClicked();

  // Kept so that OnDisabled can stop them; their callbacks use this popup.
  Engine::Sequence _winStreakTutorial;
  Engine::Tween _boosterTutorial;
  // Each is set when its tutorial is scheduled and released by the tween or by OnDisabled,
  // whichever comes first. A new way to end a tutorial has to release its block too.
  InputBlock _winStreakBlock{"AnimateWinStreak"}, _boosterBlock{"BoosterUnlockedTutorial"};

  // A new public field has to be added here under its exact name, or code that walks the described
  // members will not find it.
  BOOST_DESCRIBE_CLASS(
      LevelStartPopup, (ALevelStartPopup),
      (goals, basePopupHeaderRT, normalLevelHeaderPosY, hardLevelHeaderPosY, veryHardLevelHeaderPosY,
       levelHardnessLabelSkewText, hardLevelHardnessLocalizedString, veryHardLevelHardnessLocalizedString,
       levelHardnessBG, popupBackgroundSpriteRenderer, levelHardnessBGHardSprite, levelHardnessBGVeryHardSprite,
       normalLevelPopupBg, hardLevelPopupBg, veryHardLevelPopupBg, contentsTransform, withWinStreakExtraContentBgYPos,
       withWinStreakExtraContentHeight, withWinStreakStartPopupYPos, withWinStreakStartPopupHeight,
       withoutWinStreakExtraContentBgYPos, withoutWinStreakExtraContentHeight, withoutWinStreakStartPopupYPos,
       withoutWinStreakStartPopupHeight, boosterSelectionContainerCanvas, rocketBoosterUIItem, bombBoosterUIItem,
       colorBlasterBoosterUIItem, boostersTitle, lockedBoosterTooltip, winStreakTransform, winStreakProgressBarSections,
       winStreakCanvas, winStreakInfoButton, winStreakOneTimeInfoButton, slicedFillImage, fillText,
       winStreakUnlocksAtText, winStreakUnlockLocalizedString, winStreakGiftImage, winStreakGifSprites,
       doubleBoosterIndicator, doubleBoostTimerText, doubleRewardTooltipButton, doubleRewardToolTip),
      (), ())
};
