#pragma once
#include <string>

#include "engine/base/Describe.h"
#include "engine/objects/Component.h"
#include "foundation/Names.h"

// Selects the body text of a notification.
enum class NotificationType {
  daily_retention,
  daily_wheel,
  daily_mission,
  tournament_started,
  tournament_ending,
  half_energies_refilled,
  max_energies_refilled,
  revenge,
  daily_reward,
  progressive_event,
  progressive_event_last_day,
  recall,
  welcome_back_gift
};

namespace Game::Notification {

// Schedules the local notifications that call the player back, each time the game loses the focus or ends.
// All times are local.
class NotificationManager : public Component {
 public:
  bool _debugLogActive = false;

  static std::string GetNotificationBodyText(NotificationType type);

  void ArrangeProgressiveEvent(DateTime startDate, int durationInDays, const std::string& eventName) const;
  void ArrangeWelcomeBackGift(DateTime giftReadyAt) const;

  void OnCreated() override;
  void OnQuit() override { OnApplicationPreFocus(false); }  // a desktop window can close without losing the focus

 private:
  void OnApplicationPreFocus(bool hasFocus) const;
  void ArrangeHealthNotification() const;
  void ArrangeRecallNotification() const;
  void ArrangeReminderNotifications() const;
  void ArrangeProgressiveEventNotifications() const;
  void ArrangeDailyRewardNotifications() const;
  void ArrangeWelcomeBackGiftsNotification() const;
  void Send(const char* kind, int priority, const std::string& body, DateTime delivery) const;
  void LogNotificationText(DateTime delivery, const std::string& body) const;

  bool _isLoadingCompleted = false;

  BOOST_DESCRIBE_CLASS(NotificationManager, (Component), (_debugLogActive), (), ())
};

}  // namespace Game::Notification
