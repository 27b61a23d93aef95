/*
 * Leads the player through choosing a first name or changing it. A request stores what should
 * follow and opens the screen, and On_UIOPen picks the first step. OnSubmit then moves on: a first
 * name is saved directly, while a change goes from Change through TypeAgain to Confirm before
 * SaveName. The text fields of the earlier steps keep their contents and carry the name along.
 * While the result is awaited, _isSaving blocks the submit button, and the callback reports the
 * outcome, continues with the stored action and closes the popup.
 */
#include "ui/menu/options/UsernamePopup.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/text/Characters.h"
#include "events/framework/EventSystemController.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/profiles/BotName.h"
#include "foundation/profiles/ProfanityChecker.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "player/GlobalSaveData.h"
#include "player/PlayerUtils.h"
#include "sdk/backend/BackendServers.h"
#include "sdk/core/MarketingSDK.h"

ENGINE_COMPONENT(UsernamePopup);

namespace {

constexpr float DisabledSubmitAlpha = 0.45f;

}  // namespace

void UsernamePopup::AddListeners() {
  submitButton->Clicked.Add(this, &UsernamePopup::OnSubmit);
  firstTimeInputText->Changed.Add(this, &UsernamePopup::CheckFirstTimeInput);
  basePopupController->DeclineButtonClicked.Add(this, &UsernamePopup::Dismiss);
  Signals::Get<RequestUsernamePopup>().AddListener(this, &UsernamePopup::OnUsernamePopupRequested);
  // Confirm only displays the name. What is saved comes from the field of the step before, so an
  // edit here would have no effect.
  confirmFrameInputText->isReadOnly = true;
}

void UsernamePopup::OnUsernamePopupRequested(const Action<>& nextAction, bool forceOpen, bool waitBackendResult,
                                             bool isActiveCloseButton) {
  _nextAction = nextAction;
  // A server may refuse the name. Without a connection, a first name is sent later, but the only change has to wait.
  _waitBackendResult = waitBackendResult || (!BackendServers::All().empty() &&
                                             (GlobalSaveData::_usernameSet || MarketingSDK::IsConnectedToInternet()));
  // With a name already set and no force, the caller's action runs at once and no screen opens.
  if (!forceOpen && GlobalSaveData::_usernameSet) return nextAction();
  ShowCloseButton(isActiveCloseButton);
  Signals::Get<UIManagerRequestOpenScreen>().Dispatch(ScreenId());
}

// Covers both ways out together, since a tap on the background would otherwise still close a popup
// without a close button.
void UsernamePopup::ShowCloseButton(bool isShown) {
  properties.closeOnBackgroundClick = isShown;
  closeButtonFrame->SetActive(isShown);
}

void UsernamePopup::On_UIOPen() {
  AWindowController::On_UIOPen();
  basePopupController->Show(true, "", false);
  // Chosen at each opening, so a popup that was left halfway starts again at its first step.
  SetStatus(GlobalSaveData::_usernameSet ? UsernamePopupStatus::Change : UsernamePopupStatus::FirstTime);
  // Typing a name must not trigger shortcuts. On_UIClose allows them again.
  GameStatus::SetIsKeyboardShortcutAllowed(false);
}

void UsernamePopup::On_UIClose() { GameStatus::SetIsKeyboardShortcutAllowed(true); }

void UsernamePopup::SetStatus(UsernamePopupStatus status) {
  using enum UsernamePopupStatus;
  _status = status;
  basePopupController->UpdateTitleText(status == FirstTime ? firstTimeTitle : changeTitle);
  firstTimeFrame->SetActive(status == FirstTime);
  changeFrame->SetActive(status == Change);
  typeAgainFrame->SetActive(status == TypeAgain);
  confirmFrame->SetActive(status == Confirm);
  for (const auto& text :
       {firstTimeFrameErrorText, changeFrameErrorText, typeAgainFrameErrorText, confirmFrameWarningText})
    text->color = errorWarningFirstColor;
  // Must come before the switch, because CheckFirstTimeInput may disable the button again.
  EnableSubmit(true);
  switch (status) {
    case FirstTime:
      // The suggested name is checked like a typed one, so the profile, the error text and the
      // button match it from the start.
      firstTimeInputText->SetText(Game::Common::Utils::GetBotName());
      firstTimeInputText->isSuggestion = true;
      return CheckFirstTimeInput();
    case Change: return changeFrameInputText->SetText(GlobalSaveData::Username());
    case TypeAgain: return typeAgainFrameInputText->SetText("");
    case Confirm: return confirmFrameInputText->SetText(typeAgainFrameInputText->Text());
    case None: return;
  }
}

