/*
 * Runs the daily gift: finds the entry of the remote cycle that is due, grants it once and works
 * out when the next can be taken. The state hangs on _nextDailyRewardTime, a local time first set
 * when the remote config has loaded; the gift day and the index in the cycle derive from it. From
 * then on signals drive the changes: a taken gift is marked as claimed in the saved data, and a
 * finished countdown moves the time on by a day and opens the next gift.
 */
#include "store/retention/DailyRewardManager.h"

#include <algorithm>

#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "engine/text/DateForms.h"
#include "foundation/enums/EconomyWords.h"
#include "foundation/signals/OfferSignals.h"
#include "meta/rewards/RewardGrants.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/remote_config/RemoteConfigDefinitionClass.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"

ENGINE_COMPONENT(DailyRewardManager);

namespace {

const RemoteConfigDefinitionClass<DailyRewardRemoteConfigs> dailyRewardSettings;
const RemoteRange dailyRewardRange(DailyRewardRemoteConfigs::DailyRewardCounts, 1, 1'000'000);
const SaveDefinitionClass<DailyRewardSaveData> dailyRewardSave(SaveFieldType::Synced);

constexpr std::chrono::days OneDay(1);
constexpr const char* StartDatePattern = "dd/MM/yyyy";

int DailyCycleLength() { return static_cast<int>(DailyRewardRemoteConfigs::DailyRewardCounts.size()); }

bool AreDailyListsUsable() {
  const std::vector<int>& types = DailyRewardRemoteConfigs::DailyRewardTypes;
  const auto isKnown = [](int type) {
    return Game::Common::Utils::ParseRewardType(std::to_string(type)) != EventRewardType::None;
  };
  return DailyCycleLength() > 0 && std::ssize(types) == DailyCycleLength() && std::ranges::all_of(types, isKnown);
}

// "9" gives 09:00, as a missing or unreadable part counts as 0. An hour above 23 becomes 23:59,
// and minutes are clamped to 0..59.
DateTime CollectTimeOn(DateTime day) {
  const std::vector<std::string_view> parts = Engine::Split(DailyRewardRemoteConfigs::DailyRewardCollectTime, ':');
  const auto numberAt = [&parts](std::size_t index) {
    return index < parts.size() ? Engine::ParseNumber(Engine::Trim(parts[index])).value_or(0) : 0;
  };
  const int hour = numberAt(0);
  if (hour > 23) return TimeManager::ChangeTime(day, 23, 59, 0);
  return TimeManager::ChangeTime(day, std::max(hour, 0), std::clamp(numberAt(1), 0, 59), 0);
}

}  // namespace

void DailyRewardManager::OnCreated() {
  Signals::Get<DailyRewardIsTakenSignal>().AddListener(this, &OnGiftTaken);
  Signals::Get<DailyRewardCountdownFinishedSignal>().AddListener(this, &OnCountdownFinished);
  MarketingSDK::RemoteConfig().OnLoadingCompleted.Add(this, &OnLoadingCompleted);
}

void DailyRewardManager::OnLoadingCompleted() {
  using Saved = DailyRewardSaveData;
  UpdateNextCollectTime();
  if (!AreDailyListsUsable())
    return Log::Error("DailyRewardTypes and DailyRewardCounts must have the same length, and only known rewards");
  // std::exchange sets the flag and gives its old value, so the first activation starts at index
  // 0.
  const bool keepsPlace = std::exchange(Saved::IsDailyRewardActivated, true) && Saved::LastDailyRewardLength > 0;
  const int index = keepsPlace ? CalculateCurrentRewardIndex(true) : 0;
  // Moves the start to index days before the current gift: with the next time at 10/06 09:00 and
  // index 2 it becomes 07/06, from which CalculateCurrentRewardIndex gets 2 again. This keeps the
  // place when the length changes later: 10 days into a cycle of 4 is index 2, but would read as 4
  // in a cycle of 6 had the start not moved.
  Saved::DailyRewardStartDate = Engine::WriteDate(_nextDailyRewardTime - (index + 1) * OneDay, StartDatePattern);
  Saved::LastDailyRewardLength = DailyCycleLength();
  SaveManager::SaveClassAtFrameEnd<Saved>();
}

