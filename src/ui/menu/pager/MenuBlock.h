#pragma once
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "ui/manager/UIInputBlockController.h"
#include "ui/menu/pager/MainMenuScrollController.h"

// Blocks or releases both input and the swiping of the main menu's pages.
inline void SetMenuBlocked(const char* reason, bool isBlocked) {
  Signals::Get<UIManagerChangeUserInputBlocking>().Dispatch(reason, isBlocked);
  Signals::Get<MainMenuChangeScrollableStateRequest>().Dispatch(reason, !isBlocked);
}

// The same as a member, which is released with its owner.
class MenuBlock {
 public:
  explicit MenuBlock(const char* reason) : _input(reason), _scroll(reason) {}
  void Set(bool blocks) {
    _input.Set(blocks);
    _scroll.Set(blocks);
  }

 private:
  InputBlock _input;
  ScrollBlock _scroll;
};
