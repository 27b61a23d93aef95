#pragma once
#include "ui/framework/WindowProperties.h"

// What the task popup is opened with.
class MetaSceneTaskPopupProperties : public WindowProperties {
 public:
  explicit MetaSceneTaskPopupProperties(bool forceBuy = false, int isOpeningForCompletedTask = -1)
      : forceBuy(forceBuy), isOpeningForCompletedTask(isOpeningForCompletedTask) {}

  bool forceBuy;
  int isOpeningForCompletedTask;  // a task id, or -1
};
