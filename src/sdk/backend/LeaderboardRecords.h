#pragma once
#include <string>
#include <vector>

#include "engine/base/Describe.h"

// The part of a leaderboard row that players and teams share, in the backend's JSON format.
struct LeaderboardInfo {
  std::string tID, tL, tN;  // the team's id, logo and name; empty without a team
  int eS = 0;               // score in the endless league
  std::string lFID, uEID;   // the profile frame and the name effect of the season pass
  BOOST_DESCRIBE_CLASS(LeaderboardInfo, (), (tID, tL, tN, eS, lFID, uEID), (), ())
};

// One row of the boards of friends.
struct LeaderboardFriend : LeaderboardInfo {
  std::string userID, fbID, username;
  int level = 0;
  float sortScore = 0;
  int score = 0;  // of the week, on the weekly board
  BOOST_DESCRIBE_CLASS(LeaderboardFriend, (LeaderboardInfo), (userID, fbID, username, level, sortScore, score), (), ())
};

struct LeaderboardFriendsData {
  std::vector<LeaderboardFriend> friendList;
  BOOST_DESCRIBE_CLASS(LeaderboardFriendsData, (), (friendList), (), ())
};
