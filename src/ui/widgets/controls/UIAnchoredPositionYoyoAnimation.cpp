/*
 * Eases the rectangle between two anchored positions along a cosine of the time since it was
 * enabled.
 */
#include "ui/widgets/controls/UIAnchoredPositionYoyoAnimation.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/RectTransform.h"

ENGINE_COMPONENT(UIAnchoredPositionYoyoAnimation);

void UIAnchoredPositionYoyoAnimation::OnFrame() {
  // At half the duration the part is 0.5, at the duration 1, and at twice that 0 again.
  const float part = duration > 0 ? 0.5f - 0.5f * std::cos(Engine::Pi * _time / duration) : 0;
  GetObject().GetRect().SetAnchoredPosition(Engine::Lerp(startAnchorPosition, stopAnchorPosition, part));
  _time += Time::Delta();
}
