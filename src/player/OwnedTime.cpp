/*
 * Keeps timed possessions meaningful when the device clock is changed. Both writers store the
 * moment of the gain beside the saved end, and EndOfOwnedTime uses it to shift the end if the
 * clock now stands earlier.
 */
#include "player/OwnedTime.h"

#include <algorithm>
#include <limits>
#include <map>

#include "player/OwnedChange.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/TimeManager.h"

using Engine::DateTime;

namespace {

struct TimedGain {
  DateTime Time = {};        // UTC, by the clock of this device
  DateTime CountsFrom = {};  // earlier than that if the clock was set back since then
  BOOST_DESCRIBE_CLASS(TimedGain, (), (Time, CountsFrom), (), ())
};

struct OwnedTimeSave {
  static inline std::map<std::string, TimedGain> LastGains;  // by key
  BOOST_DESCRIBE_CLASS(OwnedTimeSave, (), (LastGains), (), ())
};
const SaveDefinitionClass<OwnedTimeSave> ownedTimeSaved;

}  // namespace

DateTime EndOfOwnedTime(const std::string& key, DateTime savedEnd) {
  const auto found = OwnedTimeSave::LastGains.find(key);
  if (found == OwnedTimeSave::LastGains.end()) return savedEnd;
  TimedGain& gain = found->second;
  const DateTime now = TimeManager::GetUtcTime();
  // Gained at 12:00 until 13:00, with the clock now at 11:00: the start becomes 11:00 and the end
  // 12:00. At 11:30 the stored 11:00 still holds, so 30 minutes remain.
  const DateTime start = now < gain.Time ? std::min(gain.CountsFrom, now) : gain.Time;
  if (std::exchange(gain.CountsFrom, start) != start) SaveManager::SaveClassAtFrameEnd<OwnedTimeSave>();
  return savedEnd - (gain.Time - start);
}

void SetOwnedTime(DateTime& savedEnd, DateTime end, const std::string& key) {
  const DateTime now = TimeManager::GetUtcTime();
  if (savedEnd <= now && end <= now) return;
  savedEnd = end;
  OwnedTimeSave::LastGains[key] = {now, now};
  SaveManager::SaveClassAtFrameEnd<OwnedTimeSave>();
}

void ExtendOwnedTime(DateTime& savedEnd, std::chrono::seconds gain, const std::string& key,
                     const std::optional<DiffInfo>& diffInfo, bool shouldSendSync,
                     const std::function<void()>& changed) {
  using std::chrono::floor, std::chrono::seconds;
  // The unshifted end is kept for the backend's difference, before savedEnd is overwritten.
  const DateTime now = TimeManager::GetUtcTime(), known = std::max(now, savedEnd);
  // EndOfOwnedTime has to run before LastGains is replaced below, since it needs the previous
  // gain.
  savedEnd = std::max(now, std::min(std::max(now, EndOfOwnedTime(key, savedEnd)) + gain, LatestOwnedTime));
  OwnedTimeSave::LastGains[key] = {now, now};
  SaveManager::SaveClassAtFrameEnd<OwnedTimeSave>();
  changed();
  // The backend adds whole seconds to the end that it knows.
  const std::int64_t change = (floor<seconds>(savedEnd) - floor<seconds>(known)).count();
  constexpr std::int64_t most = std::numeric_limits<int>::max();
  SyncOwned(key, static_cast<int>(std::clamp(change, -most, most)), 1, diffInfo, shouldSendSync);
}
