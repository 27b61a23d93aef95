#pragma once
#include "engine/base/Describe.h"
#include "ui/framework/ScreenProperties.h"

// Base of the properties of panels.
class PanelProperties : public ScreenProperties {
 public:
  using Described = PanelProperties;

  int priority = 0;  // a panel with a higher priority is drawn on top

  BOOST_DESCRIBE_CLASS(PanelProperties, (), (priority), (), ())
};
