/*
 * Sends clicks out as a signal and slides the entry in from the right.
 */
#include "store/shop/BaseStoreItem.h"

#include "engine/canvas/CanvasTweens.h"
#include "engine/draw/Screen.h"
#include "foundation/signals/StoreSignals.h"

void BaseStoreItem::OnCreated() {
  if (button) button->Clicked.Add(this, &BaseStoreItem::OnClick);
}

void BaseStoreItem::OnClick() { Signals::Get<BaseStoreItemClicked>().Dispatch(this); }

Engine::Tween BaseStoreItem::Animate(float duration, float delay) {
  Engine::RectTransform& rect = itemRect->GetRect();
  // With a centred anchor and pivot, a 400 wide entry on a 1080 wide screen starts at 740, its
  // left edge at 540, just outside.
  rect.SetAnchoredX((Engine::Screen::Current().Size().x + rect.Width()) / 2);
  return Engine::Tweens::AnchorX(rect, InitialX, duration).SetDelay(delay);
}
