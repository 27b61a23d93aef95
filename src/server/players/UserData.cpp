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
constexpr std::size_t MostNewestClaims = 30;
constexpr std::int64_t LatestEnd = 253'402'300'799;  // of a timer: the last second of the year 9999

// One change of a balance. Each of the player's devices numbers its changes, and each number counts once.
struct EconomyEvent {
  std::string device;
  std::int64_t number = 0;
  std::string key, consumeType, source, claim;
  int value = 0, count = 0;
  std::int64_t time = 0;  // Unix seconds by the device's clock, which may be wrong
  std::int64_t age = -1;  // seconds since then; older builds do not tell
  BOOST_DESCRIBE_CLASS(EconomyEvent, (), (device, number, key, consumeType, source, claim, value, count, time, age), (),
                       ())
};

// The device whose changes count of a claim that several devices may have granted, under "PLAYER/CLAIM".
struct CountedClaim {
  static constexpr auto Table = "counted_claims";
  std::optional<std::string> Device;
  BOOST_DESCRIBE_CLASS(CountedClaim, (), (Device), (), ())
};

// What has counted of each device's changes. The game sends back what it was told before, because this server may have
// been restored from a backup since then.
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
  if (event.age < 0) return event.time;
  const std::int64_t time = now - std::min(event.age, now);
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

void Apply(const EconomyEvent& event, PlayerLedger& player) {
  std::int64_t& balance = player.UserData[event.key];
  std::int64_t& total = player.Totals[event.device][event.key];
  const std::int64_t before = balance, change = std::int64_t{event.value} * event.count;
  if (IsLevel(event.key))
    balance = std::max(balance, std::min<std::int64_t>(event.value, HighestLevel));  // another device may be further
  else
    balance =
        Limit(event.key, (IsTimer(event.key) ? std::min(std::max(balance, event.time), LatestEnd) : balance) + change);
  const bool isSum = !IsLevel(event.key) && !IsTimer(event.key);
  total = isSum ? total + balance - before : balance;
  if (!event.claim.empty())
    NewestClaim(event.claim, event.device, event.key, player).amount += isSum ? balance - before : 0;
}

bool IsCountedElsewhere(Call& call, const std::string& claim, const std::string& device, PlayerLedger& player) {
  if (claim.empty()) return false;
  if (claim.size() > LongestName) throw Refusal("The name of the claim is too long", "TooLarge");
  const std::string key = call.PlayerId + '/' + claim;
  const auto counted = call.Records.Get<CountedClaim>(key);
  if (!counted.Device) {
    const std::int64_t today = std::chrono::floor<std::chrono::days>(call.Now).time_since_epoch().count();
    const std::int64_t days = std::clamp<std::int64_t>(today - std::exchange(player.ClaimDay, today), 0, MostClaims);
    player.Claims = std::max(player.Claims - ClaimsPerDay * static_cast<int>(days), 0);
    if (++player.Claims > MostClaims) throw Refusal("The player has too many claims", "TooManyRequests");
    call.Records.Put(key, CountedClaim{device});
  }
  return counted.Device.value_or(device) != device;
}

// The totals that are about to be restored include these claims. A claim that another device has reported since the
// server went back is taken out of them.
void RestoreClaims(Call& call, CountedChanges& known, PlayerLedger& player) {
  known.claims.resize(std::min(known.claims.size(), MostNewestClaims));
  for (const ClaimedAmount& each : known.claims) {
    if (known.last[each.device] <= player.LastEvents[each.device]) continue;
    const std::int64_t amount = std::clamp(each.amount, -HighestBalance, HighestBalance);
    if (IsCountedElsewhere(call, each.claim, each.device, player)) {
      std::int64_t& total = known.totals[each.device][each.key];
      total = std::clamp(total, -LatestEnd, LatestEnd) - amount;
    } else {
      NewestClaim(each.claim, each.device, each.key, player).amount = amount;
    }
  }
}

// Counts what another state of this server had counted already.
void Restore(Call& call, CountedChanges known, PlayerLedger& player) {
  RestoreClaims(call, known, player);
  for (const auto& [device, last] : known.last) {
    if (last <= player.LastEvents[device]) continue;
    player.LastEvents[device] = last;
    const auto totals = known.totals.find(device);
    if (totals == known.totals.end()) continue;
    for (const auto& [key, sent] : totals->second) {
      const std::int64_t total = std::clamp(sent, -LatestEnd, LatestEnd);
      std::int64_t& balance = player.UserData[key];
      const std::int64_t before = std::exchange(player.Totals[device][key], total);
      balance = IsLevel(key) || IsTimer(key) ? std::max(balance, total) : balance + total - before;
    }
  }
  // Only now, because a device may have spent what another one has earned.
  for (auto& [key, balance] : player.UserData) balance = Limit(key, balance);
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
    if (!IsCountedElsewhere(call, event.claim, event.device, player)) Apply(event, player);
    last = event.number;
  }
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

void Player::Renew(Store& records, std::string_view id, const std::string& text) {
  if (UserData.IsNull()) return;
  PlayerLedger ledger;
  std::string error;
  if (!Engine::ReadJson(text, ledger, error)) return;
  TakeLevel(ledger);
  UserData = nullptr;
  records.Put(id, ledger);
  records.Put(id, *this);
}

PlayerLedger LedgerOf(Store& records, const std::string& playerId) {
  records.Find<Player>(playerId);  // an older server may have kept the ledger there
  return records.Get<PlayerLedger>(playerId);
}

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
