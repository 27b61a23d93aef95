#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/frame/Time.h"
#include "foundation/records/BackendRecords.h"

// The records that the backend sends about the team battle, in the format of the interface.

struct TeamBattleEventTeam {
  std::string tID, tL, tN;  // id, logo, name
  int map = 0;              // gained by the team
  BOOST_DESCRIBE_CLASS(TeamBattleEventTeam, (), (tID, tL, tN, map), (), ())
};

struct TeamBattleEventUser {
  std::string userID, fbID, username;
  int level = 0;
  int map = 0;  // -1: does not take part
  std::string logoFrameID, usernameEffectID;
  BOOST_DESCRIBE_CLASS(TeamBattleEventUser, (), (userID, fbID, username, level, map, logoFrameID, usernameEffectID), (),
                       ())
};

struct TeamBattleEventReward {
  int rank = 0;  // from 1
  std::string reward;
  int count = 0;  // seconds for timed rewards
  bool claimed = false;
  BOOST_DESCRIBE_CLASS(TeamBattleEventReward, (), (rank, reward, count, claimed), (), ())
};

struct PreviousTeamBattleInfo {
  std::vector<TeamBattleEventTeam> groupLeaderboard;
  std::vector<TeamBattleEventUser> teamUserleaderboard;
  int teamScore = 0;
  std::string eventID, userStatus;  // "rewarded" while a reward waits
  BOOST_DESCRIBE_CLASS(PreviousTeamBattleInfo, (),
                       (groupLeaderboard, teamUserleaderboard, teamScore, eventID, userStatus), (), ())
};

// One battle as the player sees it. Both leaderboards are in ranking order.
struct ATeamBattleEventData : Game::Common::BackendStatusMessage {
  std::string eventID;
  std::vector<TeamBattleEventTeam> groupLeaderboard;                       // the teams that fight each other
  std::vector<TeamBattleEventUser> teamUserleaderboard;                    // the members of the player's team
  std::vector<TeamBattleEventReward> leaderboardRewards, userRankRewards;  // for the ranks in either of them
  int teamScore = 0;
  std::string userStatus;
  std::optional<PreviousTeamBattleInfo> prev;
  int minTeamUserCount = 0;
  BOOST_DESCRIBE_CLASS(ATeamBattleEventData, (Game::Common::BackendStatusMessage),
                       (eventID, groupLeaderboard, teamUserleaderboard, leaderboardRewards, userRankRewards, teamScore,
                        userStatus, prev, minTeamUserCount),
                       (), ())
};

struct TeamBattleEventData : ATeamBattleEventData {
  int remainingTime = 0;          // seconds until the battle ends
  int remainingRewardedTime = 0;  // and until its rewards can no longer be claimed
  BOOST_DESCRIBE_CLASS(TeamBattleEventData, (ATeamBattleEventData), (remainingTime, remainingRewardedTime), (), ())
};

// The last answer, with its times by the device's local clock. Without an event id nothing is known yet.
struct TeamBattleEventLocalData : ATeamBattleEventData {
  Engine::DateTime endDate, rewardEndDate;
};

struct TeamBattleSetMap : Game::Common::BackendStatusMessage {
  int lastTeamScore = 0;
  BOOST_DESCRIBE_CLASS(TeamBattleSetMap, (Game::Common::BackendStatusMessage), (lastTeamScore), (), ())
};

struct TeamBattleGetRewards : Game::Common::BackendStatusMessage {
  std::vector<TeamBattleEventReward> leaderboardRewards, userRankRewards;
  BOOST_DESCRIBE_CLASS(TeamBattleGetRewards, (Game::Common::BackendStatusMessage),
                       (leaderboardRewards, userRankRewards), (), ())
};

enum class TeamBattleEventState : int {
  Unavailable,
  NotStarted,
  Started,
  HasRewardFromPrevious,
  HasRewardFromCurrent,
  Ended,
  HasNoTeam,
  NotEnoughMember
};
BOOST_DESCRIBE_ENUM(TeamBattleEventState, Unavailable, NotStarted, Started, HasRewardFromPrevious, HasRewardFromCurrent,
                    Ended, HasNoTeam, NotEnoughMember)
