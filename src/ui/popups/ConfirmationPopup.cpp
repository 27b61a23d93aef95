/*
 * Shows a question with a title and sends the answer back through one of three callbacks. The
 * route opens the window on RequestShowConfirmationPopup, and OnPropertiesSet fills the shared
 * frame. The yes, no and close buttons and a tap on the background all pass through Answer.
 */
#include "ui/popups/ConfirmationPopup.h"

#include "engine/assets/RegisterComponent.h"
#include "foundation/signals/ScreenSignals.h"
#include "ui/framework/AWindowController.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/popups/BasePopupController.h"

namespace {

// Asks a yes/no question.
class ConfirmationPopup : public AWindowController<ConfirmationPopupProperties> {
 public:
  Ref<BasePopupController> basePopupController;

  void On_BackgroundClickClose() override { Answer(Properties().closeActionCallBack); }

 protected:
  void AddListeners() override {
    basePopupController->YesButtonClicked.Add(this, [this] { Answer(Properties().yesActionCallBack); });
    basePopupController->NoButtonClicked.Add(this, [this] { Answer(Properties().noActionCallBack); });
    basePopupController->DeclineButtonClicked.Add(this, [this] { Answer(Properties().closeActionCallBack); });
  }

  void OnPropertiesSet() override {
    basePopupController->Show(true, Properties().explanationText, false);
    basePopupController->ShowTwoOption();
    basePopupController->UpdateTitleText(Properties().title);
  }

 private:
  // By value: the callback may ask another question, which replaces the properties.
  void Answer(Action<> callback) {
    // Closing comes first, since the callback may open this popup again, and a later UI_Close
    // would then close the new question.
    UI_Close();
    callback();
  }

  using Base = AWindowController<ConfirmationPopupProperties>;
  BOOST_DESCRIBE_CLASS(ConfirmationPopup, (Base), (basePopupController), (), ())
};
ENGINE_COMPONENT(ConfirmationPopup);

const ScreenRoute ConfirmationRoute = ScreenRoute::Open<RequestShowConfirmationPopup>("ConfirmationPopup");

}  // namespace
