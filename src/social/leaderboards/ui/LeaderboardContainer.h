#pragma once
#include "social/leaderboards/LeaderboardData.h"
#include "social/leaderboards/widgets/LeaderboardGrid.h"

// Base of the contents of the leaderboards page, one for each tab. It fetches its board, shows it, and keeps the
// player's row up to date between two fetches.
class LeaderboardContainer : public Component {
 public:
  Ref<LeaderboardGrid> leaderboardGrid;
  LeaderboardType leaderboardType = {};

  virtual bool ExistsRemotely() const { return true; }
  virtual bool HasBoard() const { return true; }  // the page opens on the first tab that has one
  virtual void SelectLeaderboard() { GetObject().SetActive(true); }
  void UnselectLeaderboard() { GetObject().SetActive(false); }
  // Without force, a board is fetched again only after a while. The page may ask for all modes of a board.
  virtual void GetData(bool forceUpdate, bool onlySelectedLeaderboardMode) = 0;
  void ScrollToTop() { leaderboardGrid->ScrollToTop(); }
  void CloseOperationGO() { leaderboardGrid->CloseOperationGO(); }

  // An override calls the base.
  void OnCreated() override;

 protected:
  // The player's level, name, team or look may have changed.
  virtual void UpdatePlayer() = 0;
  // Also notes the time when it is due.
  static bool HasEnoughTimePassed(DateTime& lastRefreshTime);
  static void SendClick(const char* buttonName);

 private:
  BOOST_DESCRIBE_CLASS(LeaderboardContainer, (Component), (leaderboardGrid, leaderboardType), (), ())
};
