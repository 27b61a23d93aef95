/*
 * Schedules local notifications, moves those that fall into the quiet period, and keeps the push
 * platform in step with the player's setting, the device permission and the data consent. A
 * notification passes the quiet period check, goes to the device's scheduler and then gets an
 * entry in the saved queue under the id that the scheduler returned. The queue and the scheduler
 * describe the same notifications, so code that cancels has to change both. Nothing can be sent
 * before `Initialize`. Changes of permission, consent or setting lead to `UpdatePushPlatform`,
 * which works out the wanted state afresh.
 */
#include "sdk/core/notification/NotificationManager.h"

#include "engine/base/Random.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/MarketingSettings.h"
#include "sdk/core/Modules.h"
#include "sdk/core/consent/DataCollectionManager.h"
#include "sdk/core/save/SaveManager.h"

using Engine::LocalNotifications;
using std::chrono::floor, std::chrono::hours, std::chrono::minutes, std::chrono::days;

namespace Brivanta::MarketingSDK::Core::Notification {

namespace {

constexpr int MaxDelayAfterQuietPeriod = 60;  // minutes; spreads out the delayed notifications

// Returns the end of the quiet period if the time lies within it.
std::optional<Engine::DateTime> EndOfQuiet(Engine::DateTime time) {
  const auto& [start, end] = ::MarketingSDK::Settings().notificationQuietPeriod;
  // Equal hours mean that there is no quiet period, not one that lasts all day.
  if (start == end) return std::nullopt;
  const Engine::DateTime day = floor<days>(time);
  const auto hour = floor<hours>(time - day).count();
  const bool isOverMidnight = start > end;
  // The start hour is quiet and the end hour is not. With 22 and 8, 23:30 gives hour 23 and 07:59
  // gives hour 7, both quiet, whereas 08:00 is not. With 1 and 6 both conditions must hold, so
  // 23:30 is not quiet.
  const bool isQuiet = isOverMidnight ? hour >= start || hour < end : hour >= start && hour < end;
  if (!isQuiet) return std::nullopt;
  // A day is added only for the part before midnight. With 22 and 8, 23:30 moves to 08:00 of the
  // next day, but 03:00 moves to 08:00 of the same day.
  return day + hours(end) + days(isOverMidnight && hour >= start ? 1 : 0);
}

// The fallback when no push platform is installed. It has no service to wait for, so it finishes
// its initialization within the call.
struct DummyRemoteNotificationPlatform : RemoteNotificationPlatformBase {
  void Initialize(const UnifiedConsentStatus&) override { InitializeFinished(); }
  void SubscribeNotificationChannels(const Channels&) override { LogDummy(); }
  void UnsubscribeNotificationChannels(const Channels&) override { LogDummy(); }
};

}  // namespace

// Subscribes here and not in `Initialize`, because a platform may finish while its own
// `Initialize` is still running, as the dummy does, and the event would be missed.
NotificationManager::NotificationManager(Engine::Loop& loop)
    : ManagerBase(loop),
      _remote(GenericUtilities::CreateInstanceFromTypeName<RemoteNotificationPlatformBase,
                                                           DummyRemoteNotificationPlatform>()) {
  LocalNotifications::Current().PermissionChanged.Add(this, [this] {
    UserUtils::GetNotificationStatus();
    // Comes before the event, so that listeners find the push platform already updated.
    UpdatePushPlatform();
    OnPermissionChanged.Raise(UserUtils::NotificationStatus);
  });
  _remote->OnInitializeFinished.Add(this, &NotificationManager::UpdatePushPlatform);
  _remote->OnTokenReceived.Add(this, [this](const std::string& token) { OnTokenReceived.Raise(token); });
  _remote->OnMessageReceived.Add(this, [this](const PushData& data) {
    // Stored before the event, so a listener that reads `RemotePushData` gets the message it is
    // being told about.
    _remotePushData = data;
    OnMessageReceived.Raise(data);
  });
}

void NotificationManager::Initialize(const UnifiedConsentStatus& consentStatus, bool, Engine::DateTime) {
  LocalNotifications& local = LocalNotifications::Current();
  // Adds only channels whose id the device does not list yet, so a later launch does not add them
  // twice.
  for (const GameNotificationChannel& channel : ::MarketingSDK::Settings().notificationChannels)
    if (std::none_of(local.Channels().begin(), local.Channels().end(),
                     [&](const auto& one) { return one.id == channel.Id; }))
      local.AddChannel({channel.Id, channel.Name, channel.Description});
  _isInitialized = true;
  // The starting value against which `OnDataSharableChanged` detects a change.
  _isDataSharable = consentStatus.dataSharable;
  // The start of the game counts as a return to it, so old reminders are cleared here too.
  OnApplicationFocus(true);
  _remote->Initialize(consentStatus);
}

void NotificationManager::OnDataSharableChanged(const UnifiedConsentStatus& consentStatus) {
  _remote->DataSharableChanged(consentStatus);
  // The platform hears of each new status, but its registration is worked out again only when
  // `dataSharable` itself has flipped.
  if (std::exchange(_isDataSharable, consentStatus.dataSharable) != consentStatus.dataSharable) UpdatePushPlatform();
}

// Reminders are cleared when the player returns to the game.
void NotificationManager::OnApplicationFocus(bool hasFocus) {
  if (!hasFocus) return;
  LocalNotifications& local = LocalNotifications::Current();
  // Notifications already on display go in any case. The setting below only decides about those
  // still scheduled.
  local.RemoveShown();
  if (!::MarketingSDK::Settings().clearNotificationsOnForeground) return;
  const auto& queue = NotificationManagerSave::Queue;
  // Loops over a copy, because `CancelNotification` changes what is scheduled. A notification
  // without a queue entry counts as one without `reschedule` and is cancelled.
  for (const Engine::LocalNotification& each : std::vector(local.Scheduled()))
    if (std::none_of(queue.begin(), queue.end(), [&](const auto& one) { return one.id == each.id && one.reschedule; }))
      CancelNotification(each.id);
}

void NotificationManager::SetIsEnabled(bool isEnabled) {
  // Setting the same value again does nothing, so it causes no save and no call to the push
  // platform.
  if (std::exchange(NotificationManagerSave::IsEnabled, isEnabled) == isEnabled) return;
  SaveManager::SaveClassAtFrameEnd<NotificationManagerSave>();
  // This also empties the queue, so enabling notifications later does not bring the cancelled ones
  // back.
  if (!isEnabled) CancelAllNotifications();
  UpdatePushPlatform();
}

void NotificationManager::UpdatePushPlatform() {
  // An early call can be dropped, since `OnInitializeFinished` calls this method again.
  if (!_remote->IsInitialized()) return;
  // The push service gives this device an id, which other services learn too. So it waits for the player's consent.
  const bool isSharable = ::MarketingSDK::DataCollectionManager().Status().dataSharable;
  // Without consent the stored token is erased. The order of the conditions matters: the exchange
  // must not run while sharing is allowed, and a save is requested only if there was a token to
  // erase.
  if (!::DataCollectionManager::IsDataSharable() &&
      !std::exchange(NotificationManagerSave::LastRegistrationToken, {}).empty())
    SaveManager::SaveClassAtFrameEnd<NotificationManagerSave>();
  // After consent is withdrawn, a platform that is still authorized must go on to the steps below,
  // where `isWanted` is false and it is unauthorized and unsubscribed.
  if (!isSharable && !_remote->IsAuthorized()) return;
  const bool isAllowed =
      isSharable && LocalNotifications::Current().Permission() == Engine::NotificationPermission::Authorized;
  const bool isWanted = IsEnabled() && isAllowed;
  // Enabling the platform authorizes it, so it has to wait for the player's permission.
  if (_remote->IsEnabled() != IsEnabled() && (isAllowed || !IsEnabled())) _remote->OnIsEnabledChanged(IsEnabled());
  // `OnIsEnabledChanged` sets the authorization as well, and then the two values agree here and
  // nothing is repeated. The step remains necessary when the setting is unchanged but permission
  // or consent has changed.
  if (_remote->IsAuthorized() != isWanted) isWanted ? _remote->Authorized() : _remote->Unauthorized();
  const auto& channels = ::MarketingSDK::Settings().notificationChannels;
  // Runs on each call that gets this far, even if nothing changed, so a platform has to accept
  // repeated subscriptions.
  isWanted ? _remote->SubscribeNotificationChannels(channels) : _remote->UnsubscribeNotificationChannels(channels);
}

int NotificationManager::SendNotification(const std::string& title, const std::string& body, Engine::DateTime delivery,
                                          const std::string& data, int priority, std::optional<int> badge,
                                          bool reschedule, const std::string& channelId, const std::string& smallIcon,
                                          const std::string& largeIcon) {
  if (!_isInitialized || !IsEnabled()) return -1;
  // Must precede `MakeRoomFor`, or notifications already delivered would still count towards the
  // limit.
  RemoveDeliveredFromQueue();
  const std::optional<Engine::DateTime> morning = EndOfQuiet(delivery);
  if (morning) {
    // The negative priority is tested first, because `MakeRoomFor` may cancel another
    // notification, which would be pointless for one that is dropped anyway.
    if (priority < 0 || !MakeRoomFor(priority)) return -1;
    // If the quiet period ends at 08:00 and 25 is drawn, delivery is at 08:25.
    delivery = *morning + minutes(Engine::VisualRandom().Range(0, MaxDelayAfterQuietPeriod));
  }
  const MarketingSettings& settings = ::MarketingSDK::Settings();
  const auto& channels = settings.notificationChannels;
  Engine::LocalNotification notification;
  notification.title = title;
  notification.body = body;
  notification.time = delivery;
  notification.data = data;
  notification.badge = badge;
  // The first channel in the settings is the default. If there are none, the id stays empty.
  notification.channel = channelId.empty() && !channels.empty() ? channels.front().Id : channelId;
  notification.smallIcon = smallIcon.empty() ? settings.notificationSmallIcon : smallIcon;
  notification.largeIcon = largeIcon.empty() ? settings.notificationLargeIcon : largeIcon;
  const int id = LocalNotifications::Current().Schedule(std::move(notification));
  // Added only after scheduling, which provides the id that links the entry to the notification.
  NotificationManagerSave::Queue.push_back({id, priority, morning.has_value(), reschedule});
  SaveManager::SaveClassAtFrameEnd<NotificationManagerSave>();
  return id;
}

// An id that the scheduler no longer lists has been delivered or cancelled, so its entry has no
// further use. No save is requested here: an old entry that comes back from the save is removed by
// the next call.
void NotificationManager::RemoveDeliveredFromQueue() {
  const auto& scheduled = LocalNotifications::Current().Scheduled();
  std::erase_if(NotificationManagerSave::Queue, [&scheduled](const QueuedNotification& queued) {
    return std::none_of(scheduled.begin(), scheduled.end(), [&](const auto& one) { return one.id == queued.id; });
  });
}

// At the limit of delayed notifications, cancels the one with the lowest priority if that is below `priority`.
bool NotificationManager::MakeRoomFor(int priority) {
  const auto& queue = NotificationManagerSave::Queue;
  const auto delayed = std::count_if(queue.begin(), queue.end(), [](const auto& one) { return one.isDelayed; });
  if (delayed < ::MarketingSDK::Settings().maximumDelayedNotifications) return true;
  const auto least = std::min_element(queue.begin(), queue.end(),
                                      [](const auto& a, const auto& b) { return a.priority < b.priority; });
  // The queue can be empty here if the limit is 0, and then there is no element to read.
  if (least == queue.end() || least->priority >= priority) return false;
  // This erases from the queue, so `least` must not be used afterwards.
  CancelNotification(least->id);
  return true;
}

void NotificationManager::CancelNotification(int id) {
  LocalNotifications::Current().Cancel(id);
  std::erase_if(NotificationManagerSave::Queue, [id](const QueuedNotification& queued) { return queued.id == id; });
  SaveManager::SaveClassAtFrameEnd<NotificationManagerSave>();
}

void NotificationManager::CancelNotificationsWithData(const std::string& data) {
  // Loops over a copy, as cancelling changes what is scheduled. The whole payload has to match,
  // and all notifications that share it are cancelled.
  for (const Engine::LocalNotification& each : std::vector(LocalNotifications::Current().Scheduled()))
    if (each.data == data) CancelNotification(each.id);
}

void NotificationManager::CancelAllNotifications() {
  // Also cancels those marked `reschedule`, which a return to the game would spare.
  LocalNotifications::Current().CancelAll();
  NotificationManagerSave::Queue.clear();
  SaveManager::SaveClassAtFrameEnd<NotificationManagerSave>();
}

std::optional<NotificationInfo> NotificationManager::GetLastNotificationInfo() const {
  const auto& opened = LocalNotifications::Current().OpenedBy();
  return opened ? std::optional(NotificationInfo{opened->id, opened->data}) : std::nullopt;
}

}  // namespace Brivanta::MarketingSDK::Core::Notification
