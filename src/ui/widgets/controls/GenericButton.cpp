#include "ui/widgets/controls/GenericButton.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/tween/Tweens.h"

ENGINE_COMPONENT(GenericButton);

namespace Brivanta::UI::Widgets {

void GenericButton::Click() {
  if (!IsInteractable()) return;
  OnGenericButtonClicked.Raise(buttonId);
  Clicked.Raise();
}

void GenericButton::OnPointerDown(Engine::PointerEvent&) {
  if (!IsInteractable() || _isDown) return;
  _isDown = true;
  _scale = GetTransform().LocalScale();
  Engine::Tweens::Scale(GetObject(), _scale * pressScaleFactor, 0.06f).SetId(this).SetUnscaled();
}

// Restores the scale at once, because the same touch is hit-tested next against the full size.
void GenericButton::RestoreScale() {
  if (!std::exchange(_isDown, false)) return;
  Engine::Tweens::Kill(this);
  GetTransform().SetLocalScale(_scale);
}

}  // namespace Brivanta::UI::Widgets
