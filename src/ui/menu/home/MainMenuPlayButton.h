/*
 * Declares the play button component that the home page uses twice, with the same code and
 * different parts assigned. The sprites and texts come in sets, one for each level skin, from
 * which ShowLevel picks. The button keeps no state of its own about the level or the reward: what
 * it shows is as fresh as the last call from the page.
 */
#pragma once
#include <chrono>

#include "engine/canvas/Image.h"
#include "engine/text/Label.h"
#include "engine/text/LocalisedText.h"
#include "events/framework/ClockIconAnimator.h"
#include "ui/menu/home/DoubleBoostMenuItemAnimator.h"
#include "ui/widgets/controls/GenericButton.h"

// A play button of the home page, with the level's number and difficulty and the double-rewards indicator.
// The home page has a large one for use alone and a smaller one that stands beside a second button.
class MainMenuPlayButton : public Component {
 public:
  Ref<GenericButton> playButton;
  Ref<Engine::Image> playButtonFrame;
  // One frame for each skin. ShowLevel passes them on in the order normal, hard, very hard.
  Engine::Sprite playButtonNormalLevelOuterImage, playButtonHardLevelOuterImage, playButtonVeryHardLevelOuterImage;
  Ref<Engine::Label> playButtonLevelText, playButtonLevelDifficultyText;
  Ref<Engine::Image> difficultyPlate;  // holds the difficulty text
  // There is no plate for a normal level, as the whole plate is hidden then.
  Engine::Sprite hardPlateSprite, veryHardPlateSprite;
  // levelString and endlessLeaguePlayTextLocalization are followed by a number; the other two
  // stand alone as the whole text.
  Engine::LocalisedText levelString, leagueString, endlessLeaguePlayTextLocalization,
      connectItemsGameModeLocalizedString;
  Engine::LocalisedText hardLevelDifficultyLocalizedString, veryHardLevelDifficultyLocalizedString;

  Ref<Object> doubleBoostContainer, doubleBoostParticleContainer;
  // Not used by the button itself. MainMenuPanel hands it out to code that animates the indicator.
  Ref<DoubleBoostMenuItemAnimator> doubleBoostMenuItem;
  Ref<Engine::Label> doubleBoostTimerText;
  Ref<ClockIconAnimator> doubleBoostClockIconAnimator;

  void ShowLevel(bool isEndlessLeague);
  // Switches the container and its particles together and leaves the timer text alone.
  void ShowDoubleBoost(bool isShown);
  // Changes the text and triggers the clock icon, but does not make a hidden indicator visible.
  void ShowDoubleBoostTime(std::chrono::microseconds remaining);

  void OnCreated() override;

 private:
  BOOST_DESCRIBE_CLASS(MainMenuPlayButton, (Component),
                       (playButton, playButtonFrame, playButtonNormalLevelOuterImage, playButtonHardLevelOuterImage,
                        playButtonVeryHardLevelOuterImage, playButtonLevelText, playButtonLevelDifficultyText,
                        difficultyPlate, hardPlateSprite, veryHardPlateSprite, levelString, leagueString,
                        endlessLeaguePlayTextLocalization, connectItemsGameModeLocalizedString,
                        hardLevelDifficultyLocalizedString, veryHardLevelDifficultyLocalizedString,
                        doubleBoostContainer, doubleBoostParticleContainer, doubleBoostMenuItem, doubleBoostTimerText,
                        doubleBoostClockIconAnimator),
                       (), ())
};
