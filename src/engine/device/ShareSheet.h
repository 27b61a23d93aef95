#pragma once
#include <string>

#include "engine/base/Event.h"
#include "engine/device/Calls.h"

namespace Engine {

// The device's share dialog for sending a text. A desktop has none: it puts the text on the clipboard.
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
