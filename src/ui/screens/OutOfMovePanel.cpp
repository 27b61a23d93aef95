/*
 * Reports the panel as closed when its out transition has finished, not when closing begins.
 */
#include "ui/screens/OutOfMovePanel.h"

#include "engine/data/RegisterComponent.h"

namespace UI::Panels::Board {

ENGINE_COMPONENT(OutOfMovePanel);

void OutOfMovePanel::AddListeners() {
  ANoticePopup::AddListeners();
  OutTransitionFinished.Add(this, [](UIScreen&) { Signals::Get<OutOfMovePanelClosed>().Dispatch(); });
}

}  // namespace UI::Panels::Board
