#pragma once
#include "events/framework/ClockIconAnimator.h"
#include "social/leaderboards/widgets/LeaderboardUIItemPlayerWithTeamAndReward.h"
#include "social/leaderboards/widgets/RankingList.h"
#include "ui/framework/AWindowController.h"

// Base of the popups that show the ranking of a league or race with a reward for each rank (docs/rankings.md). Its
// template is built on "leaderboards/Popup". A popup arranges its header and buttons for the state it is in:
//
//   void BadgeRaceEventPopup::ArrangeUI(bool) {
//     ShowState(isFinished ? State::Collect : State::Running);
//     rankingList->Show(entries);
//   }
class ALeaderboardPopup : public AWindowController<> {
 public:
  Ref<RankingList> rankingList;
  Ref<ClockIconAnimator> clockIconAnimator;
  Ref<Object> timerContainer, finishedHeaderContainer;
  Ref<Engine::Label> timerText;
  Ref<Object> bottomPanel;  // below the list, with the buttons of a finished ranking
  Ref<Object> closeButtonContainer, collectButtonContainer, continueButtonContainer;
  Ref<GenericButton> closeButton, collectButton, continueButton, infoButton;
  Engine::LocalisedText rewardsLocalizedString;  // title of the reward popup after collecting

 protected:
  enum class State {
    Running,   // the remaining time, the info and the close button
    Collect,   // finished, and a reward waits
    Continue,  // finished without a reward
  };
  // Shows what belongs to the state and makes room for the bottom panel.
  void ShowState(State state);
  // Also turns the clock, unless no time is left.
  void ShowRemainingTime(std::chrono::microseconds left);

  virtual void OnInfoButtonClicked() = 0;
  virtual void OnCloseButtonClicked() = 0;
  virtual void OnCollectButtonClicked() = 0;
  virtual void OnContinueButtonClicked() = 0;
  virtual void ArrangeUI(bool isCalledFromUIOpen) = 0;

  void AddListeners() override;
  void On_UIOPen() override;

 private:
  static void ShowRewards(LeaderboardUIItem& row, GenericButton& button);

  float _listBottom = 0;  // while there is no bottom panel
  BOOST_DESCRIBE_CLASS(ALeaderboardPopup, (AWindowController<>),
                       (rankingList, clockIconAnimator, timerContainer, finishedHeaderContainer, timerText, bottomPanel,
                        closeButtonContainer, collectButtonContainer, continueButtonContainer, closeButton,
                        collectButton, continueButton, infoButton, rewardsLocalizedString),
                       (), ())
};
