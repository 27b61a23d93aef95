#pragma once
#include <optional>
#include <string>

#include "engine/base/Event.h"
#include "engine/frame/Loop.h"

namespace Engine {

enum class Reachability { None, CarrierData, LocalNetwork };

// The device's advertising identifier.
struct AdvertisingId {
  std::string Id = "00000000-0000-0000-0000-000000000000";
  bool IsLimited = true;  // ad tracking is limited: the id must not be used to track the player
};

// Device state that can change while the game runs. A desktop has no mute switch and can always reach the local
// backend, so only tests change the defaults.
class DeviceState : public Service {
 public:
  using Service::Service;
  static DeviceState& Current() { return Loop::Of<DeviceState>(); }

  bool IsMuted() const { return _isMuted; }
  void SetMuted(bool muted) {
    if (std::exchange(_isMuted, muted) != muted) MuteChanged.Raise(muted);
  }
  Event<bool> MuteChanged;

  Reachability network = Reachability::LocalNetwork;             // polled; there is no change event
  std::optional<AdvertisingId> advertisingId = AdvertisingId();  // nullopt if the device does not provide it

 private:
  bool _isMuted = false;
};

}  // namespace Engine
