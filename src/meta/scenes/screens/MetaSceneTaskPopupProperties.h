#pragma once
#include "ui/framework/WindowProperties.h"

// What the task popup is opened with.
class MetaSceneTaskPopupProperties : public WindowProperties {
 public:
  static constexpr int NoTask = -1;

  explicit MetaSceneTaskPopupProperties(bool forceBuy = false, int isOpeningForCompletedTask = NoTask)
      : forceBuy(forceBuy), isOpeningForCompletedTask(isOpeningForCompletedTask) {
    closeOnBackgroundClick = !forceBuy;
  }

  bool forceBuy;                  // the popup cannot be closed, and an arrow points at the tasks
  int isOpeningForCompletedTask;  // the id of the task that was just bought
};
