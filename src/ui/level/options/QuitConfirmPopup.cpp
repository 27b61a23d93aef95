/*
 * Translates the answer to the quit question into a signal, QuitConfirmSignal for yes and
 * QuitDeclineSignal for no, and leaves all consequences to the listeners.
 */
#include "engine/data/RegisterComponent.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/popups/ANoticePopup.h"

using UI::Popups::QuitConfirmSignal;
using UI::Popups::QuitDeclineSignal;

namespace {

// Asks whether to leave the level, which counts as a loss.
class QuitConfirmPopup : public ANoticePopup {
  void Confirmed() override { Signals::Get<QuitConfirmSignal>().Dispatch(); }
  void Declined() override { Signals::Get<QuitDeclineSignal>().Dispatch(); }
  BOOST_DESCRIBE_CLASS(QuitConfirmPopup, (ANoticePopup), (), (), ())
};
ENGINE_COMPONENT(QuitConfirmPopup);

// The exit signal opens the popup, so its senders need no reference to it.
const ScreenRoute QuitConfirmRoute = ScreenRoute::Open<UI::Panels::Board::BoardOptionsExitSignal>("QuitConfirmPopup");

}  // namespace
