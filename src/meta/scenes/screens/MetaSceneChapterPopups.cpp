// The small screens around the scenes: the next chapter, missing stars, the gate of the league and the loading cover.
#include "analytics/TallymetricEventHelper.h"
#include "app/game/GameManager.h"
#include "engine/assets/RegisterComponent.h"
#include "foundation/signals/CurrencyHudSignals.h"
#include "foundation/signals/LevelStartSignals.h"
#include "foundation/signals/MetaSceneSignals.h"
#include "foundation/signals/ResourceSignals.h"
#include "foundation/signals/TutorialSignals.h"
#include "meta/scenes/MetaSceneLandingConfiguration.h"
#include "meta/scenes/MetaSceneManager.h"
#include "meta/scenes/screens/MetaSceneTaskPopupProperties.h"
#include "ui/framework/APanelController.h"
#include "ui/framework/AWindowController.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/popups/BasePopupController.h"

namespace {

// Shows the next chapter and unlocks it.
class MetaSceneUnlockNextChapterPopup : public AWindowController<> {
 public:
  Ref<Engine::Image> chapterImage;
  Ref<BasePopupController> basePopupController;
  Ref<Engine::Label> nameInnerText, nameOuterText;
  static constexpr Engine::Note Notes[] = {{"nameOuterText", Engine::MayBeUnbound}};

  // The base class handles the click first; the event sent after it tells a click on the
  // background apart from other ways of closing.
  void On_BackgroundClickClose() override {
    AWindowController::On_BackgroundClickClose();
    TallymetricEventHelper::SendClickEvent(GameScreenNames::Meta, ClickButtonNames::ExitButtonBackground);
  }

 protected:
  // Declining only closes the popup, so the chapter stays locked until the confirm button is used.
  void AddListeners() override {
    basePopupController->DeclineButtonClicked.Add(this, &UIWindow::UI_Close);
    basePopupController->ConfirmButtonClicked.Add(this, &MetaSceneUnlockNextChapterPopup::OnUnlockButtonClicked);
  }

  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    const MetaSceneMinifiedInformation* next = MetaSceneManager::Instance()->GetNextMetaSceneMinifiedInformation();
    // Without a next chapter the popup still opens, with the map icon and an empty name instead of
    // the chapter's own.
    chapterImage->sprite = next ? next->minifiedSprite : Engine::Sprite::Find("icons/map");
    nameInnerText->text = next ? next->metaSceneName.Text() : "";
    // The outer label may be unbound, as Notes declares. It copies the inner one, so both layers
    // of the title show the same text.
    if (nameOuterText) nameOuterText->text = nameInnerText->text;
    basePopupController->ShowConfirmButton();
    TallymetricEventHelper::SendClickEvent(GameScreenNames::Meta, ClickButtonNames::ExitButton);
  }

 private:
  // The popup closes before the switch, so it is no longer in the way when the next scene takes
  // over.
  void OnUnlockButtonClicked() {
    UI_Close();
    MetaSceneManager::Instance()->SwitchToNextMetaScene();
    TallymetricEventHelper::SendClickEvent(GameScreenNames::Meta, ClickButtonNames::UnlockMetaButton);
  }

  BOOST_DESCRIBE_CLASS(MetaSceneUnlockNextChapterPopup, (AWindowController<>),
                       (chapterImage, basePopupController, nameInnerText, nameOuterText), (), ())
};
// The class lives in an unnamed namespace, so code elsewhere cannot name it. It is reached through
// this registration and the route below.
ENGINE_COMPONENT(MetaSceneUnlockNextChapterPopup);

// One request leads to one of two screens. The sender says whether the next scene is ready, and if
// it is not, the player is told about the missing connection instead of being offered the chapter.
const ScreenRoute UnlockNextChapterRoute =
    ScreenRoute::Handle<RequestMetaSceneUnlockNextChapterPopup>([](UIFrame& frame, bool isNextMetaSceneReady) {
      frame.ShowScreen(isNextMetaSceneReady ? "MetaSceneUnlockNextChapterPopup" : "InternetNeededPopup");
    });

// Tells the player to win levels for stars. Administrators find the debug buttons of the meta game here.
class MetaSceneNotEnoughStarPopup : public AWindowController<> {
 public:
  Ref<BasePopupController> basePopupController;
  Ref<Object> tempContainerGo;
  Ref<GenericButton> tempFreeStarButton, tempCompleteAllMetaButton, tempCompleteAllExcepLastMetaButton,
      tempSwitchToNextMetaSceneButton, tempSwitchToLastMetaSceneButton, tempResetCurrentCompletedTasksButton,
      tempResetMetaSceneButton;

  // Goes through the same handler as the decline button, so that a click beside the popup advances
  // the tutorial step too.
  void On_BackgroundClickClose() override { OnCloseButtonClicked(); }

