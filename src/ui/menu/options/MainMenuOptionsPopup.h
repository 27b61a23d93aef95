/*
 * Declares a window that keeps no setting of its own: what it shows is read from the saved data,
 * the login and the leaderboard state. AddListeners connects its controls and signals, and
 * On_UIOPen brings everything up to date before the player uses it.
 */
#pragma once
#include "engine/text/LocalisedText.h"
#include "ui/framework/AWindowController.h"
#include "ui/menu/options/MainMenuOptionsSwitch.h"

// The options of the main menu: six switches, and the buttons for the social login, invitations, support and the name.
class MainMenuOptionsPopup : public AWindowController<> {
 public:
  // RefreshStates writes each title to the switch of the same name.
  Engine::LocalisedText musicTitleLocalizedString, soundTitleLocalizedString, vibrationTitleLocalizedString,
      notificationTitleLocalizedString, chatMessagesTitleLocalizedString, hintTitleLocalizedString;
  // All six are used without a null check, so each must be bound.
  Ref<MainMenuOptionsSwitch> musicButtonOptionsSwitch, soundButtonOptionsSwitch, vibrationButtonOptionsSwitch,
      notificationButtonOptionsSwitch, chatMessagesButtonOptionsSwitch, hintButtonOptionsSwitch;
  // The two close buttons share one handler.
  Ref<GenericButton> facebookButton, linkShareButton, closeButton, closeButtonEndless, supportButton;
  Ref<Engine::Label> facebookButtonText;
  // Chosen by whether the player is logged in.
  Engine::LocalisedText facebookNotConnectedLocalizedString, facebookConnectedLocalizedString;
  Ref<GenericButton> changeUsernameButton;
  Ref<Engine::Image> changeUsernameButtonImage;
  // Show whether the name can still be changed; the button takes taps in both cases.
  Engine::Sprite enabledChangeUsernameButtonSprite, disabledChangeUsernameButtonSprite;
  // Shown in a dialog when the player taps the button but may not change the name.
  Engine::LocalisedText canNotChangeUsernameLocalizedString;
  // Alternatives for the top of the window, switched by ArrangeLook.
  Ref<Object> normalTopGo, endlessTopGo;

 protected:
  void AddListeners() override;
  void On_UIOPen() override;

 private:
  void ListenToSwitches();
  // Runs at each opening and again for UpdateOptionsPopup.
  void RefreshStates();
  void RefreshUsernameButton();
  void ArrangeLook(bool shouldDisplayEndlessUI);
  void OnChangeUsernameClicked();

  // A new public field must be named here too, or reflection does not see it.
  BOOST_DESCRIBE_CLASS(MainMenuOptionsPopup, (AWindowController<>),
                       (musicTitleLocalizedString, soundTitleLocalizedString, vibrationTitleLocalizedString,
                        notificationTitleLocalizedString, chatMessagesTitleLocalizedString, hintTitleLocalizedString,
                        musicButtonOptionsSwitch, soundButtonOptionsSwitch, vibrationButtonOptionsSwitch,
                        notificationButtonOptionsSwitch, chatMessagesButtonOptionsSwitch, hintButtonOptionsSwitch,
                        facebookButton, linkShareButton, closeButton, closeButtonEndless, supportButton,
                        facebookButtonText, facebookNotConnectedLocalizedString, facebookConnectedLocalizedString,
                        changeUsernameButton, changeUsernameButtonImage, enabledChangeUsernameButtonSprite,
                        disabledChangeUsernameButtonSprite, canNotChangeUsernameLocalizedString, normalTopGo,
                        endlessTopGo),
                       (), ())
};
