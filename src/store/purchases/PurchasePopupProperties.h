#pragma once
#include "foundation/enums/GameTypes.h"
#include "ui/framework/WindowProperties.h"

// The properties of the popup that sells a pack of boosters or super powers for gold.
class PurchasePopupProperties : public WindowProperties {
 public:
  explicit PurchasePopupProperties(Game::Enum::PurchasePopupType type = {}) : PurchasePopupType(type) {
    isPopup = closeOnBackgroundClick = hideOnForegroundLost = true;
  }

  Game::Enum::PurchasePopupType PurchasePopupType;
};
