#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "events/team_progressive/TeamProgressiveEventManager.h"
#include "events/widgets/ATeamEventInfoPopup.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/OnlineEventSignals.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/menu/pager/MainMenuPages.h"

namespace {

// Explains the event, and leads to it or to the team that the player still needs.
class TeamProgressiveEventInfoPopup : public ATeamEventInfoPopup {
 public:
  Engine::LocalisedText otherTeamString;  // for a player who has collected for the team that he was in before

  void On_BackgroundClickClose() override {
    const bool continues = Manager().IndividualProgress() != 0;
    SendClick(continues ? ClickButtonNames::Continue : ClickButtonNames::ExitButtonBackground);
    UI_Close();
    continues ? Signals::Get<RequestShowTeamProgressiveEventPopup>().Dispatch() : Manager().OnAutoUIDismissed();
  }

 protected:
  int UnlockLevel() const override { return TeamProgressiveEventRemoteConfigs::TeamProgressiveUnlockLevel; }

  void On_UIOPen() override {
    ATeamEventInfoPopup::On_UIOPen();
    ArrangeButtonsForProperties();
    const TeamEventInfoPopupType type = Properties().TeamEventInfoPopupType;
    lockedButtonContainer->SetActive(type == TeamEventInfoPopupType::Foreshadow);
    if (type == TeamEventInfoPopupType::Foreshadow) {
      playButtonContainer->SetActive(false);
      continueButtonContainer->SetActive(false);
      explanationText->text = defaultTypeExplanationLocalizedString;
    }
    if (type != TeamEventInfoPopupType::Default) return timerWidget->SetWaitUntil(Manager().EventData().endDate);
    Manager().GetDataFromBackend(false, {this, &TeamProgressiveEventInfoPopup::ShowEvent});
  }

  void OnContinueButtonClicked() override {
    const bool needsTeam = Properties().TeamEventInfoPopupType != TeamEventInfoPopupType::Default;
    SendClick(needsTeam ? ClickButtonNames::Join : ClickButtonNames::Continue);
    if (needsTeam) Manager().DisableCurrentAutoUISequence();
    UI_Close();
    if (needsTeam)
      Signals::Get<NavigationMenuItemClickedSignal>().Dispatch(MainMenuPages::Team, false);
    else
      Signals::Get<RequestShowTeamProgressiveEventPopup>().Dispatch();
  }

  void OnCloseButtonClicked() override {
    SendClick(ClickButtonNames::ExitButton);
    UI_Close();
    Manager().OnAutoUIDismissed();
  }

 private:
  static TeamProgressiveEventManager& Manager() { return *TeamProgressiveEventManager::Instance(); }
  static void SendClick(const char* button) {
    TallymetricEventHelper::SendClickEvent(GameScreenNames::TeamProgressiveInfoPopup, button);
  }

  // From now on the event opens its own popup.
  void ShowEvent(const TeamProgressiveEventLeaderboardLocalData* view) {
    if (!view) return;
    const bool isKnown =
        std::exchange(TeamProgressiveEventSaveData::_tutorialPopupShownEventID, view->eventID) == view->eventID;
    TeamProgressiveEventSaveData::Save();
    playButtonContainer->SetActive(isKnown);
    continueButtonContainer->SetActive(!isKnown);
    timerWidget->SetWaitUntil(view->endDate);
    if (Manager().EventState() == TeamProgressiveEventState::Started && !Manager().JoinedCurrentEvent())
      explanationText->text = otherTeamString;
  }

  BOOST_DESCRIBE_CLASS(TeamProgressiveEventInfoPopup, (ATeamEventInfoPopup), (otherTeamString), (), ())
};
ENGINE_COMPONENT(TeamProgressiveEventInfoPopup);

const ScreenRoute TeamProgressiveInfoRoute =
    ScreenRoute::Open<RequestShowTeamProgressiveEventInfoPopup>("TeamProgressiveEventInfoPopup");

}  // namespace
