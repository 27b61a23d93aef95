#pragma once
#include "engine/text/LocalisedText.h"
#include "social/leaderboards/LeaderboardBoards.h"
#include "social/leaderboards/ui/LeaderboardContainer.h"
#include "social/leaderboards/ui/LeaderboardWeeklyGrid.h"

// The weekly board. After a week has ended it shows the result until the player has claimed the reward or continued;
// nothing is fetched meanwhile.
class WeeklyLeaderboardContainer : public LeaderboardContainer {
 public:
  Ref<LeaderboardWeeklyGrid> weeklyGrid;
  Ref<Object> bottomLayout, continueButtonContainer, claimButtonContainer;
  Ref<GenericButton> continueButton, claimButton;
  Ref<Object> linkShareButtonContainer, fbLoginButtonContainer;
  Ref<GenericButton> linkShareButton, fbLoginButton;
  Engine::LocalisedText weeklyRewardClaimText;  // title of the reward popup
  Ref<Object> weeklyLockedPanel;                // covers the board below its level
  Ref<Engine::Label> unlocksAtText;
  Engine::LocalisedText unlocksAtLocalizedString;

  bool ExistsRemotely() const override;
  bool HasBoard() const override;
  void SelectLeaderboard() override;
  void GetData(bool forceUpdate, bool onlySelectedLeaderboardMode) override;
  bool IsClaimOrContinueButtonActive() const { return _board.IsFinished && ExistsRemotely(); }

  void OnCreated() override;
  void OnEnabled() override;

 protected:
  void UpdatePlayer() override;

 private:
  enum class Bar { Hidden, Social, Claim, Continue };
  void ShowBar(Bar bar);
  void ShowSocialBar();  // only below a board, and while the player is not logged in
  void ShowLockState();
  void ShowWeek(const LeaderboardWeeklyData& week, bool isFinished);
  void OnCurrentWeek(DateTime asked, const LeaderboardWeeklyData& week);
  void OnRunningWeek(const LeaderboardWeeklyData& week);
  void OnFinishedWeek(const LeaderboardWeeklyData& week);
  void BeginNextWeek();
  void OnClaimButtonClicked();
  void OnContinueButtonClicked();

  std::vector<LeaderboardFriend> _rows;
  WeeklyBoard _board{_rows};
  DateTime _lastRefreshTime;
  BOOST_DESCRIBE_CLASS(WeeklyLeaderboardContainer, (LeaderboardContainer),
                       (weeklyGrid, bottomLayout, continueButtonContainer, claimButtonContainer, continueButton,
                        claimButton, linkShareButtonContainer, fbLoginButtonContainer, linkShareButton, fbLoginButton,
                        weeklyRewardClaimText, weeklyLockedPanel, unlocksAtText, unlocksAtLocalizedString),
                       (), ())
};
