/*
 * Rebuilds the whole schedule of local notifications when the game loses the focus.
 * OnApplicationPreFocus cancels what earlier runs have scheduled, kind by kind, and then calls the
 * Arrange methods, which work out delivery times from the current time, the saved progress and the
 * remote settings. They all end in Send, which passes the kind along as the data that the next
 * cancellation looks for. Cancelling has to come first, or each pause would add another set of the
 * same notifications.
 */
#include "ui/menu/notifications/GameNotificationManager.h"

#include <map>
#include <optional>

#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "engine/text/DateForms.h"
#include "engine/text/Terms.h"
#include "events/progressive/ProgressiveEventManager.h"
#include "events/progressive/ProgressiveEventRemoteSettings.h"
#include "meta/rewards/PlayerHealthManager.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/notification/NotificationManager.h"
#include "sdk/core/remote_config/RemoteConfigDefinitionClass.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"
#include "sdk/core/util/TimeManager.h"
#include "store/retention/WelcomeBackGiftManager.h"
#include "ui/menu/notifications/NotificationRemoteSettings.h"

namespace Game::Notification {

ENGINE_COMPONENT(NotificationManager);

namespace {

using Settings = NotificationRemoteSettings;
using std::chrono::days, std::chrono::hours, std::chrono::minutes, std::chrono::seconds;

const RemoteConfigDefinitionClass<Settings> notificationSettings;
// One notification is scheduled for each of these days.
const RemoteRange dayCountRanges[] = {{Settings::ReminderNotificationDayCount, 0, 365},
                                      {Settings::DailyRewardNotificationDayCount, 0, 365}};

// Each kind is both the data given to a notification in Send and the key for cancelling it. A
// changed string would leave notifications that are already scheduled under the old one out of
// reach.
constexpr const char* HealthKind = "HealthNotification";
constexpr const char* RecallKind = "RecallNotification";
constexpr const char* ReminderKind = "ReminderNotification";
constexpr const char* EventKind = "ProgressiveEventStartNotification";
constexpr const char* DailyRewardKind = "DailyRewardNotification";
constexpr const char* WelcomeBackKind = "WelcomeBackGiftsNotification";
constexpr int HighPriority = 10, MediumPriority = 9, LowPriority = 8;

// The date at an "hour:minute" setting. A part that is no number counts as 0, and one that is too large as the largest.
// Without a colon there is no time.
std::optional<DateTime> AtTime(DateTime date, std::string_view time) {
  const std::vector<std::string_view> parts = Engine::Split(time, ':');
  if (parts.size() < 2) return std::nullopt;
  const auto number = [](std::string_view part) { return Engine::ParseNumber(Engine::Trim(part)).value_or(0); };
  // The date is cut to midnight before the time is added, and the clamps keep the result on the
  // same day. "19:00" on 5 March at 14:20 gives 5 March 19:00, and "25:70" gives 23:59.
  return std::chrono::floor<days>(date) + hours(std::clamp(number(parts[0]), 0, 23)) +
         minutes(std::clamp(number(parts[1]), 0, 59));
}

// Finds the first moment with this time of day that is not before the earliest one. With "20:00",
// 5 March 21:30 leads to 6 March 20:00, while exactly 20:00 stays as it is. One day is enough, as
// the time on the same day is less than a day behind. A time without a colon stays empty, and the
// callers then send nothing.
std::optional<DateTime> FirstTimeFrom(DateTime earliest, std::string_view time) {
  const std::optional<DateTime> sameDay = AtTime(earliest, time);
  return sameDay && *sameDay < earliest ? *sameDay + days(1) : sameDay;
}

// Returns the setting itself, not a copy. A type without a case of its own, such as
// daily_retention, gets the reminder text.
const std::string& BodyJson(NotificationType type) {
  switch (type) {
    case NotificationType::max_energies_refilled: return Settings::LifeLocalNotificationText;
    case NotificationType::daily_reward: return Settings::DailyRewardNotificationText;
    case NotificationType::progressive_event: return Settings::ProgEventNotificationText;
    case NotificationType::progressive_event_last_day: return Settings::ProgEventLastDayNotificationText;
    case NotificationType::recall: return Settings::RecallNotificationText;
    case NotificationType::welcome_back_gift: return Settings::WelcomeBackGiftsNotificationText;
    default: return Settings::ReminderNotificationText;
  }
}

}  // namespace

// Looks for the text in the current language and then in English: for "de" and a setting with only
// "en" and "tr", the English text is used. A blank setting gives the fallback quietly, while
// unreadable JSON or a missing English text is logged first.
std::string NotificationManager::GetNotificationBodyText(NotificationType type) {
  constexpr const char* Fallback = "Play Knotwell!";
  const std::string& json = BodyJson(type);
  if (Engine::Trim(json).empty()) return Fallback;
  // The optional tells a JSON null, which gives the fallback quietly, from an empty object, which
  // counts as an error.
  std::optional<std::map<std::string, std::string>> texts;
  std::string error;
  if (Engine::ReadJson(json, texts, error)) {
    if (!texts) return Fallback;
    for (const std::string& language : {Engine::Terms::Current().Language(), std::string("en")})
      if (const auto found = texts->find(language); found != texts->end()) return found->second;
    error = "there is no English text";
  }
  Log::Error("Deserialize exception for : {}, Exception : {}", json, error);
  return Fallback;
}

void NotificationManager::OnCreated() {
  // Until the loading has completed, nothing is arranged, since times, texts and switches could
  // still change.
  MarketingSDK::RemoteConfig().ListenToLoadingCompleted({this, [this] { _isLoadingCompleted = true; }});
  MarketingSDK::OnApplicationPreFocus.Add(this, &NotificationManager::OnApplicationPreFocus);
}

void NotificationManager::OnApplicationPreFocus(bool hasFocus) const {
  if (hasFocus || !_isLoadingCompleted || !GlobalSaveData::_isNotificationEnabled) return;
  constexpr const char* Banner = "****************** Arranging Notification On Game Paused ! ******************";
  if (_debugLogActive) Log::Info(Banner);
  // A new kind must be added to this list too, or its notifications pile up with each pause.
  for (const char* kind : {HealthKind, RecallKind, ReminderKind, EventKind, DailyRewardKind, WelcomeBackKind})
    MarketingSDK::NotificationManager().CancelNotificationsWithData(kind);
  ArrangeHealthNotification();
  if (Settings::IsRecallNotificationActive) ArrangeRecallNotification();
  if (Settings::IsReminderNotificationActive) ArrangeReminderNotifications();
  if (Settings::IsProgEventNotificationActive) ArrangeProgressiveEventNotifications();
  if (Settings::IsDailyRewardNotificationActive) ArrangeDailyRewardNotifications();
  if (Settings::IsWelcomeBackGiftsNotificationActive) ArrangeWelcomeBackGiftsNotification();
  if (_debugLogActive) Log::Info(Banner);
}

void NotificationManager::ArrangeHealthNotification() const {
  // With a setting of 4, a player with 5 lives gets no notification and one with 4 does. The
  // delivery is the moment when all lives are back: 1800 remaining seconds mean half an hour from
  // now.
  if (PlayerHealthSaveData::PlayerHealth() > Settings::MinLifeLocalNotification) return;
  Send(HealthKind, HighPriority, GetNotificationBodyText(NotificationType::max_energies_refilled),
       TimeManager::GetSystemTime() + seconds(PlayerHealthManager::GetRemainingSecondsToGainAllHealth()));
}

void NotificationManager::ArrangeRecallNotification() const {
  // The waiting time is added before the time of day is looked for, so the wait can get longer but
  // never shorter. Leaving on Monday at 21:00 with 72 hours and "20:00" gives Thursday 21:00 and
  // so a delivery on Friday at 20:00.
  const DateTime earliest = TimeManager::GetSystemTime() + hours(Settings::RecallNotifWaitTime);
  if (const auto delivery = FirstTimeFrom(earliest, Settings::RecallNotifSendTime))
    Send(RecallKind, HighPriority, GetNotificationBodyText(NotificationType::recall), *delivery);
}

void NotificationManager::ArrangeReminderNotifications() const {
  const DateTime now = TimeManager::GetSystemTime();
  const auto today = AtTime(now, Settings::ReminderNotificationTime);
  if (!today) return;
  const std::string body = GetNotificationBodyText(NotificationType::daily_retention);
  // Today's reminder is left out when it would come too soon after playing. With "19:00" and 180
  // minutes, it is sent when the player leaves at 15:59 but not at 16:00.
  if (now < *today - minutes(Settings::ReminderNotificationMinIdleDuration))
    Send(ReminderKind, MediumPriority, body, *today);
  // Today counts as the first day even if its reminder was left out, so a count of 14 adds the 13
  // days after it.
  for (int day = 1; day < Settings::ReminderNotificationDayCount; ++day)
    Send(ReminderKind, MediumPriority, body, *today + days(day));
}

void NotificationManager::ArrangeProgressiveEventNotifications() const {
  if (GlobalSaveData::Level() < ProgressiveEventRemoteSettings::ProgressiveEventStartLevel) return;
  for (const auto& event : ProgressiveEventManager::GetEvents())
    ArrangeProgressiveEvent(event.startDate, event.eventDuration, event.GetEventName());
}

void NotificationManager::ArrangeProgressiveEvent(DateTime startDate, int durationInDays,
                                                  const std::string& eventName) const {
  // Only the date of the start matters here; its time of day is replaced by the setting.
  const auto start = AtTime(startDate, Settings::ProgEventNotificationTime);
  if (!start) return;
  const auto sendIfAhead = [&](NotificationType type, DateTime delivery) {
    // A moment that has passed is dropped by itself, so an event that is already running can still
    // announce its last day.
    if (TimeManager::GetSystemTime() < delivery)
      Send(EventKind, MediumPriority, Engine::Replace(GetNotificationBodyText(type), "[EventName]", eventName),
           delivery);
  };
  sendIfAhead(NotificationType::progressive_event, *start);
  // The first day counts as part of the duration. An event of 3 days that starts on 10 May has its
  // last day on 12 May.
  sendIfAhead(NotificationType::progressive_event_last_day, *start + days(durationInDays - 1));
}

void NotificationManager::ArrangeDailyRewardNotifications() const {
  // Unlike the reminders, the count begins with the first delivery that is still ahead. At 10:00
  // with "09:00" that is tomorrow, and a count of 14 then gives 14 notifications.
  const auto first = FirstTimeFrom(TimeManager::GetSystemTime(), Settings::DailyRewardNotificationTime);
  if (!first) return;
  const std::string body = GetNotificationBodyText(NotificationType::daily_reward);
  // At least one is sent, even with a count of 0.
  for (int day = 0; day < std::max(1, Settings::DailyRewardNotificationDayCount); ++day)
    Send(DailyRewardKind, LowPriority, body, *first + days(day));
}

void NotificationManager::ArrangeWelcomeBackGiftsNotification() const {
  if (!WelcomeBackGiftManager::CanArrangeNotification()) return;
  for (const DateTime moment : WelcomeBackGiftManager::GetNextWelcomeBackGiftsDateTimes())
    ArrangeWelcomeBackGift(moment);
}

void NotificationManager::ArrangeWelcomeBackGift(DateTime giftReadyAt) const {
  // A gift that is ready at 19:10 is announced at "18:00" on the next day, never before it is
  // ready.
  if (const auto delivery = FirstTimeFrom(giftReadyAt, Settings::WelcomeBackGiftsNotificationTime))
    Send(WelcomeBackKind, HighPriority, GetNotificationBodyText(NotificationType::welcome_back_gift), *delivery);
}

// The one way from the Arrange methods to the SDK, so each notification has the same title and
// carries the kind by which it can be cancelled.
void NotificationManager::Send(const char* kind, int priority, const std::string& body, DateTime delivery) const {
  MarketingSDK::NotificationManager().SendNotification(Settings::NotificationTitle, body, delivery, kind, priority);
  LogNotificationText(delivery, body);
}

void NotificationManager::LogNotificationText(DateTime delivery, const std::string& body) const {
  if (_debugLogActive)
    Log::Info("Notification is set at {} with text ({})", Engine::WriteDate(delivery, "yyyy-MM-dd HH:mm:ss"), body);
}

}  // namespace Game::Notification
