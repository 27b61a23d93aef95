#pragma once
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Describe.h"

namespace Server {

class Call;
class Store;

// What has counted of a reward that several of the player's devices may report.
struct ClaimedAmount {
  std::string claim, device, key;
  std::int64_t amount = 0;  // 0 for timers and levels
  BOOST_DESCRIBE_CLASS(ClaimedAmount, (), (claim, device, key, amount), (), ())
};

// The balances of a player, by player id. It can be large, so it is only read for himself: with LedgerOf and PutLedger.
struct PlayerLedger {
  static constexpr auto Table = "player_ledgers";

  std::map<std::string, std::int64_t> UserData;    // balances by key, ends of timers in Unix seconds, and "levelv2"
  std::map<std::string, std::int64_t> LastEvents;  // by device: the number of its last economy change that counted
  std::map<std::string, std::map<std::string, std::int64_t>> Totals;  // by device and key: what has counted
  std::int64_t ClaimDay = 0;                                          // the day since 1970 of the last claim
  int Claims = 0;                                                     // how many there were lately
  std::vector<ClaimedAmount> NewestClaims;

  BOOST_DESCRIBE_CLASS(PlayerLedger, (), (UserData, LastEvents, Totals, ClaimDay, Claims, NewestClaims), (), ())
};

// What the server and other players know of a player, by player id.
struct Player {
  static constexpr auto Table = "players";

  std::string Username, Country;
  std::string SocialId;                      // of the linked social account; empty if there is none
  std::vector<std::string> FormerSocialIds;  // still lead to the player
  std::vector<std::string> FriendIds;        // the social ids of the friends there
  std::optional<int> KnownLevel;             // empty until the game has told it
  int Rounds = 0;                            // of the endless league

  int Level() const { return KnownLevel.value_or(1); }
  // Rounds of the endless league leave the level as it is, but they count as well.
  int LevelAndRounds() const { return Level() + Rounds; }
  void TakeLevel(const PlayerLedger& ledger);

  BOOST_DESCRIBE_CLASS(Player, (), (Username, Country, SocialId, FormerSocialIds, FriendIds, KnownLevel, Rounds), (),
                       ())
};

PlayerLedger LedgerOf(Store& records, const std::string& playerId);
Player PutLedger(Store& records, const std::string& playerId, const PlayerLedger& ledger);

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
