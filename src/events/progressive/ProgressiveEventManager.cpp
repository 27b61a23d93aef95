/*
 * Turns the remote settings and the clock into a repeating schedule and moves the player from one
 * occurrence to the next. ConfigureEvents parses the settings, finds today's place in the cycle,
 * publishes the result in the static fields and then signals it. No timer drives the switch:
 * GetRemainingTime notices the end when it is called, and either switches at once or leaves a flag
 * for OnFinishedShowingRewards. Both ways meet in SwitchToNextEvent, which configures everything
 * again.
 */
#include "events/progressive/ProgressiveEventManager.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/base/Guard.h"
#include "engine/data/Record.h"
#include "events/framework/EventUtils.h"
#include "events/progressive/PlayerEventProgression.h"
#include "events/progressive/ProgressiveEventRemoteSettings.h"
#include "foundation/managers/StaticReset.h"
#include "foundation/signals/EventSignals.h"
#include "foundation/signals/RewardSignals.h"
#include "meta/rewards/MenuRewardsManager.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"
#include "sdk/core/util/TimeManager.h"

ENGINE_COMPONENT(ProgressiveEventManager);

namespace {

// Reads "dd/MM/yyyy".
std::optional<DateTime> ParseStartDate(std::string_view text) {
  if (text.size() != 10 || text[2] != '/' || text[5] != '/') return {};
  const auto number = [text](std::size_t at, std::size_t length) {
    // A part that is no number becomes 0, which is no valid day or month, so the check of the date
    // below refuses it.
    return EventUtils::ParseWholeNumber(text.substr(at, length)).value_or(0);
  };
  const std::chrono::year_month_day date = std::chrono::year(number(6, 4)) / number(3, 2) / number(0, 2);
  // The calendar accepts the year 0, so an unreadable year needs a test of its own.
  if (!date.ok() || number(6, 4) < 1) return {};
  return std::chrono::sys_days(date);
}

bool IsUnusableEvent(const EventItem& event) {
  const std::string fault = event.FindFault();
  if (!fault.empty()) Log::Warning("Progressive event {} is left out: {}", event.eventId, fault);
  return !fault.empty();
}

const StaticReset ProgressiveScheduleReset(&ProgressiveEventManager::ResetStaticVariables);

}  // namespace

void ProgressiveEventManager::OnCreated() {
  Singleton::OnCreated();
  if (!IsInstance()) return;
  Signals::Get<MenuRewardsDataAnimationFinished>().AddListener(this, [] { OnFinishedShowingRewards(); });
  Signals::Get<OnMenuRewardsAreInterrupted>().AddListener(this, [] { OnFinishedShowingRewards(); });
  // Before the remote values are in, the built-in schedule could move the player to another event and so erase the
  // saved progress. The start-up configures the events when they are in.
  if (MarketingSDK::RemoteConfig().IsLoadingCompleted()) ConfigureEvents();
}

void ProgressiveEventManager::ConfigureEvents() {
  using Settings = ProgressiveEventRemoteSettings;
  // The level is taken over even if a setting below cannot be read; only the schedule keeps its
  // old state then.
  EventStartLevel = Settings::ProgressiveEventStartLevel;
  // Everything is parsed into locals and moved into the static fields at the end, so an early
  // return cannot leave a half-built schedule.
  EventHolder holder;
  OrderHolder order;
  std::string error;
  if (!Engine::ReadJson(Settings::ProgressiveEventConfig, holder, error))
    return Log::Warning("ProgressiveEventConfig cannot be read: {}", error);
  if (!Engine::ReadJson(Settings::ProgressiveEventOrder, order, error))
    return Log::Warning("ProgressiveEventOrder cannot be read: {}", error);
  const std::optional<DateTime> firstDay = ParseStartDate(Settings::ProgressiveEventsStartDate);
  if (!firstDay) return Log::Warning("ProgressiveEventsStartDate is no date: {}", Settings::ProgressiveEventsStartDate);
  // Has to come before the sum below, so that ids of dropped events find nothing and add no days.
  std::erase_if(holder.events, IsUnusableEvent);

  // An id counts as often as it is listed. The built-in order 201, 203, 202, 203 gives 4 + 3 + 4 +
  // 3 = 14 days.
  std::chrono::days cycleLength(0);
  for (const int id : order.idOrder)
    if (const EventItem* event = holder.Find(id)) cycleLength += std::chrono::days(event->eventDuration);
  // Also keeps the remainder below from dividing by zero when no listed event is left.
  if (cycleLength.count() <= 0) return;

  // Before the first day the remainder is negative, so the schedule starts in the future.
  const DateTime now = TimeManager::GetSystemTime();
  // With a 14-day cycle from 11/09/2023, noon on 27/09 is 16 whole days later. 16 % 14 = 2, so the
  // running cycle began on 25/09.
  const auto daysIntoCycle = std::chrono::duration_cast<std::chrono::days>(now - *firstDay) % cycleLength;
  holder.Initialize(order, std::chrono::floor<std::chrono::days>(now) - daysIntoCycle);
  _eventHolder = std::move(holder);
  _orderHolder = std::move(order);
  // Must be set before GetCurrentEvent, which otherwise logs an error and returns nothing. The
  // signal goes out last, so that listeners already see the new occurrence.
  _isInitialized = true;
  _currentEvent = GetCurrentEvent();
  Signals::Get<ProgressiveEventsAreConfigured>().Dispatch();
}

std::optional<EventItem> ProgressiveEventManager::GetCurrentEvent() {
  if (!_isInitialized) {
    Log::Error("Event manager not initialized. You're probably calling this too early.");
    return {};
  }
  const DateTime now = TimeManager::GetSystemTime();
  for (const EventItem& event : _eventHolder.events)
    if (event.startDate <= now && now < event.endDate) return event;
  return _currentEvent;
}

std::chrono::microseconds ProgressiveEventManager::GetRemainingTime() {
  if (!_currentEvent) return {};
  // The flag stops a second switch when a listener asks for the remaining time while one is
  // running.
  if (_currentEvent->endDate <= TimeManager::GetSystemTime() && !_shouldEventsBeConfigured) {
    // Asked anew each time, because no signal tells the end of a reward that was shown apart from a level's.
    _isListeningToMenuRewardsDataAnimationFinished =
        MenuRewardsManager::IsShowingAnyRewards() || PlayerEventProgression::HasWaitingProgress;
    if (!_isListeningToMenuRewardsDataAnimationFinished) SwitchToNextEvent();
  }
  // Read after the possible switch, so the call that notices the end already returns the time of
  // the new occurrence.
  return _currentEvent->endDate - TimeManager::GetSystemTime();
}

void ProgressiveEventManager::OnFinishedShowingRewards() {
  // Clearing the flag first lets two signals for the same rewards cause one switch, and rewards
  // that nobody waited for cause none.
  if (std::exchange(_isListeningToMenuRewardsDataAnimationFinished, false)) SwitchToNextEvent();
}

void ProgressiveEventManager::SwitchToNextEvent() {
  _shouldEventsBeConfigured = true;
  Engine::Guarded([] {
    ConfigureEvents();
    Signals::Get<NewProgressiveEventStarted>().Dispatch();
  });
  // If the flag stayed set, GetRemainingTime would never switch again.
  _shouldEventsBeConfigured = false;
}

void ProgressiveEventManager::ResetStaticVariables() {
  EventStartLevel = 0;
  _eventHolder = {};
  _orderHolder = {};
  _currentEvent.reset();
  _isInitialized = _shouldEventsBeConfigured = _isListeningToMenuRewardsDataAnimationFinished = false;
}
