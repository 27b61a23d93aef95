#pragma once
#include "engine/text/LocalisedText.h"
#include "social/leaderboards/LeaderboardData.h"
#include "social/leaderboards/ui/WeeklyLeaderboardRewardContainer.h"
#include "social/leaderboards/widgets/LeaderboardGrid.h"
#include "social/leaderboards/widgets/LeaderboardUIItemPlayer.h"

// A place on the podium of the weekly board, with its rewards.
class LeaderboardUIPodiumItem : public LeaderboardUIItemPlayerWithTeam {
 public:
  Engine::LocalisedText scoreLocalized;  // stands before the score
  Ref<WeeklyLeaderboardRewardContainer> weeklyLeaderboardRewardContainer;

 protected:
  void OnInitialized(const RankingEntry& entry) override;

 private:
  BOOST_DESCRIBE_CLASS(LeaderboardUIPodiumItem, (LeaderboardUIItemPlayerWithTeam),
                       (scoreLocalized, weeklyLeaderboardRewardContainer), (), ())
};

// The weekly board: the first places stand on a podium above the list.
class LeaderboardWeeklyGrid : public LeaderboardGrid {
 public:
  std::vector<Ref<LeaderboardUIPodiumItem>> podium;  // in rank order; gridFirstItemRank follows them

  void UpdateView() override;
  void UpdateRewards(const std::vector<LeaderboardWeeklyReward>& rewards);

  void OnCreated() override;

 private:
  BOOST_DESCRIBE_CLASS(LeaderboardWeeklyGrid, (LeaderboardGrid), (podium), (), ())
};
