#pragma once
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "ui/framework/AWindowController.h"

// Base of the popups that darken the main menu themselves and leave one control bright. While one is open the pages do
// not scroll and the back key does nothing.
template <class T = WindowProperties>
class MenuTutorialWindow : public AWindowController<T> {
 public:
  bool OnBackKey() override { return true; }

 protected:
  // The frame shows its own shade again whenever another popup closes, and that would darken the control.
  void AddListeners() override {
    Signals::Get<ActivePopupCountChanged>().AddListener(this, [this](int count) {
      if (count == 1 && this->IsVisible()) Signals::Get<HideDarkenBgSignal>().Dispatch();
    });
  }

  void On_UIOPen() override {
    AWindowController<T>::On_UIOPen();
    Signals::Get<MainMenuChangeScrollableStateRequest>().Dispatch(this->ScreenId(), false);
    Signals::Get<HideDarkenBgSignal>().Dispatch();
  }

  void On_UIClose() override { Signals::Get<MainMenuChangeScrollableStateRequest>().Dispatch(this->ScreenId(), true); }

 private:
  using Base = AWindowController<T>;
  BOOST_DESCRIBE_CLASS(MenuTutorialWindow, (Base), (), (), ())
};
