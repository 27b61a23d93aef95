/*
 * Shorthands that animate a single UI property by handing To a target, a way to read and write the
 * property, an end value and a duration. Graphics, groups, images and scroll views are themselves
 * the target. Tweens of a rectangle go through ToRect, which makes the owning object the target
 * and asks it for its rectangle at each read and write.
 */
#pragma once
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/ScrollView.h"
#include "engine/tween/Tweens.h"

namespace Engine::Tweens {

inline Tween Fade(Graphic& graphic, float alpha, float seconds) {
  return To(&graphic, &Graphic::Alpha, &Graphic::SetAlpha, alpha, seconds);
}
inline Tween Tint(Graphic& graphic, Color color, float seconds) {
  // Writes the whole color, including its alpha, so the end color needs the alpha that should
  // remain.
  return To(&graphic, &Graphic::color, color, seconds);
}
inline Tween Fade(CanvasGroup& group, float alpha, float seconds) {
  // Changes only alpha. The flags interactable and takesTouches stay as they are and must be set
  // separately if a faded-out group should not react.
  return To(&group, &CanvasGroup::alpha, alpha, seconds);
}
inline Tween Fill(Image& image, float amount, float seconds) {
  return To(&image, &Image::FillAmount, &Image::SetFillAmount, amount, seconds);
}

// Scrolls to a normalized position.
inline Tween Scroll(ScrollView& view, Vec2 to, float seconds) {
  return To(&view, &ScrollView::NormalizedPosition, &ScrollView::SetNormalizedPosition, to, seconds);
}
inline Tween ScrollX(ScrollView& view, float to, float seconds) {
  return To(&view, &ScrollView::HorizontalPosition, &ScrollView::SetHorizontalPosition, to, seconds);
}
inline Tween ScrollY(ScrollView& view, float to, float seconds) {
  return To(&view, &ScrollView::VerticalPosition, &ScrollView::SetVerticalPosition, to, seconds);
}

// Tweens of a RectTransform.
template <class Get, class Set>
Tween ToRect(RectTransform& rect, Get get, Set set, TweenValue end, float seconds) {
  Object* object = &rect.GetObject();
  // The lambdas capture the object and not the rectangle, so no reference to the RectTransform is
  // kept while the tween runs. The setter's parameter takes the type that the getter returns.
  return To(
      object, [object, get] { return (object->GetRect().*get)(); },
      [object, set](decltype((rect.*get)()) value) { (object->GetRect().*set)(value); }, end, seconds);
}
inline Tween Anchor(RectTransform& rect, Vec2 to, float seconds) {
  // This moves the anchored position; the anchors of the rectangle are not touched.
  return ToRect(rect, &RectTransform::AnchoredPosition, &RectTransform::SetAnchoredPosition, to, seconds);
}
inline Tween AnchorX(RectTransform& rect, float to, float seconds) {
  return ToRect(rect, &RectTransform::AnchoredX, &RectTransform::SetAnchoredX, to, seconds);
}
inline Tween AnchorY(RectTransform& rect, float to, float seconds) {
  return ToRect(rect, &RectTransform::AnchoredY, &RectTransform::SetAnchoredY, to, seconds);
}
inline Tween Size(RectTransform& rect, Vec2 to, float seconds) {
  return ToRect(rect, &RectTransform::Size, &RectTransform::SetSize, to, seconds);
}
inline Tween Width(RectTransform& rect, float to, float seconds) {
  return ToRect(rect, &RectTransform::Width, &RectTransform::SetWidth, to, seconds);
}
inline Tween Height(RectTransform& rect, float to, float seconds) {
  return ToRect(rect, &RectTransform::Height, &RectTransform::SetHeight, to, seconds);
}

}  // namespace Engine::Tweens
