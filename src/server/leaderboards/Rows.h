#pragma once
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "server/population/Population.h"

// The rows of the leaderboards, in the format of the interface.
namespace Server {

struct InfoRow {
  std::string tID, tL, tN;  // team
  int eS = 0;               // score in this season of the endless league
  std::string lFID, uEID;   // looks of the season pass
  BOOST_DESCRIBE_CLASS(InfoRow, (), (tID, tL, tN, eS, lFID, uEID), (), ())
};

struct PlayerRow : InfoRow {
  std::string uID, u;
  int l = 1;
  std::string fbID;
  BOOST_DESCRIBE_CLASS(PlayerRow, (InfoRow), (uID, u, l, fbID), (), ())
};

struct TeamRow : InfoRow {
  int c = 0, tS = 0, mC = 0;
  BOOST_DESCRIBE_CLASS(TeamRow, (InfoRow), (c, tS, mC), (), ())
};

struct FriendRow : InfoRow {
  std::string userID, fbID, username;
  int level = 1;
  float sortScore = 0;
  int score = 0;
  BOOST_DESCRIBE_CLASS(FriendRow, (InfoRow), (userID, fbID, username, level, sortScore, score), (), ())
};

// The accounts of the social network are named PERSON_SECRET, so that two players can be the same person.
std::string PersonOf(const std::string& socialId);

// Everybody who plays, simulated or not.
PlayerRow DescribePlayer(Call& call, const std::string& id);
std::optional<TeamRow> DescribeOwnTeam(Call& call, const std::optional<std::string>& country);

inline const std::string& IdOf(const PlayerRow& row) { return row.uID; }
inline const std::string& IdOf(const TeamRow& row) { return row.tID; }
bool IsBetter(const PlayerRow& a, const PlayerRow& b);
bool IsBetter(const TeamRow& a, const TeamRow& b);

struct BestFirst {
  bool operator()(const auto& a, const auto& b) const { return IsBetter(a, b); }
};
template <class Row>
using SetOfRows = std::set<Row, BestFirst>;

// Adds some of all rows, and returns false once there are no more. It goes on behind the record `last`, which is empty
// at first. Without a country it adds those of the world.
template <class Row>
using AddRows = bool (*)(Call& call, const std::optional<std::string>& country, std::string& last,
                         SetOfRows<Row>& rows);
bool AddPlayers(Call& call, const std::optional<std::string>& country, std::string& last, SetOfRows<PlayerRow>& rows);
// The teams of a country are those whose leader lives there.
bool AddTeams(Call& call, const std::optional<std::string>& country, std::string& last, SetOfRows<TeamRow>& rows);

// The people whom the player knows from the social network.
std::vector<FriendRow> FriendsOf(Call& call);
std::vector<std::string> KnownPeople(const std::vector<std::string>& ids);  // those who exist there

FriendRow AsFriend(const PlayerRow& player);

}  // namespace Server
