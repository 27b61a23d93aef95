#pragma once
#include <memory>
#include <utility>

#include "ui/framework/WindowProperties.h"

class MenuBlock;

// What the task popup is opened with.
class MetaSceneTaskPopupProperties : public WindowProperties {
 public:
  static constexpr int NoTask = -1;

  explicit MetaSceneTaskPopupProperties(bool forceBuy = false, int isOpeningForCompletedTask = NoTask,
                                        std::shared_ptr<MenuBlock> menuBlock = nullptr)
      : forceBuy(forceBuy), isOpeningForCompletedTask(isOpeningForCompletedTask), menuBlock(std::move(menuBlock)) {
    closeOnBackgroundClick = !forceBuy;
  }

  bool forceBuy;                  // the popup cannot be closed, and an arrow points at the tasks
  int isOpeningForCompletedTask;  // the id of the task that was just bought
  // Of that purchase. After the last task the menu stays blocked until the place's rewards have been shown.
  std::shared_ptr<MenuBlock> menuBlock;
};
