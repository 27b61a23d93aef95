#pragma once
#include "ui/popups/BaseTooltipProperties.h"
#include "ui/widgets/controls/GenericButton.h"

// Says where the tooltip of the double-rewards boost points.
class DoubleBoosterTooltipProperties : public BaseTooltipProperties {
 public:
  DoubleBoosterTooltipProperties() = default;
  DoubleBoosterTooltipProperties(float pointerX, float pointerY, Ref<GenericButton> button, Action<> onOpen,
                                 Action<> onClose)
      : pointerPosition(pointerX, pointerY) {
    requestingButton = std::move(button);
    OnOpen = std::move(onOpen);
    OnClose = std::move(onClose);
  }

  Vec2 pointerPosition;  // in the world
};
