#pragma once
#include "ui/framework/WindowProperties.h"

// Properties of an event popup that the leaderboard of the level start banner opens.
class PopupBannerLeaderboardEventProperties : public WindowProperties {
 public:
  explicit PopupBannerLeaderboardEventProperties(bool shouldOpenRelatedPopupWhenClosed = false)
      : ShouldOpenRelatedPopupWhenClosed(shouldOpenRelatedPopupWhenClosed) {
    windowQueuePriority = WindowPriority::ForceForeground;
    hideOnForegroundLost = true;
    isPopup = true;
  }

  bool ShouldOpenRelatedPopupWhenClosed;
};
