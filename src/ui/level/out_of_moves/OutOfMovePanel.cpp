#include "ui/level/out_of_moves/OutOfMovePanel.h"

#include "engine/data/RegisterComponent.h"

namespace UI::Panels::Board {

ENGINE_COMPONENT(OutOfMovePanel);

void OutOfMovePanel::AddListeners() {
  ANoticePopup::AddListeners();
  OutTransitionFinished.Add(this, [this](UIScreen&) {
    if (std::exchange(_isClosed, false)) Signals::Get<OutOfMovePanelClosed>().Dispatch();
  });
}

// The key is meant, which a touch beside the panel may not be.
bool OutOfMovePanel::OnBackKey() {
  On_BackgroundClickClose();
  return true;
}

}  // namespace UI::Panels::Board
