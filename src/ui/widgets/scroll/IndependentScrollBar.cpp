/*
 * Ties a scroll view and a handle together in both directions. Scrolling sets the handle's value,
 * and dragging the handle stops the view's own motion and sets its position; the handle ignores
 * values while it is held, so the two do not chase each other. OnLate() compares the current sizes
 * and place with those last used and fits the handle again when they differ.
 */
#include "ui/widgets/scroll/IndependentScrollBar.h"

#include <algorithm>

#include "engine/assets/RegisterComponent.h"
#include "ui/widgets/scroll/NestedScrollRect.h"
#include "ui/widgets/scroll/OptimizedScrollRect.h"

ENGINE_COMPONENT(IndependentScrollBar);
ENGINE_COMPONENT(NestedScrollRect);

namespace {
constexpr float LengthPerShrink = 800;  // the same overscroll is a smaller fraction of a long list
}

void IndependentScrollBar::OnCreated() {
  scrollRect->Scrolled.Add(this, [this](const Vec2& position) { handle->SetValue(position.y); });
  handle->OnValueChanged.Add(this, [this](float value) {
    scrollRect->Stop();
    // A list can also be running a tween of its own, which would pull the content away from the
    // handle.
    if (auto* list = dynamic_cast<OptimizedScrollRect*>(scrollRect.Get())) list->StopScroll();
    scrollRect->SetVerticalPosition(value);
  });
}

void IndependentScrollBar::OnLate() {
  const Engine::Rect place = GetObject().GetRect().WorldBounds();
  const Shape now{scrollRect->ViewportSize().y, scrollRect->ContentSize().y, place.y, place.Max().y};
  if (std::exchange(_shape, now) != now) Arrange();
}

void IndependentScrollBar::Arrange() {
  const bool scrolls = _shape.Content > _shape.View;
  handle->GetObject().SetActive(scrolls);
  if (!scrolls) return;
  const float room = GetObject().GetRect().Height();
  // A bar of 400 with a view of 500 over content of 2000 gives 100. The outer minimum keeps
  // minSize from exceeding a short bar.
  const float size = std::min(std::max(room * _shape.View / _shape.Content, minSize), room);
  handle->SetSize(size);
  handle->SetShrinkMultiplier(_shape.Content / LengthPerShrink);
  top->GetRect().SetAnchoredPosition({0, -size / 2});
  bottom->GetRect().SetAnchoredPosition({0, size / 2});
  handle->SetMinMaxY(bottom->GetTransform().Position().y, top->GetTransform().Position().y);
  // SetMinMaxY() leaves the handle at the top, so the view's real position is applied last.
  handle->SetValue(scrollRect->VerticalPosition());
}
