#pragma once
#include "engine/base/Event.h"
#include "engine/device/LocalNotifications.h"
#include "engine/frame/Loop.h"
#include "sdk/core/notification/NotificationManagerSave.h"
#include "sdk/core/util/UserUtils.h"

namespace Brivanta::MarketingSDK::Core::Notification {

// Calls the player back to the game.
class NotificationManager : public Engine::Service {
 public:
  using PermissionStatus = UserUtils::PermissionStatus;

  explicit NotificationManager(Engine::Loop& loop);

  bool IsEnabled() const { return NotificationManagerSave::IsEnabled; }
  void SetIsEnabled(bool isEnabled) { NotificationManagerSave::IsEnabled = isEnabled; }

  void RequestPermission() { Engine::LocalNotifications::Current().RequestPermission(); }
  Engine::Event<PermissionStatus> OnPermissionChanged;
};

}  // namespace Brivanta::MarketingSDK::Core::Notification
