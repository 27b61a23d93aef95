#pragma once
#include <string>
#include <vector>

#include "engine/base/Describe.h"

// One row of a leaderboard. The short names are those of the backend.
struct LeaderboardInfo {
  std::string tID, tL, tN;  // id, logo and name of the player's team
  int eS = 0;               // endless league score
  std::string lFID, uEID;   // ids of the profile frame and the name effect
  BOOST_DESCRIBE_CLASS(LeaderboardInfo, (), (tID, tL, tN, eS, lFID, uEID), (), ())
};

// A row of the friends and the weekly leaderboard.
struct LeaderboardFriend : LeaderboardInfo {
  std::string userID, fbID, username;
  int level = 0;
  float sortScore = 0;
  int score = 0;
  BOOST_DESCRIBE_CLASS(LeaderboardFriend, (LeaderboardInfo), (userID, fbID, username, level, sortScore, score), (), ())
};

struct LeaderboardFriendsData {
  std::vector<LeaderboardFriend> friendList;
  BOOST_DESCRIBE_CLASS(LeaderboardFriendsData, (), (friendList), (), ())
};

// The answer to linking a social account. The user id is that of the player as whom the game goes on. While the account
// belongs to another player and this one has not agreed to switch, there are only the owner and his level.
struct ConnectToFacebook {
  int statusCode = -1;
  std::string statusMsg, user_id, password, secret, owner;
  int level = 0;
  BOOST_DESCRIBE_CLASS(ConnectToFacebook, (), (statusCode, statusMsg, user_id, password, secret, owner, level), (), ())
};

// The answer to sending the player's social friends.
struct FeedFacebookFriends {
  int statusCode = -1;
  std::string statusMsg;
  BOOST_DESCRIBE_CLASS(FeedFacebookFriends, (), (statusCode, statusMsg), (), ())
};
