#pragma once
#include "ui/framework/WindowProperties.h"
#include "ui/widgets/controls/GenericButton.h"

// Base of the properties of tooltips.
class BaseTooltipProperties : public WindowProperties {
 public:
  Ref<GenericButton> requestingButton;  // it opened the tooltip, and closes it again
  Action<> OnOpen, OnClose;
};
