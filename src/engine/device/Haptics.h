#pragma once
#include "engine/device/Calls.h"

namespace Engine {

// Haptic feedback. A desktop cannot vibrate, so the calls are only recorded in Calls.
class Haptics : public Service {
 public:
  using Service::Service;
  static Haptics& Current() { return Loop::Of<Haptics>(); }

  bool isEnabled = true;
  bool isAdvanced = false;  // a capability of the device

  // Returns whether the device supports more than a plain vibration.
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
