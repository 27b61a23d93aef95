#pragma once
#include "engine/base/Describe.h"
#include "engine/objects/Component.h"

namespace Engine {

// Fades, mutes or makes untouchable all that stands below it. For touches a canvas that overrides sorting ends the chain
// of the groups above it.
class CanvasGroup : public Component {
 public:
  float alpha = 1;                 // multiplied downwards
  bool interactable = true;        // controls below it answer
  bool takesTouches = true;        // touches hit what is below it
  bool ignoresOuterGroups = false;

  // What all groups around an object leave to it.
  static bool AreInteractable(const Object& object);
  static bool TakeTouches(const Object& object);

 protected:
  void OnSwitched(bool enabled) override;

 private:
  BOOST_DESCRIBE_CLASS(CanvasGroup, (Component), (alpha, interactable, takesTouches, ignoresOuterGroups), (), ())
};

}  // namespace Engine
