// The player's name and economy: setUsername, getUserData and syncEvents.
#include <algorithm>
#include <limits>

#include "engine/data/Record.h"
#include "server/core/Operation.h"
#include "server/players/Player.h"
#include "server/players/WordFilter.h"

ENGINE_RECORD(Server::Player);
ENGINE_RECORD(Server::PlayerLedger);

namespace Server {

namespace {

constexpr std::size_t LongestUsername = 16;  // characters
// The game can read no higher ones.
constexpr std::int64_t HighestBalance = std::numeric_limits<int>::max();
constexpr std::int64_t HighestLevel = 100'000;
// A game has about 40 keys, and a player a few devices and some dozen claims a day. A request has 200 changes.
constexpr std::size_t MostKeys = 200, MostDevices = 100, MostTotals = 2000, LongestName = 200, LargestSync = 256 << 10;
constexpr std::size_t MostChanges = 500;
// A player earns some dozen claims a day. A device that was without a network for months sends a thousand at once.
constexpr int ClaimsPerDay = 200, MostClaims = 1200;
constexpr std::size_t MostNewestClaims = 100;        // of some days
constexpr std::int64_t LatestEnd = 253'402'300'799;  // of a timer: the last second of the year 9999
const std::string Debts = "(debts)";                 // in place of a device

// One change of a balance. Each of the player's devices numbers its changes, and each number counts once.
struct EconomyEvent {
  std::string device;
  std::int64_t number = 0;
  std::string key, consumeType, source, claim;
  int value = 0, count = 0;
  std::int64_t time = 0;  // Unix seconds by the device's clock, which may be wrong
  std::int64_t age = 0;   // seconds since then
  BOOST_DESCRIBE_CLASS(EconomyEvent, (), (device, number, key, consumeType, source, claim, value, count, time, age), (),
                       ())
};

// The device whose changes count of a claim that several devices may have granted, under "PLAYER/CLAIM".
struct CountedClaim {
  static constexpr auto Table = "counted_claims";
  std::optional<std::string> Device;
  BOOST_DESCRIBE_CLASS(CountedClaim, (), (Device), (), ())
};

// What has counted of each device's changes. The game sends back what it was told before, by this server or another
// one. This one may not have seen the player for some time, or was restored from a backup.
struct CountedChanges {
  std::map<std::string, std::int64_t> last;
  std::map<std::string, std::map<std::string, std::int64_t>> totals;
  std::vector<ClaimedAmount> claims;  // the newest ones
  BOOST_DESCRIBE_CLASS(CountedChanges, (), (last, totals, claims), (), ())
};

using UserTexts = std::map<std::string, std::string>;

struct SyncAnswer {
  int statusCode = 0;
  CountedChanges counted;
  UserTexts userData;
  std::int64_t now = 0;  // Unix seconds by the server's clock, as are the ends of timers
  BOOST_DESCRIBE_CLASS(SyncAnswer, (), (statusCode, counted, userData, now), (), ())
};

bool IsLevel(const std::string& key) { return key.starts_with("level"); }
bool IsTimer(const std::string& key) { return key.ends_with("Timer"); }

// By the server's clock, which the devices share. The device's own time is more exact while both agree.
std::int64_t TimeOf(const EconomyEvent& event, std::int64_t now) {
  constexpr std::int64_t tolerance = 60;  // seconds
  const std::int64_t time = now - std::clamp<std::int64_t>(event.age, 0, now);
  return std::abs(std::clamp<std::int64_t>(event.time, 0, LatestEnd) - time) <= tolerance ? event.time : time;
}

std::int64_t Limit(const std::string& key, std::int64_t balance) {
  return std::clamp<std::int64_t>(balance, 0, IsTimer(key) ? LatestEnd : IsLevel(key) ? HighestLevel : HighestBalance);
}

// The entry of a claim and a key, which is new if there was none.
ClaimedAmount& NewestClaim(const std::string& claim, const std::string& device, const std::string& key,
                           PlayerLedger& player) {
  std::vector<ClaimedAmount>& newest = player.NewestClaims;
  const auto found = std::ranges::find_if(newest, [&](const ClaimedAmount& each) {
    return each.claim == claim && each.device == device && each.key == key;
  });
  if (found != newest.end()) return *found;
  if (newest.size() == MostNewestClaims) newest.erase(newest.begin());
  return newest.emplace_back(claim, device, key);
}

// Devices that have spent the same apart owe nothing. That stands in the totals, too, because all servers must come to
// the same balance.
void DropDebt(const std::string& key, std::int64_t& balance, PlayerLedger& player) {
  if (balance >= 0) return;
  player.Totals[Debts][key] -= balance;
  balance = 0;
}

void Apply(const EconomyEvent& event, PlayerLedger& player) {
  const std::string& key = event.key;
  std::int64_t& balance = player.UserData[key];
  std::int64_t& total = player.Totals[event.device][key];
  const std::int64_t change =
      std::clamp<std::int64_t>(std::int64_t{event.value} * event.count, -HighestBalance, HighestBalance);
  const bool isSum = !IsLevel(key) && !IsTimer(key);
  if (isSum) {
    total += change;
    balance += change;
    DropDebt(key, balance, player);
    balance = Limit(key, balance);
  } else if (IsLevel(key)) {
    total = balance = Limit(key, std::max<std::int64_t>(balance, event.value));  // another device may be further
  } else {
    total = balance = Limit(key, std::min(std::max(balance, event.time), LatestEnd) + change);
  }
  if (!event.claim.empty()) NewestClaim(event.claim, event.device, key, player).amount += isSum ? change : 0;
}

std::string KeyOf(const Call& call, const std::string& claim) { return call.PlayerId + '/' + claim; }

// Counts a claim for the first device that reports it.
bool IsCountedElsewhere(Call& call, const std::string& claim, const std::string& device, PlayerLedger& player) {
  if (claim.empty()) return false;
  if (claim.size() > LongestName) throw Refusal("The name of the claim is too long", "TooLarge");
  const auto counted = call.Records.Get<CountedClaim>(KeyOf(call, claim));
  if (!counted.Device) {
    const std::int64_t today = std::chrono::floor<std::chrono::days>(call.Now).time_since_epoch().count();
    const std::int64_t days = std::clamp<std::int64_t>(today - std::exchange(player.ClaimDay, today), 0, MostClaims);
    player.Claims = std::max(player.Claims - ClaimsPerDay * static_cast<int>(days), 0);
    if (++player.Claims > MostClaims) throw Refusal("The player has too many claims", "TooManyRequests");
    call.Records.Put(KeyOf(call, claim), CountedClaim{device});
  }
  return counted.Device.value_or(device) != device;
}

std::int64_t LastOf(const std::map<std::string, std::int64_t>& last, const std::string& device) {
  const auto found = last.find(device);
  return found == last.end() ? 0 : found->second;
}

// Another server may have counted a claim for another device of the player. Then its totals include the claim for that
// device, and those of this server for its own. It must count once, and on all servers for the same device: otherwise
// the next total from there would bring it again.
void RestoreClaims(Call& call, CountedChanges& known, PlayerLedger& player) {
  const auto isRestored = [&](const std::string& device) {
    return LastOf(known.last, device) > LastOf(player.LastEvents, device);
  };
  const auto add = [&](const std::string& device, const std::string& key, std::int64_t amount) {
    std::int64_t& total = (isRestored(device) ? known.totals : player.Totals)[device][key];
    total = std::clamp(total, -LatestEnd, LatestEnd) + amount;
    if (!isRestored(device)) player.UserData[key] += amount;
  };
  std::map<std::string, std::string> counted;  // by claim: the device for which this server has counted it
  known.claims.resize(std::min(known.claims.size(), MostNewestClaims));
  for (const auto& [claim, device, key, sent] : known.claims) {
    if (!counted.contains(claim)) {
      const auto own = call.Records.Get<CountedClaim>(KeyOf(call, claim)).Device;
      if (!own && !isRestored(device)) continue;
      if (IsCountedElsewhere(call, claim, device, player) && device < *own)
        call.Records.Put(KeyOf(call, claim), CountedClaim{device});
      counted[claim] = own.value_or(device);
    }
    const std::string& before = counted[claim];
    if (before == device && !isRestored(device)) continue;
    const std::string& now = std::min(before, device);
    const std::int64_t amount = std::clamp(sent, -HighestBalance, HighestBalance);
    if (before != device && amount != 0) {
      if (!isRestored(before)) add(before, key, -amount);
      if (isRestored(device)) add(device, key, -amount);
      add(now, key, amount);
    }
    std::erase_if(player.NewestClaims, [&](const auto& each) { return each.claim == claim && each.key == key; });
    NewestClaim(claim, now, key, player).amount = amount;
  }
}

// Counts what another server, or another state of this one, had counted already.
void Restore(Call& call, CountedChanges known, PlayerLedger& player) {
  const auto isNew = [&](const auto& each) { return each.second > LastOf(player.LastEvents, each.first); };
  if (std::ranges::any_of(known.last, isNew)) RestoreClaims(call, known, player);
  for (const auto& [device, totals] : known.totals) {
    const std::int64_t last = LastOf(known.last, device), ownLast = LastOf(player.LastEvents, device);
    for (const auto& [key, sent] : totals) {
      std::int64_t& total = player.Totals[device][key];
      // Each server drops debts of its own, and may have extended another end of a timer. The higher total counts.
      const bool isHighest = device == Debts || (IsTimer(key) && last == ownLast);
      if (isHighest ? sent <= total : last <= ownLast) continue;
      std::int64_t& balance = player.UserData[key];
      const std::int64_t before = std::exchange(total, std::clamp(sent, -LatestEnd, LatestEnd));
      if (IsLevel(key) || IsTimer(key))
        total = balance = std::max(balance, total);
      else
        balance += total - before;
    }
  }
  for (const auto& [device, last] : known.last) player.LastEvents[device] = std::max(player.LastEvents[device], last);
  // Only now, because a device may have spent what another one has earned.
  for (auto& [key, balance] : player.UserData) {
    DropDebt(key, balance, player);
    balance = Limit(key, balance);
  }
}

UserTexts TextsOf(const PlayerLedger& player) {
  UserTexts texts;
  for (const auto& [key, value] : player.UserData) texts[key] = Engine::ToText(value);
  return texts;
}

// Throws Refusal beyond what a game has.
void CheckSize(const PlayerLedger& player) {
  std::size_t totals = 0;
  bool areNamesShort = true;
  const auto checkName = [&](const auto& each) { areNamesShort &= each.first.size() <= LongestName; };
  std::ranges::for_each(player.UserData, checkName);
  std::ranges::for_each(player.LastEvents, checkName);
  for (const ClaimedAmount& claimed : player.NewestClaims) areNamesShort &= claimed.key.size() <= LongestName;
  for (const auto& [device, keys] : player.Totals) totals += keys.size();
  if (!areNamesShort || player.UserData.size() > MostKeys || player.LastEvents.size() > MostDevices ||
      totals > MostTotals)
    throw Refusal("The player has too many balances or devices", "TooLarge");
}

const Operation GetUserData("getUserData", [](Call& call) {
  const auto keys = call.Argument<std::vector<std::string>>("keys", {});
  UserTexts answer = TextsOf(LedgerOf(call.Records, call.PlayerId));
  std::erase_if(answer, [&](const auto& each) {
    return !keys.empty() && std::find(keys.begin(), keys.end(), each.first) == keys.end();
  });
  return answer;
});

const Operation SetUsername("setUsername", [](Call& call) {
  auto player = call.Records.Get<Player>(call.PlayerId);
  player.Username = CutText(call.Argument<std::string>("username"), LongestUsername);
  if (player.Username.empty()) throw Refusal("The name is empty");
  CheckWords(player.Username);
  call.Records.Put(call.PlayerId, player);
  return std::map<std::string, std::string>{{"username", player.Username}};
});

const Operation SyncEvents("syncEvents", LargestSync, [](Call& call) {
  auto events = call.JsonArgument<std::vector<EconomyEvent>>("events");
  auto counted = call.JsonArgument<CountedChanges>("counted", "{}");
  if (events.size() > MostChanges) throw Refusal("There are too many changes", "TooLarge");
  CheckSize({.LastEvents = counted.last, .Totals = counted.totals});
  PlayerLedger player = LedgerOf(call.Records, call.PlayerId);
  Restore(call, std::move(counted), player);
  // What the player has won elsewhere, or before this server was restored, is nothing new.
  auto known = call.Records.Get<Player>(call.PlayerId);
  known.TakeLevel(player);
  const auto before = player.UserData;
  const std::int64_t now = std::chrono::floor<std::chrono::seconds>(call.Now).time_since_epoch().count();
  for (EconomyEvent& event : events) {
    event.time = TimeOf(event, now);
    std::int64_t& last = player.LastEvents[event.device];
    if (event.number <= last) continue;
    player.Totals[event.device].try_emplace(event.key);  // 0 for a skipped claim, which another server may have counted
    if (!IsCountedElsewhere(call, event.claim, event.device, player)) Apply(event, player);
    last = event.number;
  }
  for (auto& [device, totals] : player.Totals)
    for (auto& [key, total] : totals) total = std::clamp(total, -LatestEnd, LatestEnd);  // the game refuses others
  CheckSize(player);
  const int newLevel = PutLedger(call.Records, call.PlayerId, player).LevelAndRounds();
  if (known.KnownLevel && newLevel > known.LevelAndRounds())
    for (const LevelObserver::Handler handler : LevelObserver::All()) handler(call, known.LevelAndRounds(), newLevel);
  for (const auto& [key, handler] : BalanceObserver::All())
    if (player.UserData[key] > (before.contains(key) ? before.at(key) : 0)) handler(call);
  return SyncAnswer{0, {player.LastEvents, player.Totals, player.NewestClaims}, TextsOf(player), now};
});

const DebugCommand SetLevel("level", "level NUMBER", [](Backend&, Call& call, const std::string& text) {
  PlayerLedger player = LedgerOf(call.Records, call.PlayerId);
  player.UserData["levelv2"] = std::max(std::atoi(text.c_str()), 1);
  PutLedger(call.Records, call.PlayerId, player);
});

}  // namespace

void Player::TakeLevel(const PlayerLedger& ledger) {
  if (const auto level = ledger.UserData.find("levelv2"); level != ledger.UserData.end())
    KnownLevel = static_cast<int>(level->second);
  if (const auto rounds = ledger.UserData.find("leagueRounds"); rounds != ledger.UserData.end())
    Rounds = static_cast<int>(std::min<std::int64_t>(rounds->second, 1 << 30));
}

PlayerLedger LedgerOf(Store& records, const std::string& playerId) { return records.Get<PlayerLedger>(playerId); }

Player PutLedger(Store& records, const std::string& playerId, const PlayerLedger& ledger) {
  auto player = records.Get<Player>(playerId);
  player.TakeLevel(ledger);
  records.Put(playerId, player);
  records.Put(playerId, ledger);
  return player;
}

std::vector<LevelObserver::Handler>& LevelObserver::All() {
  static std::vector<Handler> all;
  return all;
}

std::multimap<std::string, BalanceObserver::Handler>& BalanceObserver::All() {
  static std::multimap<std::string, Handler> all;
  return all;
}

}  // namespace Server
