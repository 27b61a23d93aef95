#pragma once
#include "engine/objects/Component.h"
#include "foundation/Names.h"

// The progress bar of the progressive event. It belongs into HomeSlot::TopBar of the home page.
// STAND-IN: shows nothing and has no template.
class ProgressiveEventBar : public Component {
 public:
  void OnMenuShown() {}
};
