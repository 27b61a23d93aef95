#include "sdk/backend/EconomyLedger.h"

#include <algorithm>
#include <charconv>
#include <limits>
#include <set>

namespace {

constexpr std::int64_t TimerTolerance = 60;  // seconds by which the clocks of game and backend may differ
constexpr std::int64_t HighestCount = std::numeric_limits<int>::max();
constexpr std::int64_t LatestEnd = 253'402'300'799;  // of a timer: the last second of the year 9999

// How the changes of a key add up: counts are summed, a timer is the Unix time of its end, and the highest level
// counts.
enum class Kind { Count, Timer, Level };

Kind KindOf(const std::string& key) {
  if (key.ends_with("Timer")) return Kind::Timer;
  return key.starts_with("level") ? Kind::Level : Kind::Count;
}

std::optional<std::int64_t> NumberOf(const std::string& text) {
  std::int64_t number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return number;
}

// No higher than the game can hold, whatever the backend has sent.
std::int64_t BalanceOf(const EconomyLedger::Balances& balances, const std::string& key) {
  const auto found = balances.find(key);
  const std::int64_t balance = found == balances.end() ? 0 : NumberOf(found->second).value_or(0);
  const std::int64_t highest = KindOf(key) == Kind::Timer ? LatestEnd : HighestCount;
  return std::clamp(balance, -highest, highest);
}

void Apply(const EconomyEvent& event, EconomyLedger::Balances& balances) {
  const std::int64_t change = std::int64_t{event.value} * event.count;
  const std::int64_t before = BalanceOf(balances, event.key);
  const Kind kind = KindOf(event.key);
  balances[event.key] = std::to_string(
      kind == Kind::Level   ? std::max<std::int64_t>(before, event.value)
      : kind == Kind::Timer ? std::clamp<std::int64_t>(std::max(before, event.time) + change, 0, LatestEnd)
                            : std::clamp<std::int64_t>(before + change, 0, HighestCount));
}

bool IsSame(const std::string& key, std::int64_t a, std::int64_t b, std::int64_t now) {
  if (KindOf(key) != Kind::Timer) return a == b;
  return (a <= now && b <= now) || std::abs(a - b) <= TimerTolerance;
}

int ToInt(std::int64_t number) {
  return static_cast<int>(
      std::clamp<std::int64_t>(number, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

}  // namespace

void EconomyLedger::Append(EconomyEvent event) {
  if (!balances) return;
  event.device = device;
  event.number = ++lastNumber;
  Apply(event, *balances);
  if (!Combine(event)) unsent.push_back(std::move(event));
}

// Combines changes of the same kind, so that the list stays short during months without a network. Only changes that no
// request can have contained are touched. A gain is added to the earlier one and a loss to the later one, because no
// balance may fall below 0 in between.
bool EconomyLedger::Combine(EconomyEvent& event) {
  const Kind kind = KindOf(event.key);
  if (unsent.size() <= MostInARequest || kind == Kind::Timer) return false;
  const auto earlier = std::find_if(unsent.begin() + MostInARequest, unsent.end(), [&](const EconomyEvent& each) {
    return each.key == event.key && each.source == event.source && each.consumeType == event.consumeType &&
           each.claim == event.claim &&
           (kind == Kind::Level || (each.value == event.value && (each.count > 0) == (event.count > 0)));
  });
  if (earlier == unsent.end()) return false;
  const int sum = ToInt(std::int64_t{earlier->count} + event.count);
  if (kind == Kind::Count && event.count > 0) {
    earlier->count = sum;
    return true;
  }
  if (kind == Kind::Count) event.count = sum;
  unsent.erase(earlier);
  return false;
}

std::vector<EconomyEvent> EconomyLedger::NextRequest() const {
  return {unsent.begin(), unsent.begin() + static_cast<std::ptrdiff_t>(std::min(unsent.size(), MostInARequest))};
}

void EconomyLedger::Accept(std::int64_t last) {
  std::erase_if(unsent, [last](const EconomyEvent& event) { return event.number <= last; });
  if (last <= lastNumber) return;
  *this = {};  // numbered anew, under another name of the device
}

std::vector<std::string> EconomyLedger::Merge(Balances theirs, const Balances& owned, std::int64_t now) {
  for (const EconomyEvent& event : unsent) Apply(event, theirs);
  const bool takesTheirs = std::exchange(hasRestored, false) || !balances;
  const Balances known = balances.value_or(theirs);
  if (!takesTheirs) theirs.insert(known.begin(), known.end());  // a balance that the answer leaves out is not 0
  balances = theirs;

  std::vector<std::string> changed;
  std::set<std::string> keys;
  for (const auto& [key, value] : theirs) {
    if (owned.contains(key))
      keys.insert(key);
    else if (takesTheirs || !known.contains(key) || known.at(key) != value)
      changed.push_back(key);
  }
  for (const auto& [key, value] : owned) keys.insert(key);

  for (const std::string& key : keys) {
    const std::int64_t here = BalanceOf(owned, key), there = BalanceOf(theirs, key), before = BalanceOf(known, key);
    if (IsSame(key, here, there, now)) continue;
    const Kind kind = KindOf(key);
    if (kind == Kind::Level) {
      if (here > there) Append({.key = key, .consumeType = "none", .value = ToInt(here), .count = 1, .time = now});
    } else if (!takesTheirs && !IsSame(key, here, before, now)) {
      const std::int64_t change = kind == Kind::Timer ? here - std::max(before, now) : here - before;
      if (kind == Kind::Count || change > 0)
        Append({.key = key, .consumeType = "none", .value = 1, .count = ToInt(change), .time = now});
    }
    const bool isKnownThere = theirs.contains(key) || !takesTheirs;
    if (isKnownThere && !IsSame(key, here, BalanceOf(*balances, key), now)) changed.push_back(key);
  }
  return changed;
}
