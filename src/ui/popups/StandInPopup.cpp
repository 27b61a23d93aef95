/*
 * Shows one fixed text from the template, and closes on either button. The listeners lead straight
 * to UI_Close, so confirming and declining have the same effect and no result is reported to
 * whoever asked for the screen.
 */
#include "board/effects/camera/BoardCameraSettings.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/text/LocalisedText.h"
#include "ui/framework/AWindowController.h"
#include "ui/framework/UIWindow.h"
#include "ui/popups/BasePopupController.h"

namespace {

// The "coming soon" popup that opens in place of a screen declared with ScreenRoute::StandIn.
class StandInPopup : public AWindowController<> {
 public:
  Ref<BasePopupController> basePopupController;
  Engine::LocalisedText contentString;

 protected:
  void AddListeners() override {
    basePopupController->ConfirmButtonClicked.Add(this, &UIWindow::UI_Close);
    basePopupController->DeclineButtonClicked.Add(this, &UIWindow::UI_Close);
  }

  void On_UIOPen() override {
    // The base opening runs first, then the controller is given the text.
    AWindowController::On_UIOPen();
    basePopupController->Show(false, contentString, false);
  }

 private:
  BOOST_DESCRIBE_CLASS(StandInPopup, (AWindowController<>), (basePopupController, contentString), (), ())
};
ENGINE_COMPONENT(StandInPopup);

}  // namespace
