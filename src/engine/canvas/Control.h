#pragma once
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Pointer.h"

namespace Engine {

// The base class of interactive UI components.
class Control : public Component {
 public:
  bool interactable = true;

  // Also considers the enclosing canvas groups.
  bool IsInteractable() const { return interactable && IsEnabled() && CanvasGroup::AreInteractable(GetObject()); }

 private:
  BOOST_DESCRIBE_CLASS(Control, (Component), (interactable), (), ())
};

}  // namespace Engine
