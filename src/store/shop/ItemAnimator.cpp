/*
 * Slides the object to half its width in local x.
 */
#include "store/shop/ItemAnimator.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/RectTransform.h"
#include "engine/tween/Tweens.h"

ENGINE_COMPONENT(ItemAnimator);

void ItemAnimator::Animate(float extraTime) {
  const float width = GetObject().GetRect().Width();
  _slide.Kill();
  // With a centred pivot, a 600 wide panel goes from 600 to 300, where its left edge is at 0.
  _slide =
      Engine::Tweens::MoveLocalX(GetObject(), width / 2, extraTime + 0.3f).From(width).SetEase(Engine::Ease::OutBack);
}
