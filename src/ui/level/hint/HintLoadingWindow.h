#pragma once
#include "foundation/Names.h"
#include "ui/framework/WindowProperties.h"

enum class HintLoadingReason { LevelElementBundleLoadingWait, MetaLoadingWait };

// Says why and how long the hint window is shown.
class HintLoadingWindowProperties : public WindowProperties {
 public:
  explicit HintLoadingWindowProperties(::HintLoadingReason reason = {}, float displayTime = 0, Action<> onComplete = {})
      : HintLoadingReason(reason), DisplayTime(displayTime), OnComplete(std::move(onComplete)) {}

  ::HintLoadingReason HintLoadingReason;
  float DisplayTime;    // seconds; with 0 or less it stays until it is closed
  Action<> OnComplete;  // runs when the window closes
};
