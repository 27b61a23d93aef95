#pragma once
#include <string>

#include "engine/base/Event.h"
#include "engine/device/Calls.h"

namespace Engine {

// Lets the player send a text to others through an application of the device. Here it is only told to who listens.
class ShareSheet : public Service {
 public:
  using Service::Service;
  static ShareSheet& Current() { return Loop::Of<ShareSheet>(); }

  void Show(const std::string& text) {
    Calls::Note("Share", text);
    Shown.Raise(text);
  }
  Event<std::string> Shown;
};

}  // namespace Engine
