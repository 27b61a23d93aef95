#pragma once
#include <string>

#include "ui/framework/WindowProperties.h"

// The properties of the popup of the offer of bundles.
class MultiBundleOfferEventPopupProperties : public WindowProperties {
 public:
  explicit MultiBundleOfferEventPopupProperties(std::string popupTriggerSource = "MultiBundleOfferEventPopup")
      : popupTriggerSource(std::move(popupTriggerSource)) {}

  std::string popupTriggerSource;  // what opened the popup; it is the screen name of the purchase
};
