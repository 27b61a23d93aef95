#pragma once
#include "ui/framework/AUIScreenController.h"
#include "ui/framework/UIWindow.h"

// Base of windows and popups:
//
//   class GameQuitPopup : public AWindowController<> {
//    public:
//     Ref<Brivanta::UI::Widgets::GenericButton> quitButton;
//    protected:
//     void On_UIOPen() override;
//     BOOST_DESCRIBE_CLASS(GameQuitPopup, (AWindowController<>), (quitButton), (), ())
//   };
//
// docs/adding-a-screen.md has a whole example.
template <class T = WindowProperties>
class AWindowController : public AUIScreenController<T, UIWindow> {
 protected:
  const WindowProperties& TemplateOptions() const override { return this->properties; }

 private:
  using Base = AUIScreenController<T, UIWindow>;
  BOOST_DESCRIBE_CLASS(AWindowController, (Base), (), (), ())
};
