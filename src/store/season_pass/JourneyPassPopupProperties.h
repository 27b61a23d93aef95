#pragma once
#include "ui/framework/BasicWindowProperties.h"

// Opens the season pass.
class JourneyPassEventPopupWindowProperties : public WindowProperties {
 public:
  JourneyPassEventPopupWindowProperties() = default;
};

// Opens the popup that sells the premium.
class JourneyPassEventPremiumActivatePopupProperties : public WindowProperties {
 public:
  explicit JourneyPassEventPremiumActivatePopupProperties(Action<bool> onPurchaseComplete = {},
                                                          Action<bool> onUIClose = {})
      : onPurchaseComplete(std::move(onPurchaseComplete)), onUIClose(std::move(onUIClose)) {}

  Action<bool> onPurchaseComplete;
  Action<bool> onUIClose;  // true when the player has confirmed the purchase, false when there was none
};

// Opens the presentation of what the premium gives.
class JourneyPassEventPremiumRewardsPopupProperties : public BasicWindowProperties {
 public:
  explicit JourneyPassEventPremiumRewardsPopupProperties(bool continueByShowingJourneyPassEventPopup = false,
                                                         Action<> closeAction = {})
      : BasicWindowProperties(std::move(closeAction)),
        ContinueByShowingJourneyPassEventPopup(continueByShowingJourneyPassEventPopup) {}

  bool ContinueByShowingJourneyPassEventPopup;  // The season pass opens again afterwards.
};
