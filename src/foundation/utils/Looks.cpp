/*
 * Changes pivots, lists children and starts fades on UI objects. The fades are handed to the
 * engine's tweens; DOColorAlpha returns its tween to the caller, while ChangeFadeValue keeps no
 * handle.
 */
#include "foundation/utils/Looks.h"

#include "engine/canvas/CanvasTweens.h"
#include "engine/particles/ParticleGraphic.h"

namespace Game::Common::inline Extensions {

void SetPivot(Engine::RectTransform& rect, Vec2 pivot) {
  // Measured before the pivot changes. For a width of 100 and a pivot going from 0 to 0.5 this is
  // -50, so an unscaled, unrotated rectangle moves by +50 to stay in place.
  const Vec2 size = rect.Size() * (rect.Pivot() - pivot);
  const Vec3 shift = rect.Rotation() * (rect.LocalScale() * Vec3(size));
  rect.SetPivot(pivot);
  rect.SetLocalPosition(rect.LocalPosition() - shift);
}

std::vector<Transform*> GetAllChildTransforms(const Transform& transform) {
  const Object& object = transform.GetObject();
  std::vector<Transform*> children;
  // Lists direct children, not their descendants.
  for (int i = 0; i < object.ChildCount(); ++i) children.push_back(&object.Child(i).GetTransform());
  return children;
}

void SetFade(Engine::Graphic& graphic, float fade) { graphic.SetAlpha(fade); }

Engine::Tween DOColorAlpha(Engine::Graphic& image, float alpha, float duration) {
  return Engine::Tweens::Fade(image, alpha, duration);
}

void ChangeFadeValue(Engine::CanvasGroup& group, float endValue, float duration, const Action<>& onComplete) {
  Engine::Tweens::Fade(group, endValue, duration).From(group.alpha).OnComplete(onComplete);
}

float GetLongestLifetime(const Engine::ParticleGraphic& effect) { return effect.LongestLifetime(); }

}  // namespace Game::Common::inline Extensions
