/*
 * Explains why the player cannot go on, and offers one button that leads either to the update or
 * to the help desk. The message type in the properties decides everything: the text, the caption
 * of the button, the action behind it and whether the window may close. Clicks on the close button
 * and taps on the background meet in OnCloseButtonClicked, which holds the rule that a forced
 * update stays open.
 */
#include "ui/popups/NoNewLevelsYetPopup.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/device/OtherApplications.h"
#include "engine/text/Label.h"
#include "engine/text/LocalisedText.h"
#include "foundation/signals/ScreenSignals.h"
#include "sdk/core/remote_config/RemoteConfigDefinitionClass.h"
#include "social/leaderboards/EndlessLeagueManager.h"
#include "ui/framework/AWindowController.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/popups/BasePopupController.h"
#include "ui/popups/HelpDeskContact.h"

namespace {

const RemoteConfigDefinitionClass<UpdateRemoteSettings> updateSettings;

// Explains why no level can be played, and leads to the update or to the help desk. A forced update cannot be closed.
class NoNewLevelsYetPopup : public AWindowController<NoNewLevelsYetPopupProperties> {
 public:
  Ref<BasePopupController> basePopupController;
  Ref<Engine::Label> contentText, closeButtonInContentText;
  Engine::LocalisedText noInternetLocalizedString, allLevelsAreCompletedUpdateNeededLocalizedString,
      forceUpdateNeededLocalizedString, cannotJoinDueToWaitingForResultsLocalizedString, unknownErrorLocalizedString;
  Engine::LocalisedText supportLocalizedString, updateLocalizedString, whereToUpdateLocalizedString;

  void On_BackgroundClickClose() override { OnCloseButtonClicked(); }

 protected:
  void AddListeners() override {
    // The confirm button of the frame serves as the button inside the content, so its click leads
    // to the update or the support and not just to closing.
    basePopupController->ConfirmButtonClicked.Add(this, &NoNewLevelsYetPopup::OnCloseButtonInContentClicked);
    basePopupController->DeclineButtonClicked.Add(this, &NoNewLevelsYetPopup::OnCloseButtonClicked);
  }

  void OnPropertiesSet() override {
    basePopupController->Show(true, "", false);
    // Hiding the button is only the visible half of the rule. OnCloseButtonClicked checks the type
    // again, because a tap on the background arrives there without the button.
    basePopupController->ChangeCloseButtonActiveState(Type() != ForceUpdate);
    contentText->text = Message();
    closeButtonInContentText->text = AsksForUpdate() ? updateLocalizedString : supportLocalizedString;
  }

  // Runs at every close, whichever message was shown.
  void On_UIClose() override { EndlessLeagueManager::FetchLeaderboardData(8); }

 private:
  using enum NoNewLevelMessageTypes;

  NoNewLevelMessageTypes Type() const { return Properties().MessageType; }
  // Used for both the caption and the click, so that the button does what it says. The two types
  // differ only in text and in whether the window can close.
  bool AsksForUpdate() const { return Type() == AllLevelsAreCompletedShouldUpdate || Type() == ForceUpdate; }

  const Engine::LocalisedText& Message() const {
    switch (Type()) {
      case AllLevelsAreCompletedShouldUpdate: return allLevelsAreCompletedUpdateNeededLocalizedString;
      case ConnectionCheck: return noInternetLocalizedString;
      case CannotJoinDueToWaitingForResults: return cannotJoinDueToWaitingForResultsLocalizedString;
      case ForceUpdate: return forceUpdateNeededLocalizedString;
      // Also catches types added later, which then show the unknown error and count as support
      // cases.
      default: return unknownErrorLocalizedString;
    }
  }

  void OnCloseButtonInContentClicked() {
    if (!AsksForUpdate()) return OnSupportButtonClicked();
    // Closes the popup for an optional update. For a forced one it does nothing, so the player
    // finds the same popup on coming back from the store or page.
    OnCloseButtonClicked();
    const std::string& address = UpdateRemoteSettings::UpdateAddress;
    // An empty address is never opened, since the first test already decides. In that case, and
    // when opening fails, a dialog tells the player where to update.
    if (address.empty() || !Engine::OtherApplications::Current().OpenAddress(address))
      ShowInfoDialog(whereToUpdateLocalizedString.Text());
  }

  void OnSupportButtonClicked() {
    // The tag tells the help desk which message led here. The two update types do not come this
    // way, because the caller has already turned them to the update.
    ContactHelpDesk(Type() == ConnectionCheck                    ? "endless-league-connection-check"
                    : Type() == CannotJoinDueToWaitingForResults ? "endless-league-waiting-for-results"
                                                                 : "endless-league-unknown-error");
  }

  void OnCloseButtonClicked() {
    if (Type() != ForceUpdate) UI_Close();
  }

  using Base = AWindowController<NoNewLevelsYetPopupProperties>;
  BOOST_DESCRIBE_CLASS(NoNewLevelsYetPopup, (Base),
                       (basePopupController, contentText, closeButtonInContentText, noInternetLocalizedString,
                        allLevelsAreCompletedUpdateNeededLocalizedString, forceUpdateNeededLocalizedString,
                        cannotJoinDueToWaitingForResultsLocalizedString, unknownErrorLocalizedString,
                        supportLocalizedString, updateLocalizedString, whereToUpdateLocalizedString),
                       (), ())
};
ENGINE_COMPONENT(NoNewLevelsYetPopup);

// The signal brings no properties, so the route makes them with the fixed type ForceUpdate.
const ScreenRoute ForceUpdateRoute = ScreenRoute::Open<RequestShowForceUpdateNeeded>("NoNewLevelsYetPopup", [] {
  return std::make_shared<NoNewLevelsYetPopupProperties>(NoNewLevelMessageTypes::ForceUpdate);
});

}  // namespace
