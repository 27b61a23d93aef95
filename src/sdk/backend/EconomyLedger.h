#pragma once
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Describe.h"

// One economy change. The backend counts each number of a device once.
struct EconomyEvent {
  std::string device;
  std::int64_t number = 0;
  std::string key, consumeType, source;
  std::string claim;  // its changes count only for the first device that sends them; empty: none
  int value = 0, count = 0;
  std::int64_t time = 0;  // Unix seconds
  BOOST_DESCRIBE_CLASS(EconomyEvent, (), (device, number, key, consumeType, source, claim, value, count, time), (), ())
};

// The backend's data of one player as this device knows it, with the changes that are still to be sent.
struct EconomyLedger {
  using Balances = std::map<std::string, std::string>;
  static constexpr std::size_t MostInARequest = 200;

  std::vector<EconomyEvent> unsent;  // in the order of their numbers
  std::int64_t lastNumber = 0;
  std::string device;  // each device of the player numbers its own changes
  // The unsent changes included. There are none while the backend knows more than this device: after the switch to an
  // old account, or when the saves were lost. The game then takes over what the backend has.
  std::optional<Balances> balances;
  // The game has loaded the saves of another device, which reports its own changes. So the next merge must not take a
  // difference for a change of this device.
  bool hasRestored = false;

  // Changes count only once there are balances: a new game's first gold must not be added to an old account.
  void Append(EconomyEvent event);
  // The changes for the next request. Until they are accepted, every request has the same ones.
  std::vector<EconomyEvent> NextRequest() const;
  // Drops the changes up to the last number that the backend has accepted.
  void Accept(std::int64_t last);
  // Merges what the backend answered with what the game owns. What changed only in the game is appended as a change for
  // the backend. Returns the keys whose new balance the game must take over.
  std::vector<std::string> Merge(Balances theirs, const Balances& owned, std::int64_t now);

  BOOST_DESCRIBE_CLASS(EconomyLedger, (), (unsent, lastNumber, device, balances, hasRestored), (), ())

 private:
  bool Combine(EconomyEvent& event);
};
