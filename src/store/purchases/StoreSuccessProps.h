#pragma once
#include "foundation/Names.h"
#include "ui/framework/WindowProperties.h"

// The properties of the popup that confirms a purchase.
class StoreSuccessProps : public WindowProperties {
 public:
  explicit StoreSuccessProps(Action<> closeAction = {}) : closeAction(std::move(closeAction)) {}

  Action<> closeAction;  // runs when the player confirms
};
