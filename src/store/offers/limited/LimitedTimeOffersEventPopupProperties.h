#pragma once
#include <string>

#include "ui/framework/WindowProperties.h"

// The properties of the limited-time offer's popup.
class LimitedTimeOffersEventPopupProperties : public WindowProperties {
 public:
  explicit LimitedTimeOffersEventPopupProperties(std::string popupTriggerSource = "LimitedTimeOffersEventPopup")
      : popupTriggerSource(std::move(popupTriggerSource)) {}

  std::string popupTriggerSource;  // what opened the popup; it is the screen name of the purchase
};
