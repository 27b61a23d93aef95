#pragma once
#include <string>

#include "engine/text/Label.h"
#include "events/framework/ClockIconAnimator.h"
#include "ui/widgets/controls/GenericButton.h"

// A tab of the leaderboards page.
class LeaderboardTabButton : public Component {
 public:
  Ref<GenericButton> button;
  Ref<Object> activeButton;     // the look of the selected tab
  std::string clickButtonName;  // in the click event

  void SetActive(bool active) { activeButton->SetActive(active); }

 private:
  BOOST_DESCRIBE_CLASS(LeaderboardTabButton, (Component), (button, activeButton, clickButtonName), (), ())
};

// The tab of the weekly board, with the time that is left.
class LeaderboardTabButtonWeekly : public LeaderboardTabButton {
 public:
  Ref<Object> timer;
  Ref<Engine::Label> remainingTimeText;
  Ref<ClockIconAnimator> clockIconAnimator;

  void OnCreated() override;
  void OnFrame() override;

 private:
  void OnUpdateWeeklyLeaderboardTabButtonTimer(int seconds);

  DateTime _endTime;  // by the device's local clock
  float _updateTimeValue = 0;
  BOOST_DESCRIBE_CLASS(LeaderboardTabButtonWeekly, (LeaderboardTabButton),
                       (timer, remainingTimeText, clockIconAnimator), (), ())
};
