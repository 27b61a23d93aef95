#pragma once
#include <string>

#include "engine/base/Describe.h"

struct NotificationManagerSave {
  static inline std::string LastRegistrationToken;
  static inline bool IsEnabled = true;
  BOOST_DESCRIBE_CLASS(NotificationManagerSave, (), (LastRegistrationToken, IsEnabled), (), ())
};

struct NotificationHelper {
  static const std::string& GetDeviceToken() { return NotificationManagerSave::LastRegistrationToken; }
};
