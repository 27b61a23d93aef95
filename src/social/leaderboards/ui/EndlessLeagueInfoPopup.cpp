/*
 * Runs the welcome popup of the endless league, which the route at the end opens on
 * EndlessLeagueEntranceFinished. Leaving it by the close button or the background leads on to the
 * league's ranking, while the play button goes straight to the level start popup. Either way this
 * popup is closed before the signal for the next one is sent.
 */
#include "engine/assets/RegisterComponent.h"
#include "foundation/signals/LeaderboardSignals.h"
#include "foundation/signals/LevelStartSignals.h"
#include "foundation/signals/MetaSceneSignals.h"
#include "foundation/utils/DisplayTexts.h"
#include "social/leaderboards/EndlessLeagueManager.h"
#include "ui/framework/AWindowController.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/popups/BasePopupController.h"

namespace {

// Welcomes the player in the arena of the endless league, with the time until the season ends.
class EndlessLeagueInfoPopup : public AWindowController<> {
 public:
  Ref<BasePopupController> basePopupController;
  Ref<GenericButton> closeButton, playButton;
  Ref<Engine::Label> timerText;

  void On_BackgroundClickClose() override { Close(); }

 protected:
  void AddListeners() override {
    closeButton->Clicked.Add(this, &EndlessLeagueInfoPopup::Close);
    playButton->Clicked.Add(this, [this] {
      UI_Close();
      Signals::Get<ShowLevelStartPopup>().Dispatch();
    });
  }

  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    basePopupController->Show(true, "", true);
    // The time is read once, at opening, and does not count down while the popup stays open.
    timerText->text = Game::Common::ToDisplayTimeWithDay(EndlessLeagueManager::GetRemainingTime());
  }

 private:
  void Close() {
    UI_Close();
    Signals::Get<RequestShowEndlessLeagueLeaderboardPopup>().Dispatch();
  }

  BOOST_DESCRIBE_CLASS(EndlessLeagueInfoPopup, (AWindowController<>),
                       (basePopupController, closeButton, playButton, timerText), (), ())
};
ENGINE_COMPONENT(EndlessLeagueInfoPopup);

const ScreenRoute EndlessLeagueInfoRoute = ScreenRoute::Open<EndlessLeagueEntranceFinished>("EndlessLeagueInfoPopup");

}  // namespace
