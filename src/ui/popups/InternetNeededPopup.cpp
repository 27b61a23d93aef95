/*
 * Tells the player that the game needs a connection, in a basic form and in a form for the endless
 * league. ShowInternetNeededPopup packs the type into properties and dispatches the signal, and
 * the route opens the window. The type then decides the text, the caption of the confirm button
 * and what that button does.
 */
#include "ui/popups/InternetNeededPopup.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/text/Label.h"
#include "engine/text/LocalisedText.h"
#include "foundation/signals/ScreenSignals.h"
#include "ui/framework/AWindowController.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/framework/UIWindow.h"
#include "ui/popups/BasePopupController.h"
#include "ui/popups/HelpDeskContact.h"

namespace {

// Says that an internet connection is needed. For the endless league it also leads to the help desk.
class InternetNeededPopup : public AWindowController<InternetNeededPopupProperties> {
 public:
  Ref<BasePopupController> basePopupController;
  Engine::LocalisedText noInternetBasicLocalizedString, endlessLeagueInternetNeededLocalizedString;
  Ref<Engine::Label> explanationText;
  Engine::LocalisedText closeLocalizedString, supportLocalizedString;

 protected:
  void AddListeners() override {
    basePopupController->ConfirmButtonClicked.Add(this, &InternetNeededPopup::OnConfirmButtonClicked);
    basePopupController->DeclineButtonClicked.Add(this, &UIWindow::UI_Close);
  }

  void OnPropertiesSet() override {
    basePopupController->Show(true, "", false);
    explanationText->text = IsForLeague() ? endlessLeagueInternetNeededLocalizedString : noInternetBasicLocalizedString;
    basePopupController->UpdateConfirmText(IsForLeague() ? supportLocalizedString : closeLocalizedString);
  }

 private:
  // Text, caption and click all ask this one test, so they cannot disagree. Any type but the
  // league one counts as basic.
  bool IsForLeague() const {
    return Properties().internetNeededPopupButtonEnumType ==
           InternetNeededPopupButtonEnumType::EndlessLeagueInternetNeeded;
  }

  // Both forms close. The league form then goes on to the help desk, which is why its button
  // carries the support caption.
  void OnConfirmButtonClicked() {
    UI_Close();
    if (IsForLeague()) ContactHelpDesk("endless-league-connection-check");
  }

  using Base = AWindowController<InternetNeededPopupProperties>;
  BOOST_DESCRIBE_CLASS(InternetNeededPopup, (Base),
                       (basePopupController, noInternetBasicLocalizedString, endlessLeagueInternetNeededLocalizedString,
                        explanationText, closeLocalizedString, supportLocalizedString),
                       (), ())
};
ENGINE_COMPONENT(InternetNeededPopup);

// No function for making properties is given, because the signal already carries them.
const ScreenRoute InternetNeededRoute = ScreenRoute::Open<RequestShowInternetNeededPopup>("InternetNeededPopup");

}  // namespace

void ShowInternetNeededPopup(InternetNeededPopupButtonEnumType type) {
  Signals::Get<RequestShowInternetNeededPopup>().Dispatch(std::make_shared<InternetNeededPopupProperties>(type));
}
