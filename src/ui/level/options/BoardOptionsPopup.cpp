/*
 * Connects the in-level options popup to the board through signals. Opening it pauses the board,
 * declining resumes it, and confirming asks for the exit while the board stays paused.
 */
#include "board/play/BoardManager.h"
#include "engine/data/RegisterComponent.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/popups/ANoticePopup.h"

using UI::Panels::Board::BoardOptionsExitSignal;
using UI::Panels::Board::BoardOptionsStateChangeSignal;
using UI::Popups::QuitDeclineSignal;

namespace {

// The options in a level. The board is paused until the player has decided whether to leave.
class BoardOptionsPopup : public ANoticePopup {
 protected:
  void AddListeners() override {
    ANoticePopup::AddListeners();
    // Declined thus has two sources, this popup's own button and the later quit question. Without
    // the listener, a player who declines that question would return to a paused board.
    Signals::Get<QuitDeclineSignal>().AddListener(this, &BoardOptionsPopup::Declined);
  }
  void On_UIOPen() override {
    ANoticePopup::On_UIOPen();
    Signals::Get<BoardOptionsStateChangeSignal>().Dispatch(true);
  }
  void Confirmed() override { Signals::Get<BoardOptionsExitSignal>().Dispatch(); }
  void Declined() override { Signals::Get<BoardOptionsStateChangeSignal>().Dispatch(false); }

 private:
  BOOST_DESCRIBE_CLASS(BoardOptionsPopup, (ANoticePopup), (), (), ())
};
ENGINE_COMPONENT(BoardOptionsPopup);

const ScreenRoute BoardOptionsRoute =
    ScreenRoute::Handle<SuperPowerPanelSettingClickSignal>([](UIFrame& frame, const Ref<Object>&) {
      // The instance is tested first, because the signal can be sent while there is no board.
      if (BoardManager::Instance() && BoardManager::Instance()->CanSwitchBoardState())
        frame.OpenWindow("BoardOptionsPopup");
    });

}  // namespace
