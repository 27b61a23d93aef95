#pragma once
#include <string>
#include <vector>

#include "engine/base/Describe.h"

// A category of notifications that the player can turn off separately.
struct GameNotificationChannel {
  enum class NotificationStyle { None, NoSound, Default, Popup };
  BOOST_DESCRIBE_NESTED_ENUM(NotificationStyle, None, NoSound, Default, Popup)
  enum class PrivacyMode { Secret, Private, Public };  // how much of it a locked screen shows
  BOOST_DESCRIBE_NESTED_ENUM(PrivacyMode, Secret, Private, Public)

  std::string Id, Name = {}, Description = {};
  bool ShowsBadge = true, ShowLights = false, Vibrates = true, HighPriority = false;
  NotificationStyle Style = NotificationStyle::Default;
  PrivacyMode Privacy = PrivacyMode::Public;
  std::vector<int> VibrationPattern = {};  // ms

  BOOST_DESCRIBE_CLASS(GameNotificationChannel, (),
                       (Id, Name, Description, ShowsBadge, ShowLights, Vibrates, HighPriority, Style, Privacy,
                        VibrationPattern),
                       (), ())
};
