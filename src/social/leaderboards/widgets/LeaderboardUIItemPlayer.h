#pragma once
#include "social/leaderboards/widgets/LeaderboardUIItem.h"
#include "ui/widgets/controls/ProfileFrame.h"

// A player's row with the profile frame and the name of the team.
class LeaderboardUIItemPlayerWithTeam : public LeaderboardUIItem {
 public:
  Ref<ProfileFrame> profileFrame;
  Ref<Engine::Label> teamNameText;
  Ref<Object> teamNameShineScrollerGo;

  void SetName(const std::string& name) override;
  void SetRankOfItem(int rank) override;

 protected:
  void OnInitialized(const RankingEntry& entry) override;

 private:
  void UpdateFrame();

  PlayerNameStyle _teamNameStyle;
  BOOST_DESCRIBE_CLASS(LeaderboardUIItemPlayerWithTeam, (LeaderboardUIItem),
                       (profileFrame, teamNameText, teamNameShineScrollerGo), (), ())
};

// The same with the score in the endless league, for players who have one.
class LeaderboardUIItemPlayer : public LeaderboardUIItemPlayerWithTeam {
 public:
  Ref<Object> endlessScoreGO;
  Ref<Engine::Label> endlessScoreText;
  bool displayEndlessScoreIfExists = true;

 protected:
  void OnInitialized(const RankingEntry& entry) override;

 private:
  BOOST_DESCRIBE_CLASS(LeaderboardUIItemPlayer, (LeaderboardUIItemPlayerWithTeam),
                       (endlessScoreGO, endlessScoreText, displayEndlessScoreIfExists), (), ())
};
