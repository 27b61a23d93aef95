/*
 * Connects the options window with the saved settings in both directions. A tap on a switch flips
 * the value in GlobalSaveData, and where something must change at once, the handler applies it.
 * RefreshStates goes the other way and writes the saved values to the switches when the window
 * opens or UpdateOptionsPopup arrives. A switch flips its own state separately from the saved
 * value, so the two agree only because the refresh makes them equal first.
 */
#include "ui/menu/options/MainMenuOptionsPopup.h"

#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "guidance/audio/AudioOptions.h"
#include "guidance/haptics/HapticManager.h"
#include "player/GlobalSaveData.h"
#include "player/PlayerUtils.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/services/AuthenticationsManager.h"
#include "social/leaderboards/EndlessLeagueManager.h"
#include "social/leaderboards/LeaderboardRemoteConfigs.h"
#include "social/network/FacebookConnectionManager.h"
#include "ui/framework/ScreenRoute.h"

ENGINE_COMPONENT(MainMenuOptionsPopup);

namespace {

const ScreenRoute OptionsRoute = ScreenRoute::Open<RequestMenuOptionsPopup>("MainMenuOptionsPopup");

// Tells the login and the invitation where they were started.
constexpr const char* OptionsSource = "menu_options";

void SendOptionsClick(const char* buttonName) {
  TallymetricEventHelper::SendClickEvent(GameScreenNames::Settings, buttonName);
}

}  // namespace

void MainMenuOptionsPopup::AddListeners() {
  ListenToSwitches();
  facebookButton->Clicked.Add(this, [] {
    // Read before the call, because logging in or out can change the answer, and the click must
    // name the action that the player chose.
    const bool isLoggedIn = MarketingSDK::Authentication().IsLoggedIn();
    if (isLoggedIn)
      FacebookConnectionManager::Logout();
    else
      FacebookConnectionManager::Login(OptionsSource);
    SendOptionsClick(isLoggedIn ? ClickButtonNames::FacebookLogout : ClickButtonNames::FacebookLogin);
  });
  linkShareButton->Clicked.Add(this, [] {
    Game::Common::Utils::Invite(OptionsSource);
    SendOptionsClick(ClickButtonNames::InviteFriends);
  });
  supportButton->Clicked.Add(this, [] {
    Signals::Get<RequestShowFeedbackPopup>().Dispatch();
    SendOptionsClick(ClickButtonNames::Support);
  });
  changeUsernameButton->Clicked.Add(this, &MainMenuOptionsPopup::OnChangeUsernameClicked);
  // The normal and the endless look each have a close button, and both do the same.
  for (const Ref<GenericButton>& button : {closeButton, closeButtonEndless})
    button->Clicked.Add(this, [this] {
      UI_Close();
      SendOptionsClick(ClickButtonNames::ExitButton);
    });
  // These signals keep an open window up to date when the login, the name or the theme changes
  // elsewhere.
  Signals::Get<UpdateOptionsPopup>().AddListener(this, &MainMenuOptionsPopup::RefreshStates);
  Signals::Get<UserNameSet>().AddListener(this, &MainMenuOptionsPopup::RefreshUsernameButton);
  Signals::Get<ArrangeUITheme>().AddListener(this, &MainMenuOptionsPopup::ArrangeLook);
}

