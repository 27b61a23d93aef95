/*
 * Declares a popup that collects a player's name in one of four frames, each with its own input
 * field and message label. A single status tells which step the popup is in, while the submit
 * button, the close button and the saving wheel are shared by the steps. A request brings the
 * settings of a run with it, and the private fields hold the state that lasts between calls. Other
 * code can read the status but has no public way to set it.
 */
#pragma once
#include <string>

#include "engine/canvas/TextField.h"
#include "engine/text/Label.h"
#include "engine/text/LocalisedText.h"
#include "ui/framework/AWindowController.h"
#include "ui/popups/BasePopupController.h"
#include "ui/widgets/controls/ProfileFrame.h"

// One value for each input frame, and None, which a new popup starts with.
enum class UsernamePopupStatus { None, FirstTime, Change, TypeAgain, Confirm };

// Asks for the player's first name, or leads through a change of it: the new name, the same again, and a confirmation.
class UsernamePopup : public AWindowController<> {
 public:
  Ref<BasePopupController> basePopupController;
  Ref<GenericButton> submitButton;
  Ref<Object> closeButtonFrame;
  // Stands unless another value is set for the popup, as the field is public and described below.
  int minimumInputLength = 3;
  Engine::LocalisedText inputLenghtErrorString, profanityErrorString, operationResultSuccessString,
      operationResultFailedString, typeAgainErrorString, alreadyInUseErrorString;
  Color errorWarningFirstColor, errorWarningSecondColor;  // of a hint, and of a complaint about the input

  Ref<Object> firstTimeFrame, changeFrame, typeAgainFrame, confirmFrame;
  Ref<Engine::Label> firstTimeFrameErrorText, changeFrameErrorText, typeAgainFrameErrorText, confirmFrameWarningText;
  Ref<Engine::TextField> firstTimeInputText, changeFrameInputText, typeAgainFrameInputText, confirmFrameInputText;

  Ref<ProfileFrame> profileFrame;  // above the first name
  Engine::LocalisedText firstTimeTitle, changeTitle;
  Ref<Object> savingWheel;

  UsernamePopupStatus Status() const { return _status; }
  void On_BackgroundClickClose() override { Dismiss(); }
  // The result is true whether or not the popup was dismissed, so a caller can't tell from it that
  // the popup is still open.
  bool OnBackKey() override {  // the close button can appear while the popup is open
    if (closeButtonFrame->IsSetActive()) Dismiss();
    return true;
  }

 protected:
  void AddListeners() override;
  void On_UIOPen() override;
  void On_UIClose() override;

 private:
  void OnUsernamePopupRequested(const Action<>& nextAction, bool forceOpen, bool waitBackendResult,
                                bool isActiveCloseButton);
  void SetStatus(UsernamePopupStatus status);
  // It is const and knows no frame, so the caller has to choose the label that shows the message.
  std::string FindProblem(const std::string& name) const;  // the message for it; empty for a good name
  void CheckFirstTimeInput();
  void EnableSubmit(bool isEnabled);
  void OnSubmit();
  void SaveName(const std::string& name);
  void ShowCloseButton(bool isShown);
  void Dismiss();

  Action<> _nextAction;
  bool _waitBackendResult = false;
  bool _isSaving = false;
  UsernamePopupStatus _status = UsernamePopupStatus::None;

  // Lists the public fields by their exact names, so renaming one means changing it here too. A
  // new public field that is left out still compiles, but code that works from the description
  // won't see it. The private state is kept out on purpose of the list: both last groups are
  // empty.
  BOOST_DESCRIBE_CLASS(UsernamePopup, (AWindowController<>),
                       (basePopupController, submitButton, closeButtonFrame, minimumInputLength, inputLenghtErrorString,
                        profanityErrorString, operationResultSuccessString, operationResultFailedString,
                        typeAgainErrorString, alreadyInUseErrorString, errorWarningFirstColor, errorWarningSecondColor,
                        firstTimeFrame, changeFrame, typeAgainFrame, confirmFrame, firstTimeFrameErrorText,
                        changeFrameErrorText, typeAgainFrameErrorText, confirmFrameWarningText, firstTimeInputText,
                        changeFrameInputText, typeAgainFrameInputText, confirmFrameInputText, profileFrame,
                        firstTimeTitle, changeTitle, savingWheel),
                       (), ())
};
