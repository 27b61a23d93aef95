#pragma once
#include "ui/framework/UIScreen.h"
#include "ui/framework/WindowProperties.h"

class ScreenShade;
class WindowStack;

// The frame's interface to a window, which is a full screen or a popup.
class UIWindow : public UIScreen {
 public:
  virtual void UI_Close() { CloseRequest.Raise(*this); }
  virtual void On_BackgroundClickClose() { UI_Close(); }
  void PressBackground();  // the player touched outside the window
  // True when handled. By default it acts like a touch outside. A popup that must be answered stays.
  virtual bool OnBackKey();

  bool IsPopup() const { return _options.isPopup; }
  const WindowProperties& Options() const { return _options; }

  // For the frame.
  WindowProperties OptionsWith(const WindowProperties* given) const;
  void Join(WindowStack& stack, const WindowProperties& options);
  void SetDimsPopupsBelow(bool dims);
  void SetCovered(bool covered);  // it stays open, but is not drawn and takes no touches

 protected:
  virtual const WindowProperties& TemplateOptions() const = 0;
  void OnStage(Stage stage) override;
  void OnTransition(bool runs) override;

 private:
  WindowStack* _stack = nullptr;
  WindowProperties _options;
  Ref<Object> _background;
  Ref<ScreenShade> _shade;
  BOOST_DESCRIBE_CLASS(UIWindow, (UIScreen), (UI_Close, PressBackground), (), ())
};
