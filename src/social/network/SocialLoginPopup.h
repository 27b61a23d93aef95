#pragma once
#include <string>

#include "foundation/signals/Signals.h"
#include "ui/framework/WindowProperties.h"

class SocialLoginPopupProperties : public WindowProperties {
 public:
  explicit SocialLoginPopupProperties(Action<std::string> onChosen = {}) : OnChosen(std::move(onChosen)) {
    isPopup = closeOnBackgroundClick = true;
  }
  Action<std::string> OnChosen;  // gets the id of a person, or an empty one when the popup was closed
};
struct RequestShowSocialLoginPopup : ASignal<std::shared_ptr<SocialLoginPopupProperties>> {};
