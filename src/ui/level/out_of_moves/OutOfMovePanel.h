#pragma once
#include "foundation/signals/Signals.h"
#include "ui/popups/ANoticePopup.h"

namespace UI::Panels::Board {

// No moves are left. It offers no more of them yet.
class OutOfMovePanel : public ANoticePopup {
 public:
  struct OutOfMovePanelClosed : ASignal<> {
    OutOfMovePanelClosed() : ASignal(Inside::AClass) {}
  };

  bool OnBackKey() override;

 protected:
  void AddListeners() override;
  void Confirmed() override { _isClosed = true; }
  void Declined() override { _isClosed = true; }

 private:
  bool _isClosed = false;  // by the player, who gives up; whoever else closes it has another end in mind

  BOOST_DESCRIBE_CLASS(OutOfMovePanel, (ANoticePopup), (), (), ())
};

}  // namespace UI::Panels::Board
