#pragma once
#include <deque>
#include <memory>

#include "ui/framework/UIWindow.h"

class UIFrame;

// Which windows are open one over the other, and which wait for their turn.
class WindowStack {
 public:
  explicit WindowStack(UIFrame& frame) : _frame(frame) {}

  void Open(UIWindow& window, const std::shared_ptr<WindowProperties>& properties);
  bool Forget(const UIWindow& window);  // if it waits
  void ForgetAll() { _waiting.clear(); }

  int ActivePopups() const;

  // Windows report here.
  void ArrangeCover();
  void CountPopups();

  void ShowShades(bool shown);

 private:
  struct Waiting {
    Ref<UIWindow> Window;
    std::shared_ptr<WindowProperties> Properties;
  };
  void Show(UIWindow& window, const std::shared_ptr<WindowProperties>& properties);

  UIFrame& _frame;
  std::deque<Waiting> _waiting;
};
