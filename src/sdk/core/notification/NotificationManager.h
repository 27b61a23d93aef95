#pragma once
#include "engine/frame/Loop.h"
#include "sdk/core/notification/NotificationManagerSave.h"

namespace Brivanta::MarketingSDK::Core::Notification {

// Calls the player back to the game.
class NotificationManager : public Engine::Service {
 public:
  using Service::Service;

  bool IsEnabled() const { return NotificationManagerSave::IsEnabled; }
  void SetIsEnabled(bool isEnabled) { NotificationManagerSave::IsEnabled = isEnabled; }
};

}  // namespace Brivanta::MarketingSDK::Core::Notification
