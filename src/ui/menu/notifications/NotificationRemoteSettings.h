/*
 * Holds the built-in values for scheduling local notifications, which the remote configuration can
 * replace. The fields are static, so there is one set for the whole program. NotificationManager
 * reads them anew whenever it rebuilds the schedule, and a changed value therefore takes effect at
 * the next rebuild.
 */
#pragma once
#include <string>

#include "engine/base/Describe.h"

// Remote settings of the local notifications. Times are local "hour:minute"; texts are JSON from language to text.
struct NotificationRemoteSettings {
  // Shared by the notifications of every kind.
  static inline std::string NotificationTitle = "Knotwell";

  static inline int MinLifeLocalNotification = 4;  // sent only with at most this many lives
  // Each of these texts needs an "en" entry, as a language without its own text falls back to it.
  // Here a player with "pt" reads the English text.
  static inline std::string LifeLocalNotificationText = R"({"en":"Your lives are full!❤❤❤❤❤ Enjoy Knotwell now!",)"
                                                        R"("tr":"Canların doldu!❤❤❤❤❤ Şimdi Knotwell vakti!"})";

  // Turning such a switch off stops new notifications of its kind, while those already scheduled
  // are still cancelled at the next rebuild. The health notification has no switch.
  static inline bool IsReminderNotificationActive = true;
  // Includes today, so 14 reaches 13 days ahead.
  static inline int ReminderNotificationDayCount = 14;
  // A time without a colon stops the notifications that depend on it.
  static inline std::string ReminderNotificationTime = "19:00";
  // With "19:00", today's reminder is dropped from 16:00 on. The later days are not affected.
  static inline int ReminderNotificationMinIdleDuration = 180;  // minutes
  static inline std::string ReminderNotificationText =
      R"({"en":"Free for a while? Dive into the levels and events!","tr":"Linkleme zamanı!","pt":"Hora de conectar!"})";

  static inline bool IsProgEventNotificationActive = true;
  // Used on the first day of an event and on its last.
  static inline std::string ProgEventNotificationTime = "12:00";
  // The placeholder [EventName] is replaced by the name of the event and has to be kept in each
  // translation.
  static inline std::string ProgEventNotificationText = R"({"en":"[EventName] is on!","tr":"[EventName] başladı!"})";
  static inline std::string ProgEventLastDayNotificationText =
      R"({"en":"Last day of [EventName]!","tr":"[EventName] bitmek üzere!"})";

  static inline bool IsDailyRewardNotificationActive = false;
  // Counted from the first delivery, which may be tomorrow; below 1 it counts as 1.
  static inline int DailyRewardNotificationDayCount = 14;
  static inline std::string DailyRewardNotificationTime = "09:00";
  static inline std::string DailyRewardNotificationText =
      R"({"en":"Your daily gift is ready!","tr":"Günlük ödülün hazır!"})";

  static inline bool IsRecallNotificationActive = true;
  // The send time is looked for after this wait, so 72 means a delivery at least 72 and less than
  // 96 hours after leaving.
  static inline int RecallNotifWaitTime = 72;  // hours
  static inline std::string RecallNotifSendTime = "20:00";
  static inline std::string RecallNotificationText =
      R"({"en":"Stressful day? It's time to play Knotwell!","tr":"Yorucu bir gün müydü? Knotwell ile rahatla!",)"
      R"("pt":"Dia estressante? É hora de jogar Knotwell!!"})";

  static inline bool IsWelcomeBackGiftsNotificationActive = true;
  static inline std::string WelcomeBackGiftsNotificationTime = "18:00";
  static inline std::string WelcomeBackGiftsNotificationText =
      R"({"en":"We have special gifts just for you, come and get them! 🎁",)"
      R"("tr":"Sana özel hediyelerimiz var, gel ve al! 🎁","pt":"Temos presentes especiais para você, venha pegar! 🎁"})";

  // Reflection sees only the fields named here, so a new setting has to be added to this list as
  // well.
  BOOST_DESCRIBE_CLASS(NotificationRemoteSettings, (),
                       (NotificationTitle, MinLifeLocalNotification, LifeLocalNotificationText,
                        IsReminderNotificationActive, ReminderNotificationDayCount, ReminderNotificationTime,
                        ReminderNotificationMinIdleDuration, ReminderNotificationText, IsProgEventNotificationActive,
                        ProgEventNotificationTime, ProgEventNotificationText, ProgEventLastDayNotificationText,
                        IsDailyRewardNotificationActive, DailyRewardNotificationDayCount, DailyRewardNotificationTime,
                        DailyRewardNotificationText, IsRecallNotificationActive, RecallNotifWaitTime,
                        RecallNotifSendTime, RecallNotificationText, IsWelcomeBackGiftsNotificationActive,
                        WelcomeBackGiftsNotificationTime, WelcomeBackGiftsNotificationText),
                       (), ())
};
