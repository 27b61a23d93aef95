#include "sdk/core/notification/NotificationManager.h"

namespace Brivanta::MarketingSDK::Core::Notification {

NotificationManager::NotificationManager(Engine::Loop& loop) : Service(loop) {
  Engine::LocalNotifications::Current().PermissionChanged.Add(this, [this](Engine::NotificationPermission permission) {
    UserUtils::NotificationStatus = static_cast<PermissionStatus>(permission);
    OnPermissionChanged.Raise(UserUtils::NotificationStatus);
  });
}

}  // namespace Brivanta::MarketingSDK::Core::Notification
