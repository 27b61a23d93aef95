#pragma once
#include "ui/framework/WindowProperties.h"
#include "ui/widgets/controls/GenericButton.h"

// What tooltips are opened with.
class BaseTooltipProperties : public WindowProperties {
 public:
  Ref<GenericButton> requestingButton;  // it opened the tooltip, and closes it again
  Action<> OnOpen, OnClose;
};
