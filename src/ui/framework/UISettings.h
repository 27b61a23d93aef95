#pragma once
#include <string>

#include "engine/base/Describe.h"
#include "foundation/Names.h"

class UIFrame;

// Names the template of the frame, and creates the frame with the screens that exist before they are first opened.
struct UISettings {
  std::string frame = "ui/UIFrame";

  // `onComplete` runs after the last queued screen (see ScreenCreation).
  Ref<UIFrame> CreateUIInstance(bool instanceAndRegisterScreens, const Action<>& onComplete) const;

  BOOST_DESCRIBE_CLASS(UISettings, (), (frame), (), ())
};
