/*
 * Sets a stepped clock, triggers the scheduling and reads back what the device would deliver.
 * Losing the focus and quitting both rebuild the schedule from the current time, while events and
 * gifts are arranged by direct calls. Remote settings supply times and texts, including unreadable
 * ones that must not disturb the rest.
 */
#include "MenuFixture.h"
#include "engine/device/Application.h"
#include "engine/device/LocalNotifications.h"
#include "engine/objects/Objects.h"
#include "engine/text/DateForms.h"
#include "engine/text/Terms.h"
#include "meta/rewards/PlayerHealthManager.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/notification/NotificationManager.h"
#include "ui/menu/notifications/GameNotificationManager.h"
#include "ui/menu/notifications/NotificationRemoteSettings.h"

namespace {

using GameNotifications = Game::Notification::NotificationManager;

class NotificationsTest : public MenuFixture {
 protected:
  // All times lie in April 2030, so the tables need only the day and the time. The text must be a
  // readable date, because the result is dereferenced unchecked.
  static DateTime At(const char* dayAndTime) {
    return *Engine::ReadDate(Format("2030-04-{}", dayAndTime), "yyyy-MM-dd HH:mm");
  }
  // The clock has to be set before the signal, since the schedule is worked out from the time at
  // which the focus is lost.
  static void LeaveAt(const char* dayAndTime) {
    Engine::Time::UseSteppedClock(At(dayAndTime));
    MarketingSDK::OnApplicationPreFocus.Raise(false);
  }
  // Picks the notifications of one kind by their data and keeps the order in which they are
  // scheduled.
  static std::vector<std::string> Times(const std::string& kind) {
    std::vector<std::string> times;
    for (const auto& each : Engine::LocalNotifications::Current().Scheduled())
      if (each.data == kind + "Notification") times.push_back(Engine::WriteDate(each.time, "dd HH:mm"));
    return times;
  }
};

TEST_F(NotificationsTest, EachLossOfFocusReplacesTheWholeSet) {
  NotificationRemoteSettings::IsDailyRewardNotificationActive = true;
  NotificationRemoteSettings::DailyRewardNotificationDayCount = 0;
  // A reminder needs more than three hours: leaving at 15:59 still gets today's 19:00, leaving at
  // 16:00 does not, which makes 13 instead of 14 up to the 14th. The recall is the first 20:00
  // after three full days: 01 21:00 plus 72 hours is 04 21:00, so it falls on the 5th.
  const struct {
    const char *Left, *FirstReminder;
    std::size_t Reminders;
    const char *Recall, *DailyReward;
  } cases[] = {{"01 09:00", "01 19:00", 14, "04 20:00", "01 09:00"},
               {"01 15:59", "01 19:00", 14, "04 20:00", "02 09:00"},
               {"01 16:00", "02 19:00", 13, "04 20:00", "02 09:00"},
               {"01 21:00", "02 19:00", 13, "05 20:00", "02 09:00"}};
  // Nothing is cleared between the cases. If the old set were not replaced, the counts would grow
  // from round to round.
  for (const auto& c : cases) {
    SCOPED_TRACE(c.Left);
    LeaveAt(c.Left);
    ASSERT_EQ(Times("Reminder").size(), c.Reminders);
    EXPECT_EQ(Times("Reminder").front(), c.FirstReminder);
    EXPECT_EQ(Times("Reminder").back(), "14 19:00");
    EXPECT_THAT(Times("Recall"), testing::ElementsAre(c.Recall));
    if (&c != cases)
      EXPECT_THAT(Times("DailyReward"), testing::ElementsAre(c.DailyReward));  // the first is due at once
    EXPECT_THAT(Times("Health"), testing::IsEmpty());
  }
  // An unreadable time costs only the recall; the reminders are scheduled as before.
  NotificationRemoteSettings::RecallNotifSendTime = "evening";
  LeaveAt("01 22:00");
  EXPECT_THAT(Times("Recall"), testing::IsEmpty());
  EXPECT_EQ(Times("Reminder").size(), 13u);
}

TEST_F(NotificationsTest, QuittingSchedulesTheMomentOfFullLivesUnlessNotificationsAreOff) {
  Engine::Time::UseSteppedClock(At("01 12:00"));
  Do("debug lives 3");
  World->Run(1.1);
  // With the setting off the whole schedule is empty, not just the notification about lives.
  GlobalSaveData::_isNotificationEnabled = false;
  MarketingSDK::OnApplicationPreFocus.Raise(false);
  EXPECT_THAT(Engine::LocalNotifications::Current().Scheduled(), testing::IsEmpty());

  GlobalSaveData::_isNotificationEnabled = true;
  Engine::Application::Current().Quit();
  World->Run(0.1);
  // The schedule is read after the game has ended, so it must have been made while quitting. From
  // 3 lives at 12:00, the full set is expected at 13:00.
  Kill();
  EXPECT_THAT(Times("Health"), testing::ElementsAre("01 13:00"));
  EXPECT_THAT(Times("DailyReward"), testing::IsEmpty());
}

TEST_F(NotificationsTest, EventsAndGiftsAreAnnouncedOnlyAhead) {
  const auto& manager = *Engine::Objects::Current().Root().GetInChildren<GameNotifications>();
  Engine::Time::UseSteppedClock(At("10 13:00"));
  // Now is the 10th at 13:00. The first event is over. The second has missed its start at 12:00
  // and keeps only its last day, 10 + 3 - 1 = 12. The third gets both, on the 20th and on 20 + 7 -
  // 1 = 26.
  manager.ArrangeProgressiveEvent(At("01 00:00"), 3, "Over");
  manager.ArrangeProgressiveEvent(At("10 00:00"), 3, "Running");
  manager.ArrangeProgressiveEvent(At("20 00:00"), 7, "Cup Hunt");
  EXPECT_THAT(Times("ProgressiveEventStart"), testing::ElementsAre("12 12:00", "20 12:00", "26 12:00"));
  EXPECT_EQ(Engine::LocalNotifications::Current().Scheduled().back().body, "Last day of Cup Hunt!");
  manager.ArrangeWelcomeBackGift(At("17 18:00"));
  // Gifts are announced at 18:00, never before they are ready: one minute past 18:00 on the 24th
  // moves the notice to the 25th.
  manager.ArrangeWelcomeBackGift(At("24 18:01"));
  EXPECT_THAT(Times("WelcomeBackGifts"), testing::ElementsAre("17 18:00", "25 18:00"));
}

TEST_F(NotificationsTest, TheBodyFallsBackToEnglishAndThenToAPlainText) {
  // JSON null counts as no text and logs nothing. Texts without Turkish or English, and broken
  // JSON, log one error each and still give the plain sentence.
  const struct {
    const char *Json, *Body;
    std::size_t Errors;
  } cases[] = {{R"({"en": "Hello", "tr": "Merhaba"})", "Merhaba", 0},
               {R"({"en": "Hello"})", "Hello", 0},
               {"null", "Play Knotwell!", 0},
               {R"({"pt": "Olá"})", "Play Knotwell!", 1},
               {"{broken", "Play Knotwell!", 1}};
  Engine::Terms::Current().SetLanguage("tr");
  for (const auto& c : cases) {
    NotificationRemoteSettings::RecallNotificationText = c.Json;
    EXPECT_EQ(GameNotifications::GetNotificationBodyText(NotificationType::recall), c.Body);
    EXPECT_EQ(TakeErrors().size(), c.Errors) << c.Json;
  }
}

}  // namespace