// Returns an empty text if the name is acceptable. Profanity is reported before length. With a
// minimum of 3, "  ab " counts as 2 and is refused.
std::string UsernamePopup::FindProblem(const std::string& name) const {
  if (ProfanityChecker::ContainsProfanity(name)) return profanityErrorString.Text();
  // Spaces at the ends do not count, or a name could be blank.
  if (Engine::CountUnits(Engine::Trim(name)) >= minimumInputLength) return {};
  return Engine::Replace(inputLenghtErrorString.Text(), "{[minimumInputLength]}", Engine::ToText(minimumInputLength));
}

// Runs at each change of the text. In this step the problem is shown beside the field and blocks
// the button, while a changed name is checked only on submit and answered with a dialog.
void UsernamePopup::CheckFirstTimeInput() {
  const std::string problem = FindProblem(firstTimeInputText->Text());
  profileFrame->UpdateName(firstTimeInputText->Text());
  firstTimeFrameErrorText->text = problem;
  firstTimeFrameErrorText->color = errorWarningSecondColor;
  firstTimeFrameErrorText->GetObject().SetActive(!problem.empty());
  EnableSubmit(problem.empty());
}

void UsernamePopup::EnableSubmit(bool isEnabled) {
  // Saving outweighs the argument, so typing during a request cannot enable the button again.
  submitButton->interactable = isEnabled && !_isSaving;
  submitButton->GetObject().Get<Engine::CanvasGroup>()->alpha = submitButton->interactable ? 1 : DisabledSubmitAlpha;
  savingWheel->SetActive(_isSaving);
}

void UsernamePopup::OnSubmit() {
  using enum UsernamePopupStatus;
  // Trimmed just as FindProblem counts, so spaces at the ends are neither compared nor saved.
  const auto nameIn = [](const Engine::TextField& field) { return std::string(Engine::Trim(field.Text())); };
  const std::string newName = nameIn(*changeFrameInputText), typedAgain = nameIn(*typeAgainFrameInputText);
  switch (_status) {
    case FirstTime: return SaveName(nameIn(*firstTimeInputText));
    case Change:
      if (const std::string problem = FindProblem(newName); !problem.empty()) return ShowInfoDialog(problem);
      // Compared with the current name before the second typing, so the player does not go through
      // all the steps for no change.
      return newName == GlobalSaveData::Username() ? ShowInfoDialog(alreadyInUseErrorString) : SetStatus(TypeAgain);
    case TypeAgain: return typedAgain == newName ? SetStatus(Confirm) : ShowInfoDialog(typeAgainErrorString);
    case Confirm: return SaveName(typedAgain);
    case None: return;
  }
}

void UsernamePopup::SaveName(const std::string& name) {
  // A second tap while the backend is being asked would count as a rename and use up the player's only one.
  if (std::exchange(_isSaving, true)) return;
  EnableSubmit(false);
  // The name is captured by value, because the result may arrive after SaveName has returned.
  const auto onResult = [this, name](bool success, bool isBadWord) {
    // Must be cleared before the next line, as EnableSubmit would otherwise keep the button off.
    _isSaving = false;
    // The first name can be edited during the request, so the present text is checked again
    // instead of just enabling the button.
    _status == UsernamePopupStatus::FirstTime ? CheckFirstTimeInput() : EnableSubmit(true);
    if (!success) {
      ShowInfoDialog(isBadWord ? profanityErrorString : operationResultFailedString);
      if (!isBadWord) ShowCloseButton(true);  // without a network, the player could not go on
      // A refused change starts over with the current name, since confirming the same text again
      // would not help with a bad word.
      if (_status == UsernamePopupStatus::Confirm) SetStatus(UsernamePopupStatus::Change);
      return;
    }
    const Action<> nextAction = _nextAction;                        // it may request this popup again
    if (!nextAction) ShowInfoDialog(operationResultSuccessString);  // it would cover the next page
    nextAction();
    Signals::Get<UserNameSet>().Dispatch(name);
    UI_Close();
  };
  Game::Common::Utils::SetUsername(name, _waitBackendResult, {this, onResult});
}

// Does not stop a save that is under way. If that succeeds later, the stored action is gone and
// the success dialog appears instead.
void UsernamePopup::Dismiss() {
  UI_Close();
  _nextAction = {};  // a name that the backend still checks must not lead on, for example into a team
  // The rush event may have asked for the name during its turn in the automatic popup sequence.
  EventSystemController::DismissAndRequestNewAutoPop(EventSystemController::Find(ManagerIdentifierName::RushEvent));
}
