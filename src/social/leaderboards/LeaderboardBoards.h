#pragma once
#include <utility>
#include <vector>

#include "social/leaderboards/LeaderboardData.h"
#include "social/leaderboards/LeaderboardRows.h"

// A board as the backend sent it. Between two fetches the player's row always shows the present level, name and team,
// and climbs past the rows below it.
template <class Row>
class LeaderboardBoard : public LeaderboardRows {
 public:
  // `rows` is where the board is kept, for example in the save data.
  explicit LeaderboardBoard(std::vector<Row>& rows) : _rows(rows) {}

  int Count() const override { return static_cast<int>(_rows.size()); }
  RankingEntry EntryAt(int index) const override;

  void Replace(const std::vector<Row>& rows);
  // Finds the player's row anew, updates it and lets it climb; a tie stops it. Returns whether its place has changed.
  bool UpdatePlayer();

 protected:
  virtual std::string PlayersId() const = 0;  // or that of the player's team; empty without one
  virtual const std::string& IdOf(const Row& row) const = 0;
  virtual void UpdatePlayersRow(Row& row) const = 0;
  virtual std::pair<int, int> ScoresOf(const Row& row) const = 0;  // the second one decides between equal first ones
  virtual bool IsBetter(const Row& row, const Row& other) const { return ScoresOf(row) > ScoresOf(other); }
  virtual RankingEntry Describe(const Row& row) const = 0;

 private:
  std::vector<Row>& _rows;
};

class PlayersBoard : public LeaderboardBoard<LeaderboardPlayer> {
 public:
  using LeaderboardBoard::LeaderboardBoard;

 protected:
  std::string PlayersId() const override;
  const std::string& IdOf(const LeaderboardPlayer& row) const override { return row.uID; }
  void UpdatePlayersRow(LeaderboardPlayer& row) const override;
  std::pair<int, int> ScoresOf(const LeaderboardPlayer& row) const override { return {row.l, row.eS}; }
  RankingEntry Describe(const LeaderboardPlayer& row) const override;
};

class TeamsBoard : public LeaderboardBoard<LeaderboardTeam> {
 public:
  using LeaderboardBoard::LeaderboardBoard;

 protected:
  std::string PlayersId() const override;
  const std::string& IdOf(const LeaderboardTeam& row) const override { return row.tID; }
  void UpdatePlayersRow(LeaderboardTeam& row) const override;
  std::pair<int, int> ScoresOf(const LeaderboardTeam& row) const override { return {row.tS, 0}; }
  RankingEntry Describe(const LeaderboardTeam& row) const override;
};

// The friends by their level.
class FriendsBoard : public LeaderboardBoard<LeaderboardFriend> {
 public:
  using LeaderboardBoard::LeaderboardBoard;

 protected:
  std::string PlayersId() const override;
  const std::string& IdOf(const LeaderboardFriend& row) const override { return row.userID; }
  void UpdatePlayersRow(LeaderboardFriend& row) const override;
  std::pair<int, int> ScoresOf(const LeaderboardFriend& row) const override { return {row.level, row.eS}; }
  RankingEntry Describe(const LeaderboardFriend& row) const override;
};

// The same people by the levels that they have won this week.
class WeeklyBoard : public FriendsBoard {
 public:
  using FriendsBoard::FriendsBoard;
  bool IsFinished = false;  // the player's row then stays as it was sent, and where it was

 protected:
  void UpdatePlayersRow(LeaderboardFriend& row) const override;
  std::pair<int, int> ScoresOf(const LeaderboardFriend& row) const override { return {row.score, row.eS}; }
  // The reward depends on the place, so equal scores are ordered by name, as on the backend.
  bool IsBetter(const LeaderboardFriend& row, const LeaderboardFriend& other) const override;
  RankingEntry Describe(const LeaderboardFriend& row) const override;
};
