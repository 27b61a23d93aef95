/*
 * Reads the weekday and time settings of events and works out from them whether an event runs on a
 * date and when its run ends. The overloads without a date use the current system time. The
 * parsers report malformed text as a warning or an empty result, and the finish date builds on the
 * same weekday check.
 */
#include "events/framework/EventUtils.h"

#include <algorithm>

#include "engine/base/Text.h"
#include "engine/data/EnumWords.h"
#include "events/framework/BannerEvents.h"
#include "events/framework/EventSystemSaveData.h"
#include "sdk/core/util/TimeManager.h"

namespace {

std::optional<std::chrono::minutes> ReadHoursAndMinutes(std::string_view text) {
  const std::vector<std::string_view> parts = Engine::Split(text, ':');
  if (parts.size() != 2) return {};
  // A part that is no number becomes -1 and fails the range check below, so "24:00" and "x:10" are
  // both refused, while "0:05" gives five minutes.
  const int hours = EventUtils::ParseWholeNumber(parts[0]).value_or(-1);
  const int minutes = EventUtils::ParseWholeNumber(parts[1]).value_or(-1);
  if (hours < 0 || hours > 23 || minutes < 0 || minutes > 59) return {};
  return std::chrono::hours(hours) + std::chrono::minutes(minutes);
}

}  // namespace

std::optional<int> EventUtils::ParseWholeNumber(std::string_view text) {
  return Engine::ParseNumber(Engine::Trim(text));
}

EventDays EventUtils::ParseDays(std::string_view text) {
  EventDays days;
  // A blank setting means no event days and returns before the loop could warn about it.
  if (Engine::Trim(text).empty()) return days;
  for (const std::string_view part : Engine::Split(text, ',')) {
    if (const std::optional<int> day = ParseWholeNumber(part))
      days.push_back(*day);
    else
      Log::Warning("Skipping \"{}\" in the event days \"{}\"", part, text);
  }
  return days;
}

std::chrono::minutes EventUtils::ParseHoursAndMinutes(std::string_view text, std::string_view fallback) {
  if (const auto time = ReadHoursAndMinutes(text)) return *time;
  Log::Warning("\"{}\" is not of the form h:mm, using \"{}\"", text, fallback);
  // The fallback must itself be well formed, because value() throws on an empty result.
  return ReadHoursAndMinutes(fallback).value();
}

bool EventUtils::CheckForDaySuitabilityForEvent(DateTime dateTimeToCheck, const EventDays& allowedDays) {
  const std::chrono::weekday weekday(std::chrono::floor<std::chrono::days>(dateTimeToCheck));
  const auto number = static_cast<int>(weekday.iso_encoding());
  // The ISO number runs from 1 for Monday to 7 for Sunday, so a 0 in the list is compared as 7.
  return std::any_of(allowedDays.begin(), allowedDays.end(), [&](int day) { return (day == 0 ? 7 : day) == number; });
}

bool EventUtils::CheckForDaySuitabilityForEvent(const EventDays& allowedDays) {
  return CheckForDaySuitabilityForEvent(TimeManager::GetSystemTime(), allowedDays);
}

std::optional<DateTime> EventUtils::GetEventFinishDate(DateTime date, const EventDays& allowedDays) {
  using namespace std::chrono;
  if (allowedDays.size() > 7 || !CheckForDaySuitabilityForEvent(date, allowedDays)) return {};
  const sys_days today = floor<days>(date);
  days length(1);
  while (length < days(7) && CheckForDaySuitabilityForEvent(today + length, allowedDays)) ++length;
  // The loop reaches seven only when all weekdays are allowed, and the run is then cut at Sunday:
  // from a Wednesday, 4 + 1 gives 5 days. With "5,6,7" on a Saturday the length is 2, so the
  // result is Monday 0:00 less a millisecond.
  if (length == days(7)) length = Sunday - weekday(today) + days(1);
  return today + length - milliseconds(1);
}

std::optional<DateTime> EventUtils::GetEventFinishDate(const EventDays& allowedDays) {
  return GetEventFinishDate(TimeManager::GetSystemTime(), allowedDays);
}

Game::MenuRewards::MenuRewardsAcquireType EventUtils::ChestOfRank(int rank) {
  using enum Game::MenuRewards::MenuRewardsAcquireType;
  return rank == 1 ? ChestGold : rank == 2 ? ChestSilver : ChestBronze;
}

void EventUtils::ChangeHasJointEventValue(KnotwellEventType eventType, bool state) {
  EventSystemSaveData::SetHasJoined(eventType, state);
}

IBannerJoinEvent* EventUtils::GetBannerJoinEventForKnotwellEventType(KnotwellEventType eventType) {
  using enum KnotwellEventType;
  // Other kinds log an error and give null, so the caller must check the result.
  if (eventType == RushEvent || eventType == WinStreakEvent || eventType == LevelRaceEvent)
    return BannerEvents::FindJoinEvent(eventType);
  Log::Error("Unhandled case at GetBannerJoinEventForKnotwellEventType for : {}", Engine::EnumName(eventType));
  return nullptr;
}