void MainMenuOptionsPopup::ListenToSwitches() {
  musicButtonOptionsSwitch->OnSwitchClicked.Add(this, [] {
    // The toggle comes first in each of these handlers, so the click that is reported names the
    // new state: turning the music on sends MusicOn.
    GlobalSaveData::ToggleMusic();
    ApplyMusicOption();
    SendOptionsClick(GlobalSaveData::_isMusicEnabled ? ClickButtonNames::MusicOn : ClickButtonNames::MusicOff);
  });
  soundButtonOptionsSwitch->OnSwitchClicked.Add(this, [] {
    GlobalSaveData::ToggleSound();
    ApplySoundOption();
    SendOptionsClick(GlobalSaveData::_isSoundEnabled ? ClickButtonNames::SoundOn : ClickButtonNames::SoundOff);
  });
  vibrationButtonOptionsSwitch->OnSwitchClicked.Add(this, [] {
    GlobalSaveData::ToggleVibration();
    HapticManager::SetEnabled(GlobalSaveData::_isVibrationEnabled);
    // A sample of the vibration, played only when it is turned on. It has to follow SetEnabled, or
    // it would be requested while haptics are still off.
    if (GlobalSaveData::_isVibrationEnabled) HapticManager::PlayEmphasisHaptic(0.2704f, 0.3181f);
    SendOptionsClick(GlobalSaveData::_isVibrationEnabled ? ClickButtonNames::HapticOn : ClickButtonNames::HapticOff);
  });
  // Nothing has to be applied here, as NotificationManager reads the flag when the game next loses
  // the focus.
  notificationButtonOptionsSwitch->OnSwitchClicked.Add(this, &GlobalSaveData::ToggleNotification);
  chatMessagesButtonOptionsSwitch->OnSwitchClicked.Add(this, [] {
    GlobalSaveData::ToggleChatMessages();
    SendOptionsClick(GlobalSaveData::_isChatMessagesEnabled ? ClickButtonNames::ChatMessageOn
                                                            : ClickButtonNames::ChatMessageOff);
  });
  hintButtonOptionsSwitch->OnSwitchClicked.Add(this, [] {
    GlobalSaveData::ToggleHintDisplay();
    SendOptionsClick(GlobalSaveData::_isHintDisplayActive ? ClickButtonNames::HintOn : ClickButtonNames::HintOff);
  });
}

void MainMenuOptionsPopup::On_UIOPen() {
  AWindowController::On_UIOPen();
  RefreshStates();
  // Takes the starting look from the current league state; later changes arrive through
  // ArrangeUITheme.
  ArrangeLook(EndlessLeagueManager::ShouldDisplayEndlessUI);
  // The login button is offered only while the friends leaderboard is active.
  facebookButton->GetObject().SetActive(LeaderboardRemoteConfigs::FriendsLeaderboardActive);
}

// Writes to the switches without animation. SetState does not raise OnSwitchClicked, so a refresh
// cannot toggle the saved values again.
void MainMenuOptionsPopup::RefreshStates() {
  const auto show = [](MainMenuOptionsSwitch& option, const Engine::LocalisedText& title, bool isOn) {
    option.SetTitle(title);
    option.SetState(isOn, false);
  };
  show(*musicButtonOptionsSwitch, musicTitleLocalizedString, GlobalSaveData::_isMusicEnabled);
  show(*soundButtonOptionsSwitch, soundTitleLocalizedString, GlobalSaveData::_isSoundEnabled);
  show(*vibrationButtonOptionsSwitch, vibrationTitleLocalizedString, GlobalSaveData::_isVibrationEnabled);
  show(*notificationButtonOptionsSwitch, notificationTitleLocalizedString, GlobalSaveData::_isNotificationEnabled);
  show(*chatMessagesButtonOptionsSwitch, chatMessagesTitleLocalizedString, GlobalSaveData::_isChatMessagesEnabled);
  show(*hintButtonOptionsSwitch, hintTitleLocalizedString, GlobalSaveData::_isHintDisplayActive);
  const bool isLoggedIn = MarketingSDK::Authentication().IsLoggedIn();
  // The text follows the login state, so it must be refreshed after a login or logout has
  // finished, not just after the tap.
  facebookButtonText->text =
      (isLoggedIn ? facebookConnectedLocalizedString : facebookNotConnectedLocalizedString).Text();
  RefreshUsernameButton();
}

// Changes only the picture. The button still takes taps when the name is fixed, so that
// OnChangeUsernameClicked can explain why.
void MainMenuOptionsPopup::RefreshUsernameButton() {
  changeUsernameButtonImage->sprite =
      GlobalSaveData::CanChangeUsername() ? enabledChangeUsernameButtonSprite : disabledChangeUsernameButtonSprite;
}

// Exactly one of the two tops is active at a time.
void MainMenuOptionsPopup::ArrangeLook(bool shouldDisplayEndlessUI) {
  normalTopGo->SetActive(!shouldDisplayEndlessUI);
  endlessTopGo->SetActive(shouldDisplayEndlessUI);
}

void MainMenuOptionsPopup::OnChangeUsernameClicked() {
  // The request forces the popup open although a name is set, leaves the decision about waiting
  // for the backend to the popup, and shows the close button. Its empty action means that nothing
  // follows the change.
  if (GlobalSaveData::CanChangeUsername())
    Signals::Get<RequestUsernamePopup>().Dispatch({}, true, false, true);
  else
    ShowInfoDialog(canNotChangeUsernameLocalizedString.Text());
  // Reported even if the change was refused.
  SendOptionsClick(ClickButtonNames::ChangeUsername);
}
