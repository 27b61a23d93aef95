#pragma once
#include "engine/base/Describe.h"
#include "ui/framework/ScreenProperties.h"

enum class WindowPriority { ForceForeground, Enqueue };
BOOST_DESCRIBE_ENUM(WindowPriority, ForceForeground, Enqueue)

// Base of the properties of windows. An option applies when the window's template or its opener sets it.
class WindowProperties : public ScreenProperties {
 public:
  using Described = WindowProperties;

  bool hideOnForegroundLost = false;
  WindowPriority windowQueuePriority = WindowPriority::ForceForeground;  // Enqueue waits until no popup is open
  bool isPopup = false;
  bool closeOnBackgroundClick = false;

  BOOST_DESCRIBE_CLASS(WindowProperties, (),
                       (hideOnForegroundLost, windowQueuePriority, isPopup, closeOnBackgroundClick), (), ())
};
