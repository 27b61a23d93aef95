// The small popups: what each says stands in its template.
#include "engine/data/RegisterComponent.h"
#include "engine/device/Application.h"
#include "engine/text/Terms.h"
#include "foundation/extensions/DisplayTexts.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/ResourceSignals.h"
#include "meta/rewards/PlayerHealthManager.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "ui/popups/ANoticePopup.h"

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

// How long the next life takes.
class NoMoreLivesPopup : public ANoticePopup {
 protected:
  // The base class adds its own listeners first. The text is then written again on each
  // PlayerHealthChangedByTimer, so the countdown follows the signal and not the frames.
  void AddListeners() override {
    ANoticePopup::AddListeners();
    Signals::Get<PlayerHealthChangedByTimer>().AddListener(this, &NoMoreLivesPopup::Update);
  }
  void On_UIOPen() override {
    ANoticePopup::On_UIOPen();
    // Fills in both texts at once, because otherwise they would wait for the next timer signal. It
    // comes after the base call, so nothing the base does on opening can overwrite them.
    Update();
  }

 private:
  void Update() {
    const Engine::Terms& terms = Engine::Terms::Current();
    const std::chrono::seconds left(PlayerHealthManager::RemainingTime());
    // The title goes by the lives and the content by the time. With 2 lives and 90 seconds left,
    // the "NoMoreLives/Lives" title stands above a countdown.
    basePopupController->UpdateTitleText(
        terms.Text(PlayerHealthSaveData::PlayerHealth() > 0 ? "NoMoreLives/Lives" : "NoMoreLives/Title"));
    // While time is left, the popup's own text is followed by the time on a new line. At zero or
    // below, "NoMoreLives/Full" replaces both.
    basePopupController->UpdateContentText(
        left.count() > 0 ? Format("{}\n{}", contentString.Text(), Game::Common::ToDisplayTimeWithDay(left, -1))
                         : terms.Text("NoMoreLives/Full"));
  }

  BOOST_DESCRIBE_CLASS(NoMoreLivesPopup, (ANoticePopup), (), (), ())
};
ENGINE_COMPONENT(NoMoreLivesPopup);

// Ends the application on confirmation. Declining has no override here and is left to the base
// class.
class GameQuitPopup : public ANoticePopup {
  void Confirmed() override { Engine::Application::Current().Quit(); }
  BOOST_DESCRIBE_CLASS(GameQuitPopup, (ANoticePopup), (), (), ())
};
ENGINE_COMPONENT(GameQuitPopup);

// Leaves the level, which is lost then.
class QuitConfirmPopup : public ANoticePopup {
  void Confirmed() override { Signals::Get<QuitConfirmSignal>().Dispatch(); }
  // BoardOptionsPopup listens to this signal too, so a refusal here also releases the board.
  void Declined() override { Signals::Get<QuitDeclineSignal>().Dispatch(); }
  BOOST_DESCRIBE_CLASS(QuitConfirmPopup, (ANoticePopup), (), (), ())
};
ENGINE_COMPONENT(QuitConfirmPopup);

// The board waits while it is open, and until the player has said whether the level is left.
class BoardOptionsPopup : public ANoticePopup {
 protected:
  void AddListeners() override {
    ANoticePopup::AddListeners();
    // Covers the refusal that comes later, from QuitConfirmPopup: it runs the same Declined as
    // this popup's own button.
    Signals::Get<QuitDeclineSignal>().AddListener(this, &BoardOptionsPopup::Declined);
  }
  void On_UIOPen() override {
    ANoticePopup::On_UIOPen();
    Signals::Get<BoardOptionsStateChangeSignal>().Dispatch(true);
  }
  // Sends no false state, so the board goes on waiting until QuitDeclineSignal arrives or the
  // level is left.
  void Confirmed() override { Signals::Get<BoardOptionsExitSignal>().Dispatch(); }
  void Declined() override { Signals::Get<BoardOptionsStateChangeSignal>().Dispatch(false); }

 private:
  BOOST_DESCRIBE_CLASS(BoardOptionsPopup, (ANoticePopup), (), (), ())
};
ENGINE_COMPONENT(BoardOptionsPopup);

}  // namespace
