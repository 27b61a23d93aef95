#pragma once
#include "ui/framework/AUIScreenController.h"
#include "ui/framework/PanelProperties.h"

// What the frame knows of a panel.
class UIPanel : public UIScreen {
 public:
  virtual int Priority() const = 0;
  virtual int PageIndex() const { return -1; }  // its place in the pager of the main menu; -1: it is no page

 private:
  BOOST_DESCRIBE_CLASS(UIPanel, (UIScreen), (), (), ())
};

// Base of panels, which stand beside each other and under all windows.
template <class T = PanelProperties>
class APanelController : public AUIScreenController<T, UIPanel> {
 public:
  int Priority() const override { return this->Properties().priority; }

 private:
  using Base = AUIScreenController<T, UIPanel>;
  BOOST_DESCRIBE_CLASS(APanelController, (Base), (), (), ())
};