void DailyRewardManager::UpdateNextCollectTime() {
  using Saved = DailyRewardSaveData;
  const DateTime now = TimeManager::GetSystemTime();
  _nextDailyRewardTime = CollectTimeOn(now);
  if (now > _nextDailyRewardTime) _nextDailyRewardTime += OneDay;
  DateTime& claim = Saved::DailyRewardClaimTime;
  claim = std::min(claim, TimeManager::GetUtcTime());  // the clock may have been ahead
  // The claim is brought to local time to match the next time. With collection at 09:00 and now
  // Tuesday 10:00, the next time is Wednesday 09:00: a claim at 09:30 today lies 23.5 hours before
  // it, within the one-day limit below, and one at 08:00 lies 25 hours before it.
  const auto sinceClaim = _nextDailyRewardTime - (claim + Time::LocalOffset());
  // The gift of this day or the next one may have been taken where that day had begun earlier: on a device in another
  // time zone, or before the clock was set back.
  const auto ahead = Saved::LastGiftDay - GiftDay();
  const bool isTaken = sinceClaim < 2 * OneDay && ahead >= ahead.zero() && ahead <= OneDay;
  // A gift taken on Wednesday at 10:00 names Thursday. With the clock set back to Tuesday 10:00
  // the next time is first Wednesday 09:00, ahead is one day, and the wait is extended to Thursday
  // 09:00.
  if (isTaken) _nextDailyRewardTime += ahead;
  Saved::IsDailyRewardClaimed = isTaken || (Saved::IsDailyRewardClaimed && sinceClaim < OneDay);
}

void DailyRewardManager::CatchUpWithClock() {
  const auto left = _nextDailyRewardTime - TimeManager::GetSystemTime();
  if (left.count() < 0 || left > OneDay) UpdateNextCollectTime();  // more than a day when the clock was set back
}

int DailyRewardManager::RemainingTime() {
  const auto left = std::chrono::floor<std::chrono::seconds>(_nextDailyRewardTime - TimeManager::GetSystemTime());
  return DailyRewardSaveData::IsDailyRewardClaimed && left.count() > 0 ? static_cast<int>(left.count()) : 0;
}

bool DailyRewardManager::IsNextGiftDue() { return TimeManager::GetSystemTime() >= _nextDailyRewardTime; }

int DailyRewardManager::CalculateCurrentRewardIndex(bool isCalculatingWithCurrentRemoteConfigs) {
  const int length =
      isCalculatingWithCurrentRemoteConfigs ? DailyCycleLength() : DailyRewardSaveData::LastDailyRewardLength;
  const std::optional<DateTime> start = Engine::ReadDate(DailyRewardSaveData::DailyRewardStartDate, StartDatePattern);
  if (length <= 0 || !start) return 0;
  // The current gift's period began one day before the next time. The remainder is negative for a
  // start date in the future, so the length is added: -1 in a cycle of 4 gives index 3.
  const auto days = std::chrono::floor<std::chrono::days>(_nextDailyRewardTime - OneDay - *start).count();
  return static_cast<int>((days % length + length) % length);
}

std::optional<EventTypeAmount> DailyRewardManager::CurrentGift() {
  if (!AreDailyListsUsable()) return std::nullopt;
  const auto index = static_cast<std::size_t>(CalculateCurrentRewardIndex(true));
  return EventTypeAmount{static_cast<EventRewardType>(DailyRewardRemoteConfigs::DailyRewardTypes[index]),
                         DailyRewardRemoteConfigs::DailyRewardCounts[index]};
}

void DailyRewardManager::OnGiftTaken() {
  const std::optional<EventTypeAmount> gift = CurrentGift();
  // The flag is set before anything is granted, so a second signal for the same gift stops here.
  if (!gift || std::exchange(DailyRewardSaveData::IsDailyRewardClaimed, true)) return;
  DailyRewardSaveData::DailyRewardClaimTime = TimeManager::GetUtcTime();
  DailyRewardSaveData::LastGiftDay = GiftDay();
  SaveManager::SaveClassAtFrameEnd<DailyRewardSaveData>();
  // GiftDay is the date of the next collect time: with collection at 09:00, a gift taken on the
  // 10th at 10:00 is named after the 11th. The text stays the same for that whole period and
  // changes with the next.
  const std::string claim = "daily_reward/" + Engine::WriteDate(GiftDay(), "yyyy-MM-dd");
  Game::Common::Utils::SaveEventRewardType(
      gift->EventRewardType, gift->Amount,
      DiffInfo{DiffReason::daily_reward, DiffReasonAction::daily_reward_open}.Once(claim), true);
}

void DailyRewardManager::OnCountdownFinished() {
  // The time is moved and the flag cleared before CatchUpWithClock, which may recompute both. A
  // countdown that ends on time leaves just under a day, and nothing more changes; after days of
  // pause the time left is negative and is worked out again from the clock.
  _nextDailyRewardTime += OneDay;
  DailyRewardSaveData::IsDailyRewardClaimed = false;
  CatchUpWithClock();  // the game may have been paused for days
  SaveManager::SaveClassAtFrameEnd<DailyRewardSaveData>();
}
