/*
 * Fills in the team event popup for this event and records that the player has been told about it.
 * The default kind asks the manager for the data and sets its buttons when they arrive, while
 * other kinds only show the end date that the manager already holds. The event ID saved here later
 * leads the manager's automatic popup straight to the event.
 */
#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "events/team_progressive/TeamProgressiveEventManager.h"
#include "events/widgets/ATeamEventInfoPopup.h"
#include "foundation/signals/OnlineEventSignals.h"
#include "ui/framework/ScreenRoute.h"

namespace {

// Explains the event, and leads to it or to the team that the player still needs.
class TeamProgressiveEventInfoPopup : public ATeamEventInfoPopup {
 public:
  Engine::LocalisedText otherTeamString;  // for a player who has collected for the team that he was in before

 protected:
  IBaseEventManager* EventManager() const override { return &Manager(); }
  int UnlockLevel() const override { return TeamProgressiveEventRemoteConfigs::TeamProgressiveUnlockLevel; }
  bool HasProgress() const override { return Manager().IndividualProgress() != 0; }
  void ShowEventPopup() const override { Signals::Get<RequestShowTeamProgressiveEventPopup>().Dispatch(); }
  const char* ScreenName() const override { return GameScreenNames::TeamProgressiveInfoPopup; }

  void On_UIOPen() override {
    ATeamEventInfoPopup::On_UIOPen();
    if (Properties().TeamEventInfoPopupType != TeamEventInfoPopupType::Default)
      return timerWidget->SetWaitUntil(Manager().EventData().endDate);
    // The fetch is not forced, so with recent data ShowEvent may run before this call returns.
    Manager().GetDataFromBackend(false, {this, &TeamProgressiveEventInfoPopup::ShowEvent});
  }

 private:
  static TeamProgressiveEventManager& Manager() { return *TeamProgressiveEventManager::Instance(); }

  // From now on the event opens its own popup.
  void ShowEvent(const TeamProgressiveEventLeaderboardLocalData* view) {
    // Without data the event is not marked as explained, and the popup keeps the look it opened
    // with.
    if (!view) return;
    // The exchange stores the new ID and returns the old one. The first time for an event they
    // differ and the continue button shows; after that it is the play button.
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
