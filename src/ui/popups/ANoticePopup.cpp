/*
 * Turns the confirm and decline events of the shared popup frame into one closing answer, closing
 * the window before the subclass hook runs.
 */
#include "ui/popups/ANoticePopup.h"

void ANoticePopup::AddListeners() {
  basePopupController->ConfirmButtonClicked.Add(this, &ANoticePopup::Confirm);
  basePopupController->DeclineButtonClicked.Add(this, &ANoticePopup::Decline);
}

void ANoticePopup::On_UIOPen() {
  AWindowController::On_UIOPen();
  basePopupController->Show(false, contentString, false);
}

void ANoticePopup::Confirm() {
  UI_Close();
  Confirmed();
}

void ANoticePopup::Decline() {
  UI_Close();
  Declined();
}
