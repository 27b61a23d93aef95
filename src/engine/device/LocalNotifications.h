#pragma once
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Describe.h"
#include "engine/base/Event.h"
#include "engine/frame/Loop.h"
#include "engine/frame/Time.h"

namespace Engine {

// The content and delivery time of one notification.
struct LocalNotification {
  int id = 0;
  std::string title, body;
  DateTime time;     // local time
  std::string data;  // payload, returned when the notification opens the game
  std::string channel, smallIcon, largeIcon;
  std::optional<int> badge;

  BOOST_DESCRIBE_CLASS(LocalNotification, (), (id, title, body, time, data, channel, smallIcon, largeIcon, badge), (),
                       ())
};

// A named category of notifications.
struct NotificationChannel {
  std::string id, name, description;
  BOOST_DESCRIBE_CLASS(NotificationChannel, (), (id, name, description), (), ())
};

enum class NotificationPermission { NotDetermined, Denied, Authorized };

// Notifications that the device shows at a scheduled time. A desktop shows them only while the game runs; those that
// are due in between move from Scheduled to Shown at the next start.
class LocalNotifications : public Service {
 public:
  explicit LocalNotifications(Loop& loop);
  ~LocalNotifications() override;
  static LocalNotifications& Current() { return Loop::Of<LocalNotifications>(); }

  int Schedule(LocalNotification notification);  // returns its id
  void Cancel(int id);
  void CancelAll();    // cancels all scheduled notifications
  void RemoveShown();  // removes all shown notifications
  void ShowDue();
  Event<LocalNotification> Due;  // only the latest, if a sleeping device has missed several
  const std::vector<LocalNotification>& Scheduled();
  const std::vector<LocalNotification>& Shown();

  void AddChannel(NotificationChannel channel);  // replaces a channel with the same id
  const std::vector<NotificationChannel>& Channels() const { return _kept.channels; }

  NotificationPermission Permission() const { return _permission; }
  void RequestPermission();
  Event<NotificationPermission> PermissionChanged;

  // The notification that the player tapped to open the game.
  const std::optional<LocalNotification>& OpenedBy() const { return _openedBy; }

  // These simulate the player's actions.
  void SetPermission(NotificationPermission permission);
  bool Open(int id);  // returns false if that notification is not shown

  struct Kept {
    int lastId = 0;
    std::vector<LocalNotification> scheduled, shown;
    std::vector<NotificationChannel> channels;
    BOOST_DESCRIBE_CLASS(Kept, (), (lastId, scheduled, shown, channels), (), ())
  };

 private:
  void SaveChanges();

  Kept _kept;
  bool _hasChanged = false;
  NotificationPermission _permission = NotificationPermission::Authorized;  // a desktop needs no permission
  std::optional<LocalNotification> _openedBy;
};

}  // namespace Engine
