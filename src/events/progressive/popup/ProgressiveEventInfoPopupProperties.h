#pragma once
#include "ui/framework/WindowProperties.h"

// Foreshadow is the teaser for a player below the unlock level.
enum class ProgressiveEventInfoPopupType : int { Default, Foreshadow };

// What the popup of the progressive event is opened with.
class ProgressiveEventInfoPopupProperties : public WindowProperties {
 public:
  explicit ProgressiveEventInfoPopupProperties(::ProgressiveEventInfoPopupType type = {})
      : ProgressiveEventInfoPopupType(type) {
    closeOnBackgroundClick = true;
  }

  ::ProgressiveEventInfoPopupType ProgressiveEventInfoPopupType;
};
