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
// and ENGINE_COMPONENT(GameQuitPopup) in its .cpp. Its template is screens/GameQuitPopup, with the component on its root.
template <class T = WindowProperties>
class AWindowController : public AUIScreenController<T, UIWindow> {
 protected:
  const WindowProperties& TemplateOptions() const override { return this->properties; }

 private:
  using Base = AUIScreenController<T, UIWindow>;
  BOOST_DESCRIBE_CLASS(AWindowController, (Base), (), (), ())
};
