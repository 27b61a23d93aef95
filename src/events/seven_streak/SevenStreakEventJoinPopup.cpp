/*
 * Presents one popup in three forms: a preview with the unlock level, an offer to join with the
 * time left in the period, and a wait after a loss. ShowState derives the form from the popup's
 * properties and the saved state, and runs again when the manager reports new data. Joining goes
 * through the manager first, then covers a short delay with a loading popup before the climb popup
 * opens. Leaving without a join gives the event's turn among the automatic popups back to the
 * manager.
 */
#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/text/Label.h"
#include "engine/text/LocalisedText.h"
#include "engine/tween/Tweens.h"
#include "events/seven_streak/SevenStreakEventManager.h"
#include "events/seven_streak/SevenStreakEventRemoteConfigs.h"
#include "foundation/signals/ScreenSignals.h"
#include "ui/framework/AWindowController.h"
#include "ui/manager/UIInputBlockController.h"
#include "ui/widgets/controls/GenericButton.h"
#include "ui/widgets/controls/TimerWidget.h"

namespace {

// Invites the player to the seven streak event. It is also the preview of the locked event, and shows the wait after a
// lost climb.
class SevenStreakEventJoinPopup : public AWindowController<SevenStreakEventInfoPopupProperties> {
 public:
  static constexpr const char* SevenStreakEventPopupName = SevenStreakEventManager::EventPopupName;

  Ref<GenericButton> closeButton, joinButton, continueButton;
  Ref<Object> availableSpecificContainer, playButtonContainer, lockedButtonContainer, finishedFailStateContainer;
  Ref<TimerWidget> availableStateTimerWidget, finishedFailStateTimerWidget;
  Ref<Engine::Label> levelLockedText, finishedTextContainer, prizeText;
  Engine::LocalisedText levelLocalizedString, finishedLocalizedString;

  void On_BackgroundClickClose() override { Dismiss(ClickButtonNames::ExitButtonBackground); }

 protected:
  void AddListeners() override {
    joinButton->Clicked.Add(this, &SevenStreakEventJoinPopup::OnJoinButtonClicked);
    closeButton->Clicked.Add(this, &SevenStreakEventJoinPopup::OnCloseButtonClicked);
    // Continue is handled as a plain close, so analytics receives ExitButton for both buttons.
    continueButton->Clicked.Add(this, &SevenStreakEventJoinPopup::OnCloseButtonClicked);
    SevenStreakEventManager::Instance()->OnDataUpdated.Add(this, &SevenStreakEventJoinPopup::OnDataUpdated);
  }

  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    ShowState();
  }

 private:
  // When the wait or the period ends, the next climb can be joined. A join that is under way shows nothing new.
  void OnDataUpdated() {
    using enum SevenStreakEventState;
    if (IsVisible() && (SevenStreakSave::state == AvailableForJoining || SevenStreakSave::state == FinishedFail))
      ShowState();
  }

  void ShowState() {
    const bool isPreview = Properties().SevenStreakEventInfoPopupType == SevenStreakEventInfoPopupType::Foreshadow;
    const bool canJoin = SevenStreakSave::state == SevenStreakEventState::AvailableForJoining;
    const bool isWaiting = SevenStreakSave::state == SevenStreakEventState::FinishedFail;
    playButtonContainer->SetActive(!isPreview);
    lockedButtonContainer->SetActive(isPreview);
    levelLockedText->text =
        Format("{0} {1}", levelLocalizedString.Text(), SevenStreakSettings::SevenStreakEventUnlockLevel);
    prizeText->text = SevenStreakSettings::PrizeText();

    // The preview shares the description with the joinable form but gets no timer, because its
    // event has no running period to count down.
    availableSpecificContainer->SetActive(isPreview || canJoin);
    availableStateTimerWidget->GetObject().SetActive(canJoin);
    // Deadlines are kept in UTC and the timer widget is given local time. With an offset of two
    // hours, an end at 10:00 UTC is passed on as 12:00.
    if (canJoin)
      availableStateTimerWidget->SetWaitUntil(SevenStreakEventManager::GetEndDateTimeForCurrentJointEvent() +
                                              Time::LocalOffset());

    finishedFailStateContainer->SetActive(isWaiting);
    finishedTextContainer->text = finishedLocalizedString;
    if (isWaiting)
      finishedFailStateTimerWidget->SetWaitUntil(SevenStreakSave::nextEventStartDateUTCTime + Time::LocalOffset());
  }

  // The popup with the climb takes over this event's turn among the automatic popups.
  void OnJoinButtonClicked() {
    // The state may have moved on while the popup was open. Without this check a late click would
    // call JoinEvent, which starts again from step 0 whatever the state is.
    if (SevenStreakSave::state != SevenStreakEventState::AvailableForJoining) {
      UI_Close();
      return SevenStreakEventManager::Instance()->OnAutoUIDismissed();
    }
    // The join is saved before the delay begins, so closing the app during it still leaves a
    // joined climb.
    SevenStreakEventManager::Instance()->JoinEvent();
    const auto block = InputBlock::Begin(SevenStreakEventPopupName);
    Signals::Get<RequestLoadingPopup>().Dispatch(SevenStreakEventPopupName);
    TallymetricEventHelper::SendClickEvent(GameScreenNames::SevenStreakInfoPopup, ClickButtonNames::Join);
    // The callback keeps the input block and lifts it as its last step, after the climb popup has
    // been requested, so input stays blocked across the change of popups.
    Engine::Tweens::Call(1.5f, this, [this, block] {
      UI_Close();
      Signals::Get<RequestCloseLoadingPopup>().Dispatch(SevenStreakEventPopupName);
      SevenStreakEventManager::ShowPopup(SevenStreakEventPopupAnimationState::Matching);
      block->Set(false);
    });
  }

  void OnCloseButtonClicked() { Dismiss(ClickButtonNames::ExitButton); }

  // Common exit of the background click and the close and continue buttons, which differ only in
  // the reported name.
  void Dismiss(const char* buttonName) {
    UI_Close();
    SevenStreakEventManager::Instance()->OnAutoUIDismissed();
    TallymetricEventHelper::SendClickEvent(GameScreenNames::SevenStreakInfoPopup, buttonName);
  }

  using Base = AWindowController<SevenStreakEventInfoPopupProperties>;
  BOOST_DESCRIBE_CLASS(SevenStreakEventJoinPopup, (Base),
                       (closeButton, availableSpecificContainer, joinButton, continueButton, availableStateTimerWidget,
                        playButtonContainer, lockedButtonContainer, levelLockedText, levelLocalizedString,
                        finishedFailStateContainer, finishedFailStateTimerWidget, finishedTextContainer,
                        finishedLocalizedString, prizeText),
                       (), ())
};
ENGINE_COMPONENT(SevenStreakEventJoinPopup);

}  // namespace
