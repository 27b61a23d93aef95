#pragma once
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Pointer.h"

namespace Engine {

// Base of what answers to touches by itself.
class Control : public Component {
 public:
  bool interactable = true;

  // The groups around it count too.
  bool IsInteractable() const { return interactable && IsEnabled() && CanvasGroup::AreInteractable(GetObject()); }

 private:
  BOOST_DESCRIBE_CLASS(Control, (Component), (interactable), (), ())
};

}  // namespace Engine
