/*
 * Fills the shared team event info popup with the team battle's data, which it reads from the
 * manager on each call instead of keeping a copy. Opening it in its default form also marks the
 * battle's tutorial as shown, which changes what the manager's CanShowPlayButton answers
 * afterwards.
 */
#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "events/team_battle/TeamBattleEventManager.h"
#include "events/widgets/ATeamEventInfoPopup.h"
#include "foundation/signals/OnlineEventSignals.h"
#include "sdk/core/save/SaveManager.h"
#include "ui/framework/ScreenRoute.h"

namespace {

// Explains the team battle and what the player needs to take part.
class TeamBattleEventInfoPopup : public ATeamEventInfoPopup {
 protected:
  IBaseEventManager* EventManager() const override { return &Battle(); }
  int UnlockLevel() const override { return Battle().UnlockLevel(); }
  bool HasProgress() const override { return Battle().IndividualProgress() != 0; }
  void ShowEventPopup() const override { Signals::Get<RequestShowTeamBattlePopup>().Dispatch(); }
  const char* ScreenName() const override { return GameScreenNames::TeamBattleInfoPopup; }

  void On_UIOPen() override {
    ATeamEventInfoPopup::On_UIOPen();
    timerWidget->SetWaitUntil(Battle().EventData().endDate);
    // The forms for a missing or too small team stop here: they get the timer, but do not mark the
    // tutorial as shown.
    if (Properties().TeamEventInfoPopupType != TeamEventInfoPopupType::Default) return;
    playButtonContainer->SetActive(Battle().CanShowPlayButton());
    continueButtonContainer->SetActive(!Battle().CanShowPlayButton());
    // Must follow the two button lines. In a started battle CanShowPlayButton turns false with
    // this id, so the first opening would otherwise offer continue instead of play.
    TeamBattleEventSaveData::_tutorialPopupShownEventID = Battle().EventID();
    SaveManager::SaveClassAtFrameEnd<TeamBattleEventSaveData>();
  }

 private:
  static TeamBattleEventManager& Battle() { return *TeamBattleEventManager::Instance(); }

  BOOST_DESCRIBE_CLASS(TeamBattleEventInfoPopup, (ATeamEventInfoPopup), (), (), ())
};
ENGINE_COMPONENT(TeamBattleEventInfoPopup);

const ScreenRoute TeamBattleInfoRoute = ScreenRoute::Open<RequestShowTeamBattleInfoPopup>("TeamBattleEventInfoPopup");

}  // namespace
