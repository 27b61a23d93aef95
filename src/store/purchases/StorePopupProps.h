#pragma once
#include <string>

#include "foundation/Names.h"
#include "ui/framework/WindowProperties.h"

// The properties of the store popup.
class StorePopupProps : public WindowProperties {
 public:
  StorePopupProps() = default;
  StorePopupProps(bool shouldCloseAfterPurchase, bool shouldShowMenuRewards, Action<> reasonAction,
                  std::string callerScreen)
      : shouldCloseAfterPurchase(shouldCloseAfterPurchase),
        shouldShowMenuRewards(shouldShowMenuRewards),
        reasonAction(std::move(reasonAction)),
        callerScreen(std::move(callerScreen)) {}

  bool shouldCloseAfterPurchase = false, shouldShowMenuRewards = false;
  Action<> reasonAction;     // runs once after a successful purchase
  std::string callerScreen;  // the analytics name of the opener
};
