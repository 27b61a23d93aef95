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

struct LocalNotification {
  int id = 0;
  std::string title, body;
  DateTime time;     // local
  std::string data;  // comes back when it opens the game
  std::string channel, smallIcon, largeIcon;
  std::optional<int> badge;

  BOOST_DESCRIBE_CLASS(LocalNotification, (), (id, title, body, time, data, channel, smallIcon, largeIcon, badge), (),
                       ())
};

struct NotificationChannel {
  std::string id, name, description;
  BOOST_DESCRIBE_CLASS(NotificationChannel, (), (id, name, description), (), ())
};

enum class NotificationPermission { NotDetermined, Denied, Authorized };

// Messages that the device shows at their time, also while the game does not run. Here nobody sees them, but they are
// kept over a restart and move from the scheduled to the shown when their time has come.
class LocalNotifications : public Service {
 public:
  explicit LocalNotifications(Loop& loop);
  static LocalNotifications& Current() { return Loop::Of<LocalNotifications>(); }

  int Schedule(LocalNotification notification);  // gives its id
  void Cancel(int id);
  void CancelAll();    // the scheduled ones
  void RemoveShown();  // all of them
  const std::vector<LocalNotification>& Scheduled();
  const std::vector<LocalNotification>& Shown();

  void AddChannel(NotificationChannel channel);  // in place of one with the same id
  const std::vector<NotificationChannel>& Channels() const { return _kept.channels; }

  NotificationPermission Permission() const { return _permission; }
  void RequestPermission();
  Event<NotificationPermission> PermissionChanged;

  // The one that the player touched to come here.
  const std::optional<LocalNotification>& OpenedBy() const { return _openedBy; }

  // The player's part.
  void SetPermission(NotificationPermission permission);
  bool Open(int id);  // false when it is not shown

  struct Kept {
    int lastId = 0;
    std::vector<LocalNotification> scheduled, shown;
    std::vector<NotificationChannel> channels;
    BOOST_DESCRIBE_CLASS(Kept, (), (lastId, scheduled, shown, channels), (), ())
  };

 private:
  void ShowDue();
  void Save() const;

  Kept _kept;
  NotificationPermission _permission = NotificationPermission::Authorized;  // a desktop asks nobody
  std::optional<LocalNotification> _openedBy;
};

}  // namespace Engine
