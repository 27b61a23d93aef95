#pragma once
#include "foundation/Names.h"
#include "social/leaderboards/widgets/RankingEntry.h"

// The rows of a board, for a LeaderboardGrid that asks only for those that can be seen.
class LeaderboardRows : public Tracked {
 public:
  virtual int Count() const = 0;
  virtual RankingEntry EntryAt(int index) const = 0;
  int PlayerIndex() const { return _playerIndex; }     // of the player's row, or that of the player's team; -1: none
  int PlayerRank() const { return _playerIndex + 1; }  // 0: not ranked

 protected:
  int _playerIndex = -1;
};
