#pragma once
#include <string>
#include <vector>

#include "engine/base/Describe.h"
#include "foundation/Names.h"

class UIFrame;

// The frame that the game uses, and the screens that are made before they are first opened: those that listen while they
// are closed at once, others one in each frame after that.
struct UISettings {
  std::string frame = "ui/UIFrame";
  std::vector<std::string> immediateScreens, queuedScreens;

  Ref<UIFrame> CreateUIInstance(bool instanceAndRegisterScreens, const Action<>& onComplete) const;

  BOOST_DESCRIBE_CLASS(UISettings, (), (frame, immediateScreens, queuedScreens), (), ())
};
