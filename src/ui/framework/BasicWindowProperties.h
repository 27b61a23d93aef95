#pragma once
#include "foundation/Names.h"
#include "ui/framework/WindowProperties.h"

// Properties of a popup that calls `CloseAction` when it closes.
class BasicWindowProperties : public WindowProperties {
 public:
  explicit BasicWindowProperties(Action<> closeAction = {}) : CloseAction(std::move(closeAction)) {
    hideOnForegroundLost = true;
    isPopup = true;
  }

  Action<> CloseAction;
};
