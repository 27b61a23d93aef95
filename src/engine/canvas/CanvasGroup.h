#pragma once
#include "engine/base/Describe.h"
#include "engine/objects/Component.h"

namespace Engine {

// Sets the alpha, interactability and touch handling of its object and all descendants. For touches, a canvas that
// overrides sorting ignores the groups above it.
class CanvasGroup : public Component {
 public:
  float alpha = 1;           // multiplied with the alpha of outer groups
  bool interactable = true;  // whether controls below it react
  bool takesTouches = true;  // whether touches hit graphics below it
  bool ignoresOuterGroups = false;

  // The combined result of all groups that enclose the object.
  static bool AreInteractable(const Object& object);
  static bool TakeTouches(const Object& object);

 protected:
  void OnSwitched(bool enabled) override;

 private:
  BOOST_DESCRIBE_CLASS(CanvasGroup, (Component), (alpha, interactable, takesTouches, ignoresOuterGroups), (), ())
};

}  // namespace Engine
