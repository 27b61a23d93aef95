/*
 * Passes the scroll view's events on as main menu signals, keeping just the horizontal part of
 * speed and position.
 */
#include "ui/menu/pager/MainMenuScrollRect.h"

#include "engine/assets/RegisterComponent.h"
#include "foundation/signals/MainMenuSignals.h"

ENGINE_COMPONENT(MainMenuScrollRect);

void MainMenuScrollRect::OnCreated() {
  _scrollRect = GetObject().Get<Engine::ScrollView>();
  // Swiping starts off; MainMenuScrollController enables it once a request leaves its list empty.
  ChangeScrollEnableState(false);
  _scrollRect->DragBegan.Add(this, [] { Signals::Get<MainMenuScrollRectDragBegin>().Dispatch(); });
  _scrollRect->DragEnded.Add(
      this, [this] { Signals::Get<MainMenuScrollRectDragEnded>().Dispatch(_scrollRect->Velocity().x); });
  _scrollRect->Scrolled.Add(
      this, [](Vec2 position) { Signals::Get<MainMenuScrollRectScrollValueChanged>().Dispatch(position.x); });
}
