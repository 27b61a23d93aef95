#include "sdk/core/notification/NotificationManager.h"

#include "engine/base/Random.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/MarketingSettings.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/TimeManager.h"

using Engine::LocalNotifications;
using std::chrono::floor, std::chrono::hours, std::chrono::minutes, std::chrono::days;

namespace Brivanta::MarketingSDK::Core::Notification {

namespace {

constexpr int LongestAfterPeriod = 60;  // minutes, so that not all come at once

// Its end, when the time lies in the quiet period.
std::optional<Engine::DateTime> EndOfQuiet(Engine::DateTime time) {
  const auto& [start, end] = ::MarketingSDK::Settings().notificationQuietPeriod;
  if (start == end) return std::nullopt;
  const Engine::DateTime day = floor<days>(time);
  const auto hour = floor<hours>(time - day).count();
  const bool isOverMidnight = start > end;
  const bool isQuiet = isOverMidnight ? hour >= start || hour < end : hour >= start && hour < end;
  if (!isQuiet) return std::nullopt;
  return day + hours(end) + days(isOverMidnight && hour >= start ? 1 : 0);
}

}  // namespace

NotificationManager::NotificationManager(Engine::Loop& loop) : ManagerBase(loop) {
  LocalNotifications::Current().PermissionChanged.Add(this, [this](Engine::NotificationPermission permission) {
    UserUtils::NotificationStatus = static_cast<PermissionStatus>(permission);
    OnPermissionChanged.Raise(UserUtils::NotificationStatus);
  });
}

int NotificationManager::SendNotification(const std::string& title, const std::string& body, Engine::DateTime delivery,
                                          const std::string& data, int priority, std::optional<int> badge,
                                          const std::string& channelId, const std::string& smallIcon,
                                          const std::string& largeIcon) {
  if (!IsEnabled()) return -1;
  ForgetShown();
  const std::optional<Engine::DateTime> morning = EndOfQuiet(delivery);
  if (morning) {
    if (priority < 0 || !MakeRoomFor(priority)) return -1;
    delivery = *morning + minutes(Engine::LooksRandom().Range(0, LongestAfterPeriod));
  }
  Engine::LocalNotification notification;
  notification.title = title;
  notification.body = body;
  notification.time = delivery;
  notification.data = data;
  notification.badge = badge;
  notification.channel = channelId;
  notification.smallIcon = smallIcon;
  notification.largeIcon = largeIcon;
  const int id = LocalNotifications::Current().Schedule(std::move(notification));
  NotificationManagerSave::Queue.push_back({id, priority, morning.has_value()});
  SaveManager::SaveClassAtFrameEnd<NotificationManagerSave>();
  return id;
}

void NotificationManager::ForgetShown() {
  const auto& scheduled = LocalNotifications::Current().Scheduled();
  std::erase_if(NotificationManagerSave::Queue, [&scheduled](const QueuedNotification& queued) {
    return std::none_of(scheduled.begin(), scheduled.end(), [&](const auto& one) { return one.id == queued.id; });
  });
}

// Too many in one morning: the least important one gives way.
bool NotificationManager::MakeRoomFor(int priority) {
  const auto& queue = NotificationManagerSave::Queue;
  const auto delayed = std::count_if(queue.begin(), queue.end(), [](const auto& one) { return one.isDelayed; });
  if (delayed < ::MarketingSDK::Settings().maximumDelayedNotifications) return true;
  const auto least = std::min_element(queue.begin(), queue.end(),
                                      [](const auto& a, const auto& b) { return a.priority < b.priority; });
  if (least == queue.end() || least->priority >= priority) return false;
  CancelNotification(least->id);
  return true;
}

void NotificationManager::CancelNotification(int id) {
  LocalNotifications::Current().Cancel(id);
  std::erase_if(NotificationManagerSave::Queue, [id](const QueuedNotification& queued) { return queued.id == id; });
  SaveManager::SaveClassAtFrameEnd<NotificationManagerSave>();
}

void NotificationManager::CancelAllNotifications() {
  LocalNotifications::Current().CancelAll();
  NotificationManagerSave::Queue.clear();
  SaveManager::SaveClassAtFrameEnd<NotificationManagerSave>();
}

std::optional<NotificationInfo> NotificationManager::GetLastNotificationInfo() const {
  const auto& opened = LocalNotifications::Current().OpenedBy();
  return opened ? std::optional(NotificationInfo{opened->id, opened->data}) : std::nullopt;
}

}  // namespace Brivanta::MarketingSDK::Core::Notification
