#pragma once
#include "events/team_battle/TeamBattleEventData.h"
#include "social/leaderboards/widgets/RankingList.h"

BOOST_DEFINE_ENUM_CLASS(TeamBattlePanelGridType, Teams, MyTeam)

// One of the two rankings of the team battle: the teams of the group, or the members of the player's team.
class TeamBattlePanelGrid : public Component {
 public:
  TeamBattlePanelGridType teamBattlePanelGridType = {};
  Ref<RankingList> rankingList;
  // They stand above those who have no maps yet, and above those who do not take part.
  Ref<Object> nonContributorNotification, nonParticipantNotification;
  Ref<Object> aloneHint;  // for a team of one

  void ArrangeUI(const TeamBattleEventLocalData& data);

 private:
  std::vector<RankingList::Group> TeamGroups(const TeamBattleEventLocalData& data) const;
  std::vector<RankingList::Group> MemberGroups(const TeamBattleEventLocalData& data) const;

  BOOST_DESCRIBE_CLASS(TeamBattlePanelGrid, (Component),
                       (teamBattlePanelGridType, rankingList, nonContributorNotification, nonParticipantNotification,
                        aloneHint),
                       (), ())
};
