/*
 * Keeps scheduled and shown notifications in one record and moves them from the first list to the
 * second when their time has come. ShowDue makes that move, and the methods that read, cancel,
 * open or remove notifications call it first, so they work on current lists. Changes only set
 * _hasChanged; SaveChanges writes the record at the end of a frame and in the destructor.
 */
#include "engine/device/LocalNotifications.h"

#include <algorithm>

#include "engine/data/DateText.h"
#include "engine/data/Record.h"
#include "engine/device/Calls.h"
#include "engine/device/KeptRecord.h"

namespace Engine {

namespace {
constexpr const char* File = "notifications.json";

template <class List>
auto FindId(List& list, int id) {
  return std::find_if(list.begin(), list.end(), [id](const LocalNotification& one) { return one.id == id; });
}
}  // namespace

LocalNotifications::LocalNotifications(Loop& loop) : Service(loop), _kept(ReadKept<Kept>(File)) {
  loop.In(Phase::FrameEnd).Add(this, &LocalNotifications::SaveChanges);
}

LocalNotifications::~LocalNotifications() { SaveChanges(); }

// A game replaces dozens of notifications whenever it loses the focus, and each write waits for the disk.
void LocalNotifications::SaveChanges() {
  if (std::exchange(_hasChanged, false)) WriteKept(File, _kept);
}

int LocalNotifications::Schedule(LocalNotification notification) {
  // The last id is saved with the record, so numbering continues after a restart and does not
  // reuse the id of a cancelled notification.
  notification.id = ++_kept.lastId;
  Calls::Note("Schedule", notification.id, notification.title, ToText(notification.time));
  _kept.scheduled.push_back(std::move(notification));
  _hasChanged = true;
  return _kept.lastId;
}

void LocalNotifications::Cancel(int id) {
  // What is already due leaves the scheduled list first, so it can no longer be cancelled.
  ShowDue();
  const auto at = FindId(_kept.scheduled, id);
  if (at == _kept.scheduled.end()) return;
  _kept.scheduled.erase(at);
  _hasChanged = true;
}

void LocalNotifications::CancelAll() {
  ShowDue();
  if (_kept.scheduled.empty()) return;
  _kept.scheduled.clear();
  _hasChanged = true;
}

void LocalNotifications::RemoveShown() {
  ShowDue();
  if (_kept.shown.empty()) return;
  _kept.shown.clear();
  _hasChanged = true;
}

void LocalNotifications::ShowDue() {
  const DateTime now = Time::Local();
  const auto isDue = [now](const LocalNotification& one) { return one.time <= now; };
  if (std::none_of(_kept.scheduled.begin(), _kept.scheduled.end(), isDue)) return;
  std::vector<LocalNotification> due;
  // Without permission this list stays empty: due notifications then leave the schedule without
  // being shown and without an event.
  if (_permission == NotificationPermission::Authorized)
    std::copy_if(_kept.scheduled.begin(), _kept.scheduled.end(), std::back_inserter(due), isDue);
  std::erase_if(_kept.scheduled, isDue);
  _kept.shown.insert(_kept.shown.end(), due.begin(), due.end());
  _hasChanged = true;
  // Raised after both lists are updated, since a handler may read them. Of two due at 9:00 and
  // 10:00, the one of 10:00 is passed on.
  if (!due.empty()) Due.Raise(*std::ranges::max_element(due, {}, &LocalNotification::time));
}

const std::vector<LocalNotification>& LocalNotifications::Scheduled() { return ShowDue(), _kept.scheduled; }
const std::vector<LocalNotification>& LocalNotifications::Shown() { return ShowDue(), _kept.shown; }

void LocalNotifications::AddChannel(NotificationChannel channel) {
  std::erase_if(_kept.channels, [&](const NotificationChannel& other) { return other.id == channel.id; });
  _kept.channels.push_back(std::move(channel));
  _hasChanged = true;
}

void LocalNotifications::RequestPermission() {
  Calls::Note("RequestPermission");
  // A request gets an answer only while nothing is decided; after a denial it changes nothing.
  if (_permission == NotificationPermission::NotDetermined)
    AnswerAfter(1, [this] { SetPermission(NotificationPermission::Authorized); });
}

void LocalNotifications::SetPermission(NotificationPermission permission) {
  if (std::exchange(_permission, permission) != permission) PermissionChanged.Raise(permission);
}

bool LocalNotifications::Open(int id) {
  ShowDue();
  const auto at = FindId(_kept.shown, id);
  if (at == _kept.shown.end()) return false;
  // Copied before the erase, which destroys the element.
  _openedBy = *at;
  _kept.shown.erase(at);
  _hasChanged = true;
  return true;
}

}  // namespace Engine
