#include "sdk/backend/EconomyLedger.h"

#include <algorithm>
#include <limits>

#include "engine/base/Text.h"
#include "engine/data/Record.h"

namespace {

constexpr std::int64_t TimerTolerance = 60;  // seconds by which the clocks of game and backend may differ
constexpr std::int64_t HighestCount = std::numeric_limits<int>::max();
constexpr std::size_t LongestName = 200;
// A little less than a server accepts, because it may know other devices.
constexpr std::size_t MostDevices = 90, MostTotals = 1800, MostKeys = 180;
constexpr std::size_t LargestAnswer = 128 << 10;  // bytes; a request has room for twice as many, with its changes
constexpr std::ptrdiff_t MostClaims = 100;
constexpr std::size_t MostClaimedChanges = 1000;     // months without a network
constexpr std::int64_t LatestEnd = 253'402'300'799;  // of a timer: the last second of the year 9999; no total is higher

// How the changes of a key add up: counts are summed, a timer is the Unix time of its end, and the highest level
// counts.
enum class Kind { Count, Timer, Level };

Kind KindOf(const std::string& key) {
  if (key.ends_with("Timer")) return Kind::Timer;
  return key.starts_with("level") ? Kind::Level : Kind::Count;
}

// No higher than the game can hold, whatever the backend has sent.
std::int64_t ReadBalance(const std::string& key, const std::string& text) {
  const std::int64_t highest = KindOf(key) == Kind::Timer ? LatestEnd : HighestCount;
  return std::clamp(Engine::ParseNumber<std::int64_t>(text).value_or(0), -highest, highest);
}

std::int64_t BalanceOf(const EconomyLedger::Balances& balances, const std::string& key) {
  const auto found = balances.find(key);
  return found == balances.end() ? 0 : ReadBalance(key, found->second);
}

int ToInt(std::int64_t number) { return static_cast<int>(std::clamp(number, -HighestCount, HighestCount)); }

}  // namespace

void EconomyLedger::Apply(const EconomyEvent& event, Balances& balances) {
  const std::int64_t change = std::int64_t{event.value} * event.count;
  const std::int64_t before = BalanceOf(balances, event.key);
  const Kind kind = KindOf(event.key);
  balances[event.key] = std::to_string(
      kind == Kind::Level   ? std::max<std::int64_t>(before, event.value)
      : kind == Kind::Timer ? std::clamp<std::int64_t>(std::max(before, event.time) + change, 0, LatestEnd)
                            : std::clamp<std::int64_t>(before + change, 0, HighestCount));
}

bool EconomyLedger::IsSame(const std::string& key, const std::string& a, const std::string& b, std::int64_t now) {
  const std::int64_t first = ReadBalance(key, a), second = ReadBalance(key, b);
  if (KindOf(key) != Kind::Timer) return first == second;
  return (first <= now && second <= now) || std::abs(first - second) <= TimerTolerance;
}

void EconomyLedger::FollowClock(Balances& balances, std::int64_t backendNow, std::int64_t now) {
  const std::int64_t ahead = now - std::clamp<std::int64_t>(backendNow, 0, LatestEnd);
  if (std::abs(ahead) <= TimerTolerance) return;
  for (auto& [key, text] : balances)
    if (KindOf(key) == Kind::Timer)
      text = std::to_string(std::clamp<std::int64_t>(ReadBalance(key, text) + ahead, 0, LatestEnd));
}

void EconomyLedger::Open(const Balances& owned, std::int64_t now) {
  reported.reset();
  isOpen = true;
  for (const auto& [key, text] : owned) {
    const Kind kind = KindOf(key);
    const std::int64_t balance = ReadBalance(key, text);
    const std::int64_t before = kind == Kind::Timer ? now : 0;
    if (balance <= before) continue;
    const bool isLevel = kind == Kind::Level;
    Append({.key = key,
            .consumeType = "none",
            .value = isLevel ? ToInt(balance) : 1,
            .count = isLevel ? 1 : ToInt(balance - before),
            .time = now});
  }
}

// The numbers follow the clock: if a damaged disk loses the last changes after they were sent, the next ones still get
// numbers that the backend has not seen.
void EconomyLedger::Append(EconomyEvent event) {
  if (!isOpen || event.count == 0) return;
  event.device = device;
  event.number = lastNumber = std::max(lastNumber + 1, event.time * 1000);
  if (!Combine(event)) unsent.push_back(std::move(event));
}

