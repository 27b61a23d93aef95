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
    continueButton->Clicked.Add(this, &SevenStreakEventJoinPopup::OnCloseButtonClicked);
    finishedFailStateTimerWidget->OnTimerEnd.Add(this, &SevenStreakEventJoinPopup::OnTimerFinished);
  }

  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    // A wait that is over already must not close the popup before it was seen.
    _timerCall = Engine::Tweens::Call(1, this, [this] { _isTimerEndRegistered = true; });

    const bool isPreview = Properties().SevenStreakEventInfoPopupType == SevenStreakEventInfoPopupType::Foreshadow;
    const bool canJoin = SevenStreakSave::state == SevenStreakEventState::AvailableForJoining;
    const bool isWaiting = SevenStreakSave::state == SevenStreakEventState::FinishedFail;
    playButtonContainer->SetActive(!isPreview);
    lockedButtonContainer->SetActive(isPreview);
    levelLockedText->text =
        Format("{0} {1}", levelLocalizedString.Text(), SevenStreakSettings::SevenStreakEventUnlockLevel);
    prizeText->text = SevenStreakSettings::PrizeText();

    availableSpecificContainer->SetActive(isPreview || canJoin);
    availableStateTimerWidget->GetObject().SetActive(canJoin);
    if (canJoin)
      availableStateTimerWidget->SetWaitUntil(SevenStreakEventManager::GetEndDateTimeForCurrentJointEvent() +
                                              Time::LocalOffset());

    finishedFailStateContainer->SetActive(isWaiting);
    finishedTextContainer->text = finishedLocalizedString;
    if (isWaiting)
      finishedFailStateTimerWidget->SetWaitUntil(SevenStreakSave::nextEventStartDateUTCTime + Time::LocalOffset());
  }

  void On_UIClose() override {
    AWindowController::On_UIClose();
    _timerCall.Kill();
    _isTimerEndRegistered = false;
  }

 private:
  void OnTimerFinished() {
    if (_isTimerEndRegistered) _timerCall = Engine::Tweens::Call(0.1f, this, [this] { UI_Close(); });
  }

  // The popup with the climb takes over this event's turn among the automatic popups.
  void OnJoinButtonClicked() {
    if (SevenStreakSave::state != SevenStreakEventState::AvailableForJoining) {
      UI_Close();
      return SevenStreakEventManager::Instance()->OnAutoUIDismissed();
    }
    SevenStreakEventManager::Instance()->JoinEvent();
    _inputBlock.Set(true);
    Signals::Get<RequestLoadingPopup>().Dispatch(SevenStreakEventPopupName);
    TallymetricEventHelper::SendClickEvent(GameScreenNames::SevenStreakInfoPopup, ClickButtonNames::Join);
    Engine::Tweens::Call(1.5f, this, [this] {
      UI_Close();
      Signals::Get<RequestCloseLoadingPopup>().Dispatch(SevenStreakEventPopupName);
      SevenStreakEventManager::ShowPopup(SevenStreakEventPopupAnimationState::Matching);
      _inputBlock.Set(false);
    });
  }

  void OnCloseButtonClicked() { Dismiss(ClickButtonNames::ExitButton); }

  void Dismiss(const char* buttonName) {
    UI_Close();
    SevenStreakEventManager::Instance()->OnAutoUIDismissed();
    TallymetricEventHelper::SendClickEvent(GameScreenNames::SevenStreakInfoPopup, buttonName);
  }

  InputBlock _inputBlock{SevenStreakEventPopupName};
  Engine::Tween _timerCall;
  bool _isTimerEndRegistered = false;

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
