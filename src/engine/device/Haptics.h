#pragma once
#include "engine/device/Calls.h"

namespace Engine {

// What the hand feels. Nothing here can shake, so it is only noted.
class Haptics : public Service {
 public:
  using Service::Service;
  static Haptics& Current() { return Loop::Of<Haptics>(); }

  bool isEnabled = true;
  bool isAdvanced = false;  // what the device can do

  // Whether the device can do more than a plain buzz.
  bool Initialize() {
    _isReady = true;
    return isAdvanced;
  }
  void Release() { _isReady = false; }
  void LightImpact() {
    if (_isReady && isEnabled) Calls::Note("LightImpact");
  }
  void Outcome(bool isSuccess) {
    if (_isReady && isEnabled) Calls::Note(isSuccess ? "Success" : "Failure");
  }
  void Pulse(float amplitude, float frequency) {
    if (_isReady && isEnabled) Calls::Note("Pulse", amplitude, frequency);
  }

 private:
  bool _isReady = false;
};

}  // namespace Engine
