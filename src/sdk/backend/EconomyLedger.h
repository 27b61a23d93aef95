#pragma once
#include <cstdint>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/data/RecordDescription.h"

// One economy change. The backend counts each number of a device once.
struct EconomyEvent {
  std::string device;
  std::int64_t number = 0;
  std::string key, consumeType, source;
  std::string claim;  // its changes count only for the first device that sends them; empty: none
  int value = 0, count = 0;
  std::int64_t time = 0;  // Unix seconds by this device's clock
  std::int64_t age = 0;   // seconds since then when it is sent, because the clock may be wrong
  BOOST_DESCRIBE_CLASS(EconomyEvent, (), (device, number, key, consumeType, source, claim, value, count, time, age), (),
                       ())
};

// What the backend has counted of a claim.
struct ClaimedAmount {
  std::string claim, device, key;
  std::int64_t amount = 0;
  BOOST_DESCRIBE_CLASS(ClaimedAmount, (), (claim, device, key, amount), (), ())
};

// What the backend has counted of the changes of each of the player's devices.
struct CountedChanges {
  std::map<std::string, std::int64_t> last;                           // number of the last one, by device
  std::map<std::string, std::map<std::string, std::int64_t>> totals;  // by device and key
  std::vector<ClaimedAmount> claims;                                  // the newest ones of all devices
  BOOST_DESCRIBE_CLASS(CountedChanges, (), (last, totals, claims), (), ())
};

// The economy changes of one player on this device. What the player has is always what the backend has counted and
// these changes.
struct EconomyLedger {
  using Balances = std::map<std::string, std::string>;
  static constexpr std::size_t MostInARequest = 200;

  std::vector<EconomyEvent> unsent;  // in the order of their numbers
  std::int64_t lastNumber = 0;
  std::string device;  // each device of the player numbers its own changes
  // As of the last answer. The backend is told with each request, so that a server that the player has not visited for
  // some time, or that was restored from a backup, learns what it lacks.
  CountedChanges counted;
  // False until the first sign-up, or the first answer if the game comes from another device: a new game's first gold
  // must not be added to an old account.
  bool isOpen = false;
  // A flag that is set, to empty balances, between the sign-up of a new account and Open, which reports all that the
  // player owns. Its type is that of existing saves.
  std::optional<Balances> reported;

  void Open(const Balances& owned, std::int64_t now);
  void Append(EconomyEvent event);
  // The changes for the next request. Until they are counted, every request has the same ones.
  std::vector<EconomyEvent> NextRequest(std::int64_t now) const;
  // Drops the changes that the backend has counted.
  void Accept(const CountedChanges& answer);
  // False if other servers would refuse the answer, which gets to them with each request.
  static bool IsUsable(const CountedChanges& answer);
  bool Contains(const EconomyEvent& event) const;
  bool KnowsAny(const std::set<std::string>& devices) const;  // whether one of them has changed this game
  std::int64_t LastChangeElsewhere() const;  // on the player's other devices, in Unix seconds; 0 without one

  static void Apply(const EconomyEvent& event, Balances& balances);
  static bool IsSame(const std::string& key, const std::string& a, const std::string& b, std::int64_t now);
  // Brings the ends of timers from the backend's clock to this device's clock.
  static void FollowClock(Balances& balances, std::int64_t backendNow, std::int64_t now);

  static constexpr Engine::Note Notes[] = {{"reported", "balances"}};
  BOOST_DESCRIBE_CLASS(EconomyLedger, (), (unsent, lastNumber, device, counted, isOpen, reported), (), ())

 private:
  bool Combine(EconomyEvent& event);
  static bool CombineTimes(EconomyEvent& earlier, const EconomyEvent& later);
};
