#pragma once
#include <deque>
#include <memory>

#include "ui/framework/UIWindow.h"

class UIFrame;

// Keeps the order of the open windows and the queue of those that wait.
class WindowStack {
 public:
  explicit WindowStack(UIFrame& frame) : _frame(frame) {}

  void Open(UIWindow& window, const std::shared_ptr<WindowProperties>& properties);
  bool Forget(const UIWindow& window);  // removes it from the queue; false when it is not queued
  void ForgetAll() { _waiting.clear(); }

  int ActivePopups() const;

  // Called by windows when they appear or close.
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
