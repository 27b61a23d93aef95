/*
 * Shows the title and gold reward of a connect-items level and passes the player's choice on by
 * signal. Play sends a request that LevelStartRequests answers, skip sends its own signal and
 * closes the popup, and decline just closes it.
 */
#include "board/connect_items/ConnectItemsGameModeRemoteSettings.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/text/Label.h"
#include "engine/text/LocalisedText.h"
#include "foundation/signals/LevelStartSignals.h"
#include "foundation/signals/ObstacleSignals.h"
#include "ui/framework/AWindowController.h"
#include "ui/framework/UIWindow.h"
#include "ui/popups/BasePopupController.h"
#include "ui/widgets/controls/GenericButton.h"

namespace {

// The start popup of a connect-items level, which may be skipped.
class LevelStartPopupConnectItems : public AWindowController<> {
 public:
  Ref<BasePopupController> basePopupController;
  Engine::LocalisedText connectItemsGameModeTitle;
  Ref<GenericButton> playButton, skipButton;
  Ref<Engine::Label> rewardAmountText;

 protected:
  void AddListeners() override {
    basePopupController->DeclineButtonClicked.Add(this, &UIWindow::UI_Close);
    // The popup stays open here, since the request can still end at the no-more-lives popup. The
    // time of the tap travels along for the check of lives.
    playButton->Clicked.Add(this, [] { Signals::Get<LevelStartPlaySignal>().Dispatch(Time::Utc()); });
    skipButton->Clicked.Add(this, [this] {
      Signals::Get<ConnectItemGameModeSkipClicked>().Dispatch();
      UI_Close();
    });
  }

  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    basePopupController->UpdateTitleText(connectItemsGameModeTitle);
    // Read at each opening, so a changed setting shows the next time; a reward of 50 reads "+50".
    rewardAmountText->text = Format("+{}", ConnectItemsGameModeRemoteSettings::ConnectLevelGoldReward);
  }

 private:
  BOOST_DESCRIBE_CLASS(LevelStartPopupConnectItems, (AWindowController<>),
                       (basePopupController, connectItemsGameModeTitle, playButton, skipButton, rewardAmountText), (),
                       ())
};
ENGINE_COMPONENT(LevelStartPopupConnectItems);

}  // namespace
