/*
 * Declares the shared half of a tab with two modes and the hooks that each kind of board fills in.
 * The base keeps one refresh time and one scroll position for each mode, and calls the hooks with
 * the mode they should work on.
 */
#pragma once
#include "social/leaderboards/LeaderboardBoards.h"
#include "social/leaderboards/ui/LeaderboardContainer.h"
#include "ui/widgets/controls/GenericButton.h"

// A board of players or of teams, of the whole world or of the player's region.
class LeaderboardContainerWithRegion : public LeaderboardContainer {
 public:
  Ref<GenericButton> globalButton, regionButton;
  Ref<Object> globalButtonSelected, regionButtonSelected;

  void GetData(bool forceUpdate, bool onlySelectedLeaderboardMode) override;

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  void UpdatePlayer() override;
  // Starts no fetch itself; it clears both times so that the next unforced GetData finds the
  // selected mode due.
  void FetchAtNextVisit() { _states[0].LastRefreshTime = _states[1].LastRefreshTime = {}; }

  // What the two kinds of boards differ in.
  virtual LeaderboardRows& Board(LeaderboardMode mode) = 0;
  virtual bool UpdatePlayerIn(LeaderboardMode mode) = 0;  // whether the place has changed
  // An implementation must fill the board before it calls onComplete with true, and must call it
  // with false when the read fails.
  virtual void Fetch(LeaderboardMode mode, const Action<bool>& onComplete) = 0;
  virtual void ReportRank(LeaderboardMode mode, int rank) = 0;

 private:
  static constexpr LeaderboardMode Modes[] = {LeaderboardMode::Global, LeaderboardMode::Regional};
  struct ModeState {
    DateTime LastRefreshTime;
    float ContentPosition = 0;
  };
  // The comparison serves as the index: Regional gives 1, Global gives 0.
  ModeState& StateOf(LeaderboardMode mode) { return _states[mode == LeaderboardMode::Regional]; }
  void OnTabButtonClicked(LeaderboardMode mode);
  void ShowMode();
  void OnFetched(LeaderboardMode mode, bool isRead);

  LeaderboardMode _leaderboardMode = LeaderboardMode::Global;
  ModeState _states[2];
  BOOST_DESCRIBE_CLASS(LeaderboardContainerWithRegion, (LeaderboardContainer),
                       (globalButton, regionButton, globalButtonSelected, regionButtonSelected), (), ())
};
