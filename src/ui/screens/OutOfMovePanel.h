#pragma once
#include "foundation/signals/Signals.h"
#include "ui/screens/popups/ANoticePopup.h"

namespace UI::Panels::Board {

// No moves are left. It offers no more of them yet.
class OutOfMovePanel : public ANoticePopup {
 public:
  struct OutOfMovePanelClosed : ASignal<> {
    OutOfMovePanelClosed() : ASignal(Inside::AClass) {}
  };

 protected:
  void AddListeners() override;

 private:
  BOOST_DESCRIBE_CLASS(OutOfMovePanel, (ANoticePopup), (), (), ())
};

}  // namespace UI::Panels::Board
