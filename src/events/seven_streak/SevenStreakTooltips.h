#pragma once
#include "engine/text/LocalisedText.h"
#include "engine/tween/Tween.h"
#include "events/seven_streak/SevenStreakLadder.h"

// The tooltips of the steps and of the grand prize, and the tutorial that shows three of them at the first climb.
class SevenStreakTooltips : public Component {
 public:
  Ref<SevenStreakLadder> ladder;
  Ref<GenericButton> grandPrizeButton;
  int grandPrizeAlignment = 0;  // of its tooltip
  Ref<Engine::Image> tutorialDarkenBgGo;
  Engine::LocalisedText stepLocalizedString, grandPrizeLocalizedString;
  Engine::LocalisedText SevenStreakEventInnerTutorialFirstStepLocalizedString;

  void ShowTutorial();  // does nothing when it was shown before
  void ResetTutorial();
  bool IsTutorialRunning() const { return tutorialDarkenBgGo->GetObject().IsSetActive(); }

  void OnCreated() override;
  void OnDisabled() override { _tutorial.Kill(); }

 private:
  void OnSevenStreakEventStepUIItemClicked(SevenStreakEventStepUIItem& item, bool disableInputBlocking);
  void OnGrandPrizeButtonClicked(bool disableInputBlocking);
  void SetGrandPrizeOnTop(bool isOnTop) const;

  Engine::Tween _tutorial;

  BOOST_DESCRIBE_CLASS(SevenStreakTooltips, (Component),
                       (ladder, grandPrizeButton, grandPrizeAlignment, tutorialDarkenBgGo, stepLocalizedString,
                        grandPrizeLocalizedString, SevenStreakEventInnerTutorialFirstStepLocalizedString),
                       (), ())
};
