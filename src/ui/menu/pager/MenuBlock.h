#pragma once
#include "ui/manager/UIInputBlockController.h"
#include "ui/menu/pager/MainMenuScrollController.h"

// Blocks both input and the swiping of the main menu's pages. It is released with its owner.
class MenuBlock {
 public:
  explicit MenuBlock(const char* reason) : _input(reason), _scroll(reason) {}
  void Set(bool blocks) {
    _input.Set(blocks);
    _scroll.Set(blocks);
  }
  // Blocks until Set(false), or until the last copy is gone; see InputBlock::Begin.
  static std::shared_ptr<MenuBlock> Begin(const char* reason) {
    auto block = std::make_shared<MenuBlock>(reason);
    block->Set(true);
    return block;
  }

 private:
  InputBlock _input;
  ScrollBlock _scroll;
};
