#pragma once
#include <optional>
#include <string>

#include "engine/base/Event.h"
#include "engine/frame/Loop.h"

namespace Engine {

enum class Reachability { None, CarrierData, LocalNetwork };

struct AdvertisingId {
  std::string Id = "00000000-0000-0000-0000-000000000000";
  bool IsLimited = true;  // it must not be used to follow the player
};

// What may change while the game runs. This machine has no switch for silence and always reaches itself, where the
// local backend runs; a test says otherwise.
class DeviceState : public Service {
 public:
  using Service::Service;
  static DeviceState& Current() { return Loop::Of<DeviceState>(); }

  bool IsMuted() const { return _isMuted; }
  void SetMuted(bool muted) {
    if (std::exchange(_isMuted, muted) != muted) MuteChanged.Raise(muted);
  }
  Event<bool> MuteChanged;

  Reachability network = Reachability::LocalNetwork;             // looked at from time to time
  std::optional<AdvertisingId> advertisingId = AdvertisingId();  // none: the device refuses to tell

 private:
  bool _isMuted = false;
};

}  // namespace Engine
