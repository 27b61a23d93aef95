/*
 * Reports how a login ended and lets the player repeat a failed one. The route turns the arguments
 * of RequestFacebookLoginStatusPopup into properties, and OnPropertiesSet chooses icons, title,
 * message, colour and button from the type and the success flag. Success offers the continue
 * button, which closes, and failure offers the retry button, which closes and logs in again with
 * the same source.
 */
#include <string>

#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "engine/text/Label.h"
#include "engine/text/LocalisedText.h"
#include "foundation/signals/LeaderboardSignals.h"
#include "social/network/FacebookConnectionManager.h"
#include "ui/framework/AWindowController.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/framework/UIWindow.h"
#include "ui/framework/WindowProperties.h"
#include "ui/popups/BasePopupController.h"
#include "ui/widgets/controls/GenericButton.h"

namespace {

// The names of the values reach the player, because EnumName writes them into the message.
// Renaming one changes the shown text.
BOOST_DEFINE_ENUM_CLASS(ConnectionPopupType, Facebook, Apple)

// The result of a login.
class ConnectionStatusInformationPopupProperties : public WindowProperties {
 public:
  ConnectionStatusInformationPopupProperties() = default;
  ConnectionStatusInformationPopupProperties(ConnectionPopupType type, bool success, std::string source,
                                             std::string messageTranslationKey)
      : connectionPopupType(type),
        success(success),
        source(std::move(source)),
        messageTranslationKey(std::move(messageTranslationKey)) {
    // Only this constructor sets the window flags; default-made properties keep those of
    // WindowProperties.
    isPopup = closeOnBackgroundClick = hideOnForegroundLost = true;
  }

  ConnectionPopupType connectionPopupType = {};
  bool success = false;
  std::string source;                 // where the login started
  std::string messageTranslationKey;  // replaces the usual message unless it is empty
};

// Tells whether the login to a social network worked, and offers to try again if not.
class ConnectionStatusInformationPopup : public AWindowController<ConnectionStatusInformationPopupProperties> {
 public:
  Ref<BasePopupController> basePopupController;
  Ref<Object> fbIcon, appleIcon, successIcon, errorIcon;
  Engine::LocalisedText successTitle, errorTitle, connectionSuccessful, connectionFailed;
  Ref<Engine::Label> text;
  Color successColor, errorColor;
  Ref<GenericButton> continueButton, retryButton;

 protected:
  void AddListeners() override {
    basePopupController->DeclineButtonClicked.Add(this, &UIWindow::UI_Close);
    continueButton->Clicked.Add(this, &UIWindow::UI_Close);
    retryButton->Clicked.Add(this, &ConnectionStatusInformationPopup::OnRetryButtonClicked);
  }

  void OnPropertiesSet() override {
    const auto& shown = Properties();
    // Each flag drives a pair of opposites below, so one object of each pair is active and the
    // other is not. Every type but Facebook gets the Apple icon.
    const bool success = shown.success, isFacebook = shown.connectionPopupType == ConnectionPopupType::Facebook;
    basePopupController->Show(true, "", false);
    basePopupController->UpdateTitleText(success ? successTitle : errorTitle);
    fbIcon->SetActive(isFacebook);
    appleIcon->SetActive(!isFacebook);
    successIcon->SetActive(success);
    errorIcon->SetActive(!success);
    continueButton->GetObject().SetActive(success);
    retryButton->GetObject().SetActive(!success);
    // A copy, so that replacing the term below leaves the bound field as it was for the next
    // showing.
    Engine::LocalisedText message = success ? connectionSuccessful : connectionFailed;
    if (!shown.messageTranslationKey.empty()) message.term = shown.messageTranslationKey;
    // A replaced term goes through this step too, so a custom message may also hold the mark. With
    // type Facebook, "{[CONNECTION_TYPE]} is ready" becomes "Facebook is ready".
    text->text = Engine::Replace(message.Text(), "{[CONNECTION_TYPE]}", Engine::EnumName(shown.connectionPopupType));
    text->color = success ? successColor : errorColor;
  }

 private:
  void OnRetryButtonClicked() {
    // A retry exists for Facebook alone. With another type the click ends here and the popup stays
    // open.
    if (Properties().connectionPopupType != ConnectionPopupType::Facebook) return;
    // Copied before the close, so that the login does not depend on the properties of a window
    // that is already closed.
    const std::string source = Properties().source;
    UI_Close();
    FacebookConnectionManager::Login(source);
  }

  using Base = AWindowController<ConnectionStatusInformationPopupProperties>;
  BOOST_DESCRIBE_CLASS(ConnectionStatusInformationPopup, (Base),
                       (basePopupController, fbIcon, appleIcon, successIcon, errorIcon, successTitle, errorTitle,
                        connectionSuccessful, connectionFailed, text, successColor, errorColor, continueButton,
                        retryButton),
                       (), ())
};
ENGINE_COMPONENT(ConnectionStatusInformationPopup);

// The signal carries no type, so popups opened by this route always have the type Facebook.
const ScreenRoute LoginStatusRoute = ScreenRoute::Open<RequestFacebookLoginStatusPopup>(
    "ConnectionStatusInformationPopup", [](bool success, const std::string& source, const std::string& messageKey) {
      return std::make_shared<ConnectionStatusInformationPopupProperties>(ConnectionPopupType::Facebook, success,
                                                                          source, messageKey);
    });

}  // namespace
