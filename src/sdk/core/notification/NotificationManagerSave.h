#pragma once
#include <string>
#include <vector>

#include "engine/base/Describe.h"

// The data of a scheduled notification that the platform does not store.
struct QueuedNotification {
  int id = 0;
  int priority = 0;
  bool isDelayed = false;
  bool reschedule = false;  // is not cancelled when the player returns
  BOOST_DESCRIBE_CLASS(QueuedNotification, (), (id, priority, isDelayed, reschedule), (), ())
};

// The saved push token, notification setting and scheduled notifications.
struct NotificationManagerSave {
  static inline std::string LastRegistrationToken;
  static inline bool IsEnabled = true;
  static inline std::vector<QueuedNotification> Queue;
  BOOST_DESCRIBE_CLASS(NotificationManagerSave, (), (LastRegistrationToken, IsEnabled, Queue), (), ())
};

// Gives access to the device's push token.
struct NotificationHelper {
  static const std::string& GetDeviceToken() { return NotificationManagerSave::LastRegistrationToken; }
  // Whoever knows the token can address the device, so the log has only its beginning.
  static std::string ForLog(const std::string& token) { return token.substr(0, 8); }
};
