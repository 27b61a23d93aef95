#pragma once
#include "ui/framework/BasicWindowProperties.h"

enum class SevenStreakEventPopupAnimationState { None, Progress, Lose, Matching };

// Says which animation the popup with the climb plays when it opens.
class SevenStreakEventPopupProperties : public BasicWindowProperties {
 public:
  explicit SevenStreakEventPopupProperties(SevenStreakEventPopupAnimationState state = {}, Action<> closeAction = {})
      : BasicWindowProperties(std::move(closeAction)), sevenStreakEventPopupAnimationState(state) {}

  SevenStreakEventPopupAnimationState sevenStreakEventPopupAnimationState;
};

enum class SevenStreakEventInfoPopupType { Default, Foreshadow };

// Says whether the join popup invites the player or previews the locked event.
class SevenStreakEventInfoPopupProperties : public WindowProperties {
 public:
  explicit SevenStreakEventInfoPopupProperties(::SevenStreakEventInfoPopupType type = {})
      : SevenStreakEventInfoPopupType(type) {
    closeOnBackgroundClick = true;
  }

  ::SevenStreakEventInfoPopupType SevenStreakEventInfoPopupType;
};
