#pragma once
#include "engine/text/Label.h"
#include "engine/text/LocalisedText.h"
#include "events/framework/ClockIconAnimator.h"
#include "ui/widgets/controls/GenericButton.h"

// The home page's button that shows the player's rank in the endless league and the time that is left of it.
class MainMenuLeagueButton : public Component {
 public:
  Ref<GenericButton> endlessLeagueButton;
  Ref<Engine::Label> endlessLeagueRankText, endlessLeagueTimerText;
  Ref<ClockIconAnimator> endlessLeagueClockIconAnimator;
  Engine::LocalisedText rankString, endlessLeagueTimerCompletedLocalizedString;

  static void FetchLeaderboard(const Action<>& onComplete = {});

  void OnMenuOpened();
  void ShowRank();
  void UpdateRemainingTime();  // the home page calls it once a second

  void OnCreated() override;

 private:
  bool _isLeaderboardFetchRequestedForTimeEnd = false;  // once for each opening of the menu

  BOOST_DESCRIBE_CLASS(MainMenuLeagueButton, (Component),
                       (endlessLeagueButton, endlessLeagueRankText, endlessLeagueTimerText,
                        endlessLeagueClockIconAnimator, rankString, endlessLeagueTimerCompletedLocalizedString),
                       (), ())
};
