#pragma once
#include "ui/framework/WindowProperties.h"

enum class RushEventInfoPopupType { Default, Foreshadow };

// Says how the rush popup opens.
class RushEventPopupProperties : public WindowProperties {
 public:
  explicit RushEventPopupProperties(bool displayZeroScore = false,
                                    ::RushEventInfoPopupType type = ::RushEventInfoPopupType::Default)
      : DisplayZeroScore(displayZeroScore), RushEventInfoPopupType(type) {
    hideOnForegroundLost = isPopup = closeOnBackgroundClick = true;
  }

  bool DisplayZeroScore;  // hides the head start of the bots right after joining
  ::RushEventInfoPopupType RushEventInfoPopupType;
};
