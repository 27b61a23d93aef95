// The player's name and economy: setUsername, getUserData and syncEvents.
#include <algorithm>
#include <limits>

#include "engine/data/Record.h"
#include "server/core/Operation.h"
#include "server/players/Player.h"
#include "server/players/WordFilter.h"

ENGINE_RECORD(Server::Player);

namespace Server {

namespace {

constexpr std::size_t LongestUsername = 16;  // characters
// The game can read no higher ones.
constexpr std::int64_t HighestBalance = std::numeric_limits<int>::max();
constexpr std::int64_t LatestEnd = 253'402'300'799;  // of a timer: the last second of the year 9999

// One change of a balance. Each of the player's devices numbers its changes, and each number counts once.
struct EconomyEvent {
  std::string device;
  std::int64_t number = 0;
  std::string key, consumeType, source, claim;
  int value = 0, count = 0;
  std::int64_t time = 0;  // Unix seconds
  BOOST_DESCRIBE_CLASS(EconomyEvent, (), (device, number, key, consumeType, source, claim, value, count, time), (), ())
};

// The device whose changes count of a claim that several devices may have granted, under "PLAYER/CLAIM".
struct CountedClaim {
  static constexpr auto Table = "counted_claims";
  std::optional<std::string> Device;
  BOOST_DESCRIBE_CLASS(CountedClaim, (), (Device), (), ())
};

struct SyncAnswer {
  int statusCode = 0;
  std::int64_t last = 0;
  BOOST_DESCRIBE_CLASS(SyncAnswer, (), (statusCode, last), (), ())
};

void Apply(const EconomyEvent& event, std::map<std::string, std::int64_t>& userData) {
  std::int64_t& balance = userData[event.key];
  const std::int64_t change = std::int64_t{event.value} * event.count;
  if (event.key.starts_with("level"))
    balance = std::max<std::int64_t>(balance, event.value);  // another device may be further
  else if (event.key.ends_with("Timer"))
    balance = std::clamp<std::int64_t>(std::min(std::max(balance, event.time), LatestEnd) + change, 0, LatestEnd);
  else
    balance = std::clamp<std::int64_t>(balance + change, 0, HighestBalance);
}

bool IsCountedElsewhere(Call& call, const EconomyEvent& event) {
  if (event.claim.empty()) return false;
  const std::string key = call.PlayerId + '/' + event.claim;
  const auto counted = call.Records.Get<CountedClaim>(key);
  if (!counted.Device) call.Records.Put(key, CountedClaim{event.device});
  return counted.Device.value_or(event.device) != event.device;
}

const Operation GetUserData("getUserData", [](Call& call) {
  const auto keys = call.Argument<std::vector<std::string>>("keys", {});
  std::map<std::string, std::string> answer;
  for (const auto& [key, value] : call.Records.Get<Player>(call.PlayerId).UserData)
    if (keys.empty() || std::find(keys.begin(), keys.end(), key) != keys.end()) answer[key] = Engine::ToText(value);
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

const Operation SyncEvents("syncEvents", [](Call& call) {
  std::vector<EconomyEvent> events;
  std::string error;
  if (!Engine::ReadJson(call.Argument<std::string>("events"), events, error)) throw Refusal("The events: " + error);
  auto player = call.Records.Get<Player>(call.PlayerId);
  const int level = player.Level();
  const auto before = player.UserData;
  SyncAnswer answer;
  for (const EconomyEvent& event : events) {
    std::int64_t& last = event.device.empty() ? player.LastEvent : player.LastEvents[event.device];
    if (event.number > last) {
      if (!IsCountedElsewhere(call, event)) Apply(event, player.UserData);
      last = event.number;
    }
    answer.last = last;
  }
  call.Records.Put(call.PlayerId, player);
  if (player.Level() > level)
    for (const LevelObserver::Handler handler : LevelObserver::All()) handler(call, level, player.Level());
  for (const auto& [key, handler] : BalanceObserver::All())
    if (player.UserData[key] > (before.contains(key) ? before.at(key) : 0)) handler(call);
  return answer;
});

const DebugCommand SetLevel("level", "level NUMBER", [](Backend&, Call& call, const std::string& text) {
  auto player = call.Records.Get<Player>(call.PlayerId);
  player.UserData["levelv2"] = std::max(std::atoi(text.c_str()), 1);
  call.Records.Put(call.PlayerId, player);
});

}  // namespace

std::vector<LevelObserver::Handler>& LevelObserver::All() {
  static std::vector<Handler> all;
  return all;
}

std::multimap<std::string, BalanceObserver::Handler>& BalanceObserver::All() {
  static std::multimap<std::string, Handler> all;
  return all;
}

}  // namespace Server
