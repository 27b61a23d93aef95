#pragma once
#include "engine/base/Describe.h"
#include "ui/framework/ScreenProperties.h"

// Base of what panels are shown with.
class PanelProperties : public ScreenProperties {
 public:
  using Described = PanelProperties;

  int priority = 0;  // higher ones stand over lower ones

  BOOST_DESCRIBE_CLASS(PanelProperties, (), (priority), (), ())
};
