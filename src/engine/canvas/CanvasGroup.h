#pragma once
#include "engine/objects/Component.h"

namespace Engine {

// Fades, mutes or makes untouchable all that stands below it. A canvas that overrides sorting ends this for touches.
class CanvasGroup : public Component {
 public:
  float alpha = 1;                 // multiplied downwards
  bool interactable = true;        // controls below it answer
  bool takesTouches = true;        // touches hit what is below it
  bool ignoresOuterGroups = false;

  float Alpha() const { return alpha; }
  void SetAlpha(float value) { alpha = value; }

 protected:
  void OnSwitched(bool enabled) override;
};

}  // namespace Engine
