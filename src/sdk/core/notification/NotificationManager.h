#pragma once
#include <optional>

#include "engine/base/Event.h"
#include "engine/device/LocalNotifications.h"
#include "sdk/core/ManagerBase.h"
#include "sdk/core/notification/NotificationManagerSave.h"
#include "sdk/core/notification/RemoteNotificationPlatformBase.h"
#include "sdk/core/util/UserUtils.h"

namespace Brivanta::MarketingSDK::Core::Notification {

// The id and payload of a local notification.
struct NotificationInfo {
  std::optional<int> Id;
  std::string Data;
};

// Schedules local notifications and receives push messages.
class NotificationManager : public ManagerBase {
 public:
  using PermissionStatus = UserUtils::PermissionStatus;

  explicit NotificationManager(Engine::Loop& loop);
  void Initialize(const UnifiedConsentStatus& consentStatus, bool isFirstSession,
                  Engine::DateTime firstSessionTime) override;
  void OnDataSharableChanged(const UnifiedConsentStatus& consentStatus) override;
  void OnApplicationFocus(bool hasFocus) override;
  void OnApplicationPause(bool isPaused) override { OnApplicationFocus(!isPaused); }

  bool IsEnabled() const { return NotificationManagerSave::IsEnabled; }
  void SetIsEnabled(bool isEnabled);

  // Schedules a notification at a local time and returns its id, or -1. In the quiet period one with a negative
  // priority is dropped, and any other is delayed until the period ends if the limit of delayed notifications allows.
  int SendNotification(const std::string& title, const std::string& body, Engine::DateTime delivery,
                       const std::string& data = {}, int priority = 0, std::optional<int> badge = {},
                       bool reschedule = false, const std::string& channelId = {}, const std::string& smallIcon = {},
                       const std::string& largeIcon = {});
  void CancelNotification(int id);
  void CancelNotificationsWithData(const std::string& data);
  void CancelAllNotifications();

  void RequestPermission() { Engine::LocalNotifications::Current().RequestPermission(); }
  Engine::Event<PermissionStatus> OnPermissionChanged;
  std::optional<NotificationInfo> GetLastNotificationInfo() const;  // the one that opened the game

  using PushData = RemoteNotificationPlatformBase::Data;
  const std::optional<PushData>& RemotePushData() const { return _remotePushData; }  // of the last push message
  Engine::Event<std::string> OnTokenReceived;
  Engine::Event<PushData> OnMessageReceived;

 private:
  void UpdatePushPlatform();
  void RemoveDeliveredFromQueue();
  bool MakeRoomFor(int priority);

  std::shared_ptr<RemoteNotificationPlatformBase> _remote;
  std::optional<PushData> _remotePushData;
  bool _isInitialized = false, _isDataSharable = false;
};

}  // namespace Brivanta::MarketingSDK::Core::Notification
