#pragma once
#include <string>

#include "ui/framework/WindowProperties.h"

// The properties of the popup of the chain of rewards.
class ChainRewardsEventPopupProperties : public WindowProperties {
 public:
  explicit ChainRewardsEventPopupProperties(std::string popupTriggerSource = "chainRewardsEventStepUIItem")
      : popupTriggerSource(std::move(popupTriggerSource)) {}

  std::string popupTriggerSource;  // what opened the popup; it is the screen name of the purchase
};
