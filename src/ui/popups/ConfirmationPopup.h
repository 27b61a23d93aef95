#pragma once
#include <string>

#include "foundation/Names.h"
#include "ui/framework/WindowProperties.h"

// The question and the callbacks of the yes/no popup. Each callback may be empty.
class ConfirmationPopupProperties : public WindowProperties {
 public:
  ConfirmationPopupProperties() = default;
  ConfirmationPopupProperties(std::string title, std::string explanationText, Action<> yes, Action<> no = {},
                              Action<> close = {})
      : title(std::move(title)),
        explanationText(std::move(explanationText)),
        yesActionCallBack(std::move(yes)),
        noActionCallBack(std::move(no)),
        closeActionCallBack(std::move(close)) {}

  std::string title, explanationText;
  Action<> yesActionCallBack, noActionCallBack, closeActionCallBack;
};
