#include "ui/widgets/scroll/IndependentScrollBar.h"

#include <algorithm>

#include "engine/data/RegisterComponent.h"
#include "ui/widgets/scroll/NestedScrollRect.h"

ENGINE_COMPONENT(IndependentScrollBar);
ENGINE_COMPONENT(NestedScrollRect);

void IndependentScrollBar::OnCreated() {
  scrollRect->Scrolled.Add(this, [this](const Vec2& position) {
    if (scrollRect->ContentSize().y != _contentLength || scrollRect->ViewportSize().y != _viewLength) Arrange();
    handle->SetValue(position.y);
  });
  handle->OnValueChanged.Add(this, [this](float value) { scrollRect->SetVerticalPosition(value); });
}

void IndependentScrollBar::Arrange() {
  _viewLength = scrollRect->ViewportSize().y;
  _contentLength = scrollRect->ContentSize().y;
  const float room = GetObject().GetRect().Height();
  const float size = _contentLength > _viewLength ? std::max(room * _viewLength / _contentLength, std::min(minSize, room)) : room;
  handle->GetObject().SetActive(_contentLength > _viewLength);
  handle->SetSize(size);
  top->GetRect().SetAnchoredPosition({0, -size / 2});
  bottom->GetRect().SetAnchoredPosition({0, size / 2});
  handle->SetMinMaxY(bottom->GetTransform().Position().y, top->GetTransform().Position().y);
  handle->SetValue(scrollRect->VerticalPosition());
}
