#pragma once
#include "foundation/signals/Signals.h"

namespace UI::Panels::Board {

// Offers more moves when none is left.
class OutOfMovePanel {
 public:
  struct OutOfMovePanelClosed : ASignal<> {
    OutOfMovePanelClosed() : ASignal(Inside::AClass) {}
  };
};

}  // namespace UI::Panels::Board