// Combines changes of the same kind, so that the list stays short during months without a network. Only changes that no
// request can have contained are touched. A gain is added to the earlier one and a loss to the later one, because no
// balance may fall below 0 in between.
bool EconomyLedger::Combine(EconomyEvent& event) {
  const Kind kind = KindOf(event.key);
  // A server that the player has left for good must not fill the saves with claims.
  if (unsent.size() > MostClaimedChanges) event.claim.clear();
  if (unsent.size() <= MostInARequest || !event.claim.empty()) return false;
  const auto earlier = std::find_if(unsent.begin() + MostInARequest, unsent.end(), [&](const EconomyEvent& each) {
    return each.key == event.key && each.source == event.source && each.consumeType == event.consumeType &&
           each.claim.empty() && each.device == event.device &&
           (kind != Kind::Count || (each.value == event.value && (each.count > 0) == (event.count > 0)));
  });
  if (earlier == unsent.end()) return false;
  if (kind == Kind::Timer) return CombineTimes(*earlier, event);
  const int sum = ToInt(std::int64_t{earlier->count} + event.count);
  if (kind == Kind::Count && event.count > 0) {
    earlier->count = sum;
    return true;
  }
  if (kind == Kind::Count) event.count = sum;
  unsent.erase(earlier);
  return false;
}

// One change after the other gives max(max(end, t1) + c1, t2) + c2, which is max(end, max(t1, t2 - c1)) + c1 + c2.
bool EconomyLedger::CombineTimes(EconomyEvent& earlier, const EconomyEvent& later) {
  const std::int64_t first = std::int64_t{earlier.value} * earlier.count;
  const std::int64_t sum = first + std::int64_t{later.value} * later.count;
  if (std::abs(sum) > HighestCount) return false;
  earlier.time = std::max(earlier.time, later.time - first);
  earlier.value = static_cast<int>(sum);
  earlier.count = 1;
  return true;
}

std::vector<EconomyEvent> EconomyLedger::NextRequest(std::int64_t now) const {
  std::vector<EconomyEvent> next(unsent.begin(),
                                 unsent.begin() + static_cast<std::ptrdiff_t>(std::min(unsent.size(), MostInARequest)));
  for (EconomyEvent& event : next) {
    event.time = std::min(event.time, now);  // the clock was ahead
    event.age = now - event.time;
  }
  return next;
}

bool EconomyLedger::IsUsable(const CountedChanges& answer) {
  std::set<std::string> names;
  std::size_t totals = 0;
  for (const auto& [device, keys] : answer.totals) {
    totals += keys.size();
    for (const auto& [key, total] : keys) {
      names.insert(key);
      if (std::clamp(total, -LatestEnd, LatestEnd) != total) return false;
    }
  }
  if (answer.last.size() > MostDevices || totals > MostTotals || names.size() > MostKeys ||
      ToText(Engine::JsonValue(Engine::WriteJson(answer))).size() > LargestAnswer)
    return false;
  for (const auto& [device, number] : answer.last) names.insert(device);
  for (const auto& [device, keys] : answer.totals) names.insert(device);
  return std::ranges::all_of(names, [](const std::string& name) { return name.size() <= LongestName; });
}

void EconomyLedger::Accept(const CountedChanges& answer) {
  counted = answer;
  // Every request brings the claims back, so a faulty answer must not make them too large.
  std::vector<ClaimedAmount>& claims = counted.claims;
  std::erase_if(claims, [](const ClaimedAmount& each) {
    return std::max({each.claim.size(), each.device.size(), each.key.size()}) > LongestName;
  });
  if (std::ssize(claims) > MostClaims) claims.erase(claims.begin(), claims.end() - MostClaims);
  std::erase_if(unsent, [this](const EconomyEvent& event) {
    const auto last = counted.last.find(event.device);
    return last != counted.last.end() && event.number <= last->second;
  });
  // The backend knows later changes of this device than the device itself, whose saves are older. The next ones need
  // another name.
  if (const auto own = counted.last.find(device); own != counted.last.end() && own->second > lastNumber) device.clear();
}

bool EconomyLedger::Contains(const EconomyEvent& event) const {
  return std::any_of(unsent.begin(), unsent.end(), [&](const EconomyEvent& each) {
    return each.device == event.device && each.number == event.number;
  });
}

bool EconomyLedger::KnowsAny(const std::set<std::string>& devices) const {
  return std::ranges::any_of(
      devices, [this](const std::string& name) { return name == device || counted.last.contains(name); });
}

// The numbers follow the clock.
std::int64_t EconomyLedger::LastChangeElsewhere() const {
  std::int64_t last = 0;
  for (const auto& [name, number] : counted.last)
    if (name != device) last = std::max(last, std::min(number / 1000, LatestEnd));
  return last;
}
