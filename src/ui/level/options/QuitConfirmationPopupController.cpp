/*
 * Runs the quit question as a series of steps. On opening it chooses between the bonus level
 * content and the main content, the latter in a version with or without the loss of a life. Each
 * confirmation then asks the chain of loss warnings for its next entry, and the popup closes and
 * sends the final signal once there is none. Declining ends it at any step. The chain remembers
 * its place between taps, so it is reset on both opening and closing.
 */
#include <string>

#include "analytics/TallymetricEventHelper.h"
#include "board/level/LevelManager.h"
#include "engine/assets/RegisterComponent.h"
#include "foundation/enums/AudioEnum.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "guidance/audio/AudioManager.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "ui/framework/AWindowController.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/level/lose/LoseContentChain.h"
#include "ui/level/lose/QuitBonusLevelContent.h"
#include "ui/popups/BasePopupController.h"

namespace {

// Asks whether to leave the level, and shows what would be lost before it lets the player go.
class QuitConfirmationPopupController : public AWindowController<> {
 public:
  Ref<BasePopupController> basePopupController;
  Ref<Object> mainContent;
  Ref<Object> losesLifeGo, keepsLifeGo;  // the two versions of the main content
  Ref<QuitBonusLevelContent> bonusLevelContent;
  Ref<LoseContentChain> loseContents;

  void On_BackgroundClickClose() override {
    DeclineButtonClicked();
    TallymetricEventHelper::SendClickEvent(GameScreenNames::QuitLevelConfirmation,
                                           ClickButtonNames::ExitButtonBackground);
  }

 protected:
  void AddListeners() override {
    basePopupController->ConfirmButtonClicked.Add(this, &QuitConfirmationPopupController::ConfirmButtonClicked);
    basePopupController->DeclineButtonClicked.Add(this, &QuitConfirmationPopupController::DeclineButtonClicked);
  }

  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    const bool isBonus = bonusLevelContent->CanBeShown();
    loseContents->Reset();
    mainContent->SetActive(!isBonus);
    // Two cases cost no life: a level started with unlimited health, and a connect items level.
    // The start of the level decides, so health that runs out during play makes no difference.
    const bool keepsLife = PlayerHealthSaveData::IsGameplayStartedWithUnlimitedHealth() ||
                           LevelManager::Instance()->CurrentLevel()->IsConnectItems();
    losesLifeGo->SetActive(!keepsLife);
    keepsLifeGo->SetActive(keepsLife);
    bonusLevelContent->GetObject().SetActive(isBonus);
    if (isBonus) bonusLevelContent->Configure();
    basePopupController->Show(false, "", false);
    AudioManager::Play(Game::Audio::AudioEnum::Woosh);
  }

  void On_UIClose() override { loseContents->Reset(); }

 private:
  void DeclineButtonClicked() {
    Signals::Get<UI::Popups::QuitDeclineSignal>().Dispatch();
    UI_Close();
    TallymetricEventHelper::SendClickEvent(GameScreenNames::QuitLevelConfirmation, ClickButtonNames::ExitButton);
  }

  void ConfirmButtonClicked() {
    const bool isBonus = bonusLevelContent->CanBeShown();
    // In a bonus level the chain is not even asked, since the message about the unused moves is
    // the single step there.
    const bool stays = !isBonus && loseContents->ShowNext(*mainContent);
    // The name must be taken after ShowNext, which moves the chain on, and before UI_Close, since
    // On_UIClose resets the chain.
    const std::string buttonName =
        isBonus ? bonusLevelContent->ConfirmationYesClickButtonName() : loseContents->ConfirmationClickButtonName();
    // While a warning is being shown the popup stays open, and the next tap on confirm comes
    // through here again.
    if (!stays) {
      UI_Close();
      if (isBonus)
        Signals::Get<QuittingBonusLevel>().Dispatch();
      else
        Signals::Get<UI::Popups::QuitConfirmSignal>().Dispatch();
    }
    TallymetricEventHelper::SendClickEvent(GameScreenNames::QuitLevelConfirmation, buttonName);
  }

  BOOST_DESCRIBE_CLASS(QuitConfirmationPopupController, (AWindowController<>),
                       (basePopupController, mainContent, losesLifeGo, keepsLifeGo, bonusLevelContent, loseContents),
                       (), ())
};
ENGINE_COMPONENT(QuitConfirmationPopupController);

const ScreenRoute QuitConfirmRoute = ScreenRoute::Open<UI::Panels::Board::BoardOptionsExitSignal>("QuitConfirmPopup");

}  // namespace
