#pragma once
#include "events/framework/ClockIconAnimator.h"
#include "social/leaderboards/widgets/LeaderboardUIItemPlayerWithTeamAndReward.h"
#include "social/leaderboards/widgets/RankingList.h"
#include "ui/framework/AWindowController.h"
#include "ui/popups/BasePopupController.h"

// The parts of a leaderboard popup, which the template "leaderboards/Popup" binds.
class LeaderboardPopupParts : public Component {
 public:
  Ref<BasePopupController> basePopupController;
  Ref<RankingList> rankingList;
  Ref<ClockIconAnimator> clockIconAnimator;
  Ref<Object> timerContainer, finishedHeaderContainer;
  Ref<Engine::Label> timerText;
  Ref<Object> bottomPanel;  // below the list, with the buttons of a finished ranking
  Ref<GenericButton> closeButton, collectButton, continueButton, infoButton;
  Ref<Object> waitingForResultsContainer;  // covers the list until the backend has counted
  Ref<ClockIconAnimator> waitingForResultsClockIconAnimator;
  Ref<Engine::Label> waitingForResultsEtaText;

  enum class State {
    Running,   // the remaining time, the info and the close button
    Collect,   // finished, and a reward waits
    Continue,  // finished without a reward
  };
  // Shows what belongs to the state, makes room for the bottom panel and uncovers the list.
  void ShowState(State state);
  // Also turns the clock, unless no time is left.
  void ShowRemainingTime(std::chrono::microseconds left);
  // Covers the list and turns the clock of the cover.
  void ShowWaitingForResults(int etaSeconds);

  void OnCreated() override { _listBottom = rankingList->GetObject().GetRect().Bottom(); }

 private:
  float _listBottom = 0;  // while there is no bottom panel
  BOOST_DESCRIBE_CLASS(LeaderboardPopupParts, (Component),
                       (basePopupController, rankingList, clockIconAnimator, timerContainer, finishedHeaderContainer,
                        timerText, bottomPanel, closeButton, collectButton, continueButton, infoButton,
                        waitingForResultsContainer, waitingForResultsClockIconAnimator, waitingForResultsEtaText),
                       (), ())
};

// Base of the popups that show the ranking of a league or race with a reward for each rank. docs/rankings.md has an
// example.
class ALeaderboardPopup : public AWindowController<> {
 public:
  Ref<LeaderboardPopupParts> parts;
  Engine::LocalisedText rewardsLocalizedString;  // title of the reward popup after collecting

 protected:
  using State = LeaderboardPopupParts::State;

  virtual void OnInfoButtonClicked() = 0;
  virtual void OnCloseButtonClicked() = 0;
  virtual void OnCollectButtonClicked() = 0;
  virtual void OnContinueButtonClicked() = 0;
  // Shows the present state and its rows; also called by the popup itself when its data has changed.
  virtual void ArrangeUI(bool isCalledFromUIOpen) = 0;

  void AddListeners() override;
  void On_UIOPen() override;

 private:
  static void ShowRewards(LeaderboardUIItem& row, GenericButton& button);

  BOOST_DESCRIBE_CLASS(ALeaderboardPopup, (AWindowController<>), (parts, rewardsLocalizedString), (), ())
};