 protected:
  void AddListeners() override {
    basePopupController->ConfirmButtonClicked.Add(this, &MetaSceneNotEnoughStarPopup::OnConfirmButtonClicked);
    basePopupController->DeclineButtonClicked.Add(this, &MetaSceneNotEnoughStarPopup::OnCloseButtonClicked);

    // This button and the next one leave the popup open, so they can be pressed several times in a
    // row. The buttons set up with closeAndRun close it first.
    tempFreeStarButton->Clicked.Add(this, [] { Signals::Get<RequestCollectStar>().Dispatch(10, std::nullopt, true); });
    tempResetMetaSceneButton->Clicked.Add(this, [] { MetaSceneManager::Instance()->ResetMetaScene__ForEditorOnly(); });
    const auto closeAndRun = [this](GenericButton& button, void (MetaSceneManager::*operation)()) {
      // The lambda runs long after AddListeners has returned, so it copies the member pointer and
      // captures nothing of the enclosing call by reference. The manager is looked up at the
      // click, not stored here.
      button.Clicked.Add(this, [this, operation] {
        UI_Close();
        ((*MetaSceneManager::Instance()).*operation)();
      });
    };
    closeAndRun(*tempCompleteAllMetaButton, &MetaSceneManager::CompleteCurrentScene);
    closeAndRun(*tempCompleteAllExcepLastMetaButton, &MetaSceneManager::CompleteAllTasksExceptLast__Editor);
    closeAndRun(*tempSwitchToNextMetaSceneButton, &MetaSceneManager::SwitchToNextMetaScene__Editor);
    closeAndRun(*tempSwitchToLastMetaSceneButton, &MetaSceneManager::SwitchToLastMetaScene__Editor);
    closeAndRun(*tempResetCurrentCompletedTasksButton, &MetaSceneManager::ResetCurrentCompletedTasks__Editor);
  }

  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    // Checked at each opening, so a change of the player's rights shows the next time the popup
    // opens.
    tempContainerGo->SetActive(GameManager::IsUserGrantedAdminFromRemoteOrBackend());
  }

  // Sent from the close hook and not from the button handlers, so that they need not repeat it.
  void On_UIClose() override { Signals::Get<CurrencyHudStarChangeOverridingStateRequested>().Dispatch(false); }

 private:
  void OnCloseButtonClicked() {
    UI_Close();
    // AdvancePlayButtonStep both moves the landing sequence on and tells whether it did. It must
    // therefore be called once for each way out, and its result used directly.
    if (MetaSceneLandingConfiguration::AdvancePlayButtonStep()) Signals::Get<RequestPlayButtonTutorial>().Dispatch();
  }

  void OnConfirmButtonClicked() {
    UI_Close();
    // During the landing sequence the level starts at once, with the current time; otherwise the
    // player sees the level start popup first.
    if (MetaSceneLandingConfiguration::AdvancePlayButtonStep())
      Signals::Get<LevelStartPlaySignal>().Dispatch(Time::Utc());
    else
      Signals::Get<ShowLevelStartPopup>().Dispatch();
  }

  BOOST_DESCRIBE_CLASS(MetaSceneNotEnoughStarPopup, (AWindowController<>),
                       (basePopupController, tempContainerGo, tempFreeStarButton, tempCompleteAllMetaButton,
                        tempCompleteAllExcepLastMetaButton, tempSwitchToNextMetaSceneButton,
                        tempSwitchToLastMetaSceneButton, tempResetCurrentCompletedTasksButton,
                        tempResetMetaSceneButton),
                       (), ())
};
ENGINE_COMPONENT(MetaSceneNotEnoughStarPopup);

// The screen is looked up by this string, which the compiler does not check, so a change of the
// screen's name has to be repeated here.
const ScreenRoute NotEnoughStarRoute =
    ScreenRoute::Open<ShowMetaSceneNotEnoughStarPopupRequested>("MetaSceneNotEnoughStarPopup");

// Asks the player to spend their stars before they enter the endless league.
class MetaScenesAreNeededToBeCompletedPopup : public AWindowController<> {
 public:
  Ref<BasePopupController> basePopupController;

 protected:
  void AddListeners() override {
    basePopupController->DeclineButtonClicked.Add(this, &UIWindow::UI_Close);
    // The value true reaches UnlockNextChapterRoute as isNextMetaSceneReady, so that branch opens
    // the chapter popup and not InternetNeededPopup. Both branches go through signals, which keeps
    // this popup independent of the screens that follow it.
    basePopupController->ConfirmButtonClicked.Add(this, [this] {
      UI_Close();
      // A finished scene has no task left to list; the stars are spent in the next one.
      if (MetaSceneManager::Instance()->IsSceneCompleted())
        Signals::Get<RequestMetaSceneUnlockNextChapterPopup>().Dispatch(true);
      else
        Signals::Get<ShowMetaSceneTaskPopupRequested>().Dispatch(std::make_shared<MetaSceneTaskPopupProperties>());
    });
  }

 private:
  BOOST_DESCRIBE_CLASS(MetaScenesAreNeededToBeCompletedPopup, (AWindowController<>), (basePopupController), (), ())
};
ENGINE_COMPONENT(MetaScenesAreNeededToBeCompletedPopup);

// Covers the home page while the current scene loads.
class MetaSceneLoadingPanel : public APanelController<> {
  // Adds nothing to the base panel; showing and hiding are left to the two routes below.
  BOOST_DESCRIBE_CLASS(MetaSceneLoadingPanel, (APanelController<>), (), (), ())
};
ENGINE_COMPONENT(MetaSceneLoadingPanel);

// Both routes have to use the same name, or a request to hide would not reach the panel that was
// opened by the request to show.
const ScreenRoute SceneLoadingPanelRoutes[] = {
    ScreenRoute::Open<RequestShowMetaSceneLoadingPanel>("MetaSceneLoadingPanel"),
    ScreenRoute::Close<RequestHideMetaSceneLoadingPanel>("MetaSceneLoadingPanel"),
};

}  // namespace
