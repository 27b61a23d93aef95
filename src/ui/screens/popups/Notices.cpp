// The small popups: what each says stands in its template.
#include "engine/data/RegisterComponent.h"
#include "engine/device/Application.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "ui/screens/popups/ANoticePopup.h"

using UI::Panels::Board::BoardOptionsExitSignal;
using UI::Panels::Board::BoardOptionsStateChangeSignal;
using UI::Popups::QuitConfirmSignal;
using UI::Popups::QuitDeclineSignal;

namespace {

// In place of what is still to come.
class StandInPopup : public ANoticePopup {
  BOOST_DESCRIBE_CLASS(StandInPopup, (ANoticePopup), (), (), ())
};
ENGINE_COMPONENT(StandInPopup);

class GameQuitPopup : public ANoticePopup {
  void Confirmed() override { Engine::Application::Current().Quit(); }
  BOOST_DESCRIBE_CLASS(GameQuitPopup, (ANoticePopup), (), (), ())
};
ENGINE_COMPONENT(GameQuitPopup);

// Leaves the level, which is lost then.
class QuitConfirmPopup : public ANoticePopup {
  void Confirmed() override { Signals::Get<QuitConfirmSignal>().Dispatch(); }
  void Declined() override { Signals::Get<QuitDeclineSignal>().Dispatch(); }
  BOOST_DESCRIBE_CLASS(QuitConfirmPopup, (ANoticePopup), (), (), ())
};
ENGINE_COMPONENT(QuitConfirmPopup);

// The board waits while it is open, and until the player has said whether the level is left.
class BoardOptionsPopup : public ANoticePopup {
 protected:
  void AddListeners() override {
    ANoticePopup::AddListeners();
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

}  // namespace
