#pragma once
#include <string>
#include <vector>

#include "engine/base/Describe.h"

// What the platform does not remember of a notification that is still to come.
struct QueuedNotification {
  int id = 0;
  int priority = 0;
  bool isDelayed = false;
  bool reschedule = false;  // it stays when the player comes back
  BOOST_DESCRIBE_CLASS(QueuedNotification, (), (id, priority, isDelayed, reschedule), (), ())
};

struct NotificationManagerSave {
  static inline std::string LastRegistrationToken;
  static inline bool IsEnabled = true;
  static inline std::vector<QueuedNotification> Queue;
  BOOST_DESCRIBE_CLASS(NotificationManagerSave, (), (LastRegistrationToken, IsEnabled, Queue), (), ())
};

struct NotificationHelper {
  static const std::string& GetDeviceToken() { return NotificationManagerSave::LastRegistrationToken; }
};
