#pragma once
#include "ui/framework/AUIScreenController.h"
#include "ui/framework/PanelProperties.h"

// The frame's interface to a panel.
class UIPanel : public UIScreen {
 public:
  virtual int Priority() const = 0;
  virtual int PageIndex() const { return -1; }  // its index in the main menu's pager, or -1

 private:
  BOOST_DESCRIBE_CLASS(UIPanel, (UIScreen), (), (), ())
};

// Base of panels. Several can be open at once, and all lie below the windows.
template <class T = PanelProperties>
class APanelController : public AUIScreenController<T, UIPanel> {
 public:
  int Priority() const override { return this->Properties().priority; }

 private:
  using Base = AUIScreenController<T, UIPanel>;
  BOOST_DESCRIBE_CLASS(APanelController, (Base), (), (), ())
};
