#pragma once
#include <algorithm>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "engine/base/Describe.h"

namespace Server {

class Call;

// What has counted of a reward that several of the player's devices may report.
struct ClaimedAmount {
  std::string claim, device, key;
  std::int64_t amount = 0;  // 0 for timers and levels
  BOOST_DESCRIBE_CLASS(ClaimedAmount, (), (claim, device, key, amount), (), ())
};

// What the server knows of a player, by player id.
struct Player {
  static constexpr auto Table = "players";

  std::string Username, Country;
  std::map<std::string, std::int64_t> UserData;    // balances by key, ends of timers in Unix seconds, and "levelv2"
  std::string SocialId;                            // of the linked social account; empty if there is none
  std::vector<std::string> FormerSocialIds;        // still lead to the player
  std::vector<std::string> FriendIds;              // the social ids of the friends there
  std::map<std::string, std::int64_t> LastEvents;  // by device: the number of its last economy change that counted
  std::map<std::string, std::map<std::string, std::int64_t>> Totals;  // by device and key: what has counted
  std::int64_t ClaimDay = 0;                                          // the day since 1970 on which Claims were counted
  int Claims = 0;
  std::vector<ClaimedAmount> NewestClaims;

  int Level() const {
    const auto level = UserData.find("levelv2");
    return level == UserData.end() ? 1 : static_cast<int>(level->second);
  }
  // Rounds of the endless league leave the level as it is, but they count as well.
  int LevelAndRounds() const {
    const auto rounds = UserData.find("leagueRounds");
    return Level() + (rounds == UserData.end() ? 0 : static_cast<int>(std::min<std::int64_t>(rounds->second, 1 << 30)));
  }

  BOOST_DESCRIBE_CLASS(Player, (),
                       (Username, Country, UserData, SocialId, FormerSocialIds, FriendIds, LastEvents, Totals, ClaimDay,
                        Claims, NewestClaims),
                       (), ())
};

// Hears of the levels and rounds that players win. A feature registers one with a constant:
//
//   const LevelObserver weeklyLevels([](Call& call, int before, int after) { ... });
struct LevelObserver {
  using Handler = void (*)(Call& call, int before, int after);
  explicit LevelObserver(Handler handler) { All().push_back(handler); }
  static std::vector<Handler>& All();
};

// Hears when a player has got more of something, such as a purchase that the game syncs.
struct BalanceObserver {
  using Handler = void (*)(Call& call);
  BalanceObserver(const char* key, Handler handler) { All().emplace(key, handler); }
  static std::multimap<std::string, Handler>& All();
};

}  // namespace Server
