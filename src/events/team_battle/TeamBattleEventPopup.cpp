/*
 * Shows the two rankings of the team battle in tabs and lets the player claim a waiting reward.
 * AddListeners wires the buttons and selects the first tab; On_UIOPen then draws the data at hand
 * and asks the manager for current data, which comes back to Arrange. Opening, changing the tab
 * and a change of state all lead to Arrange, so it has to give the same view however often it
 * runs. The data stays with the manager, which also decides whether the current or the previous
 * battle is shown.
 */
#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "events/team_battle/TeamBattleEventManager.h"
#include "events/team_battle/TeamBattleEventUtils.h"
#include "events/team_battle/TeamBattlePanelGrid.h"
#include "events/widgets/ATeamEventInfoPopup.h"
#include "foundation/signals/OnlineEventSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "sdk/core/util/TimeManager.h"
#include "social/teams/TeamManager.h"
#include "ui/framework/ScreenRoute.h"

namespace {

// Ranks the teams of the battle and the members of the player's team. When a reward waits, it is claimed here.
class TeamBattleEventPopup : public AWindowController<> {
 public:
  Ref<TeamBattlePanelGrid> teamBattlePanelGrid, teamMyTeamPanelGrid;
  Ref<Object> grids;  // holds both
  Ref<GenericButton> battleButton, myTeamButton;
  Ref<Object> battleButtonSelected, myTeamButtonSelected;
  Ref<Object> claimStateGo;  // below the grids, which make room for it
  Ref<GenericButton> claimButton, closeButton, infoButton;
  Ref<TimerWidget> timerWidget;
  Ref<Object> finishedPlate, otherTeamPlate;  // in place of the timer
  Engine::LocalisedText errorString;

 protected:
  void AddListeners() override {
    // Read before Arrange can move the grids, because Arrange reckons from this value each time.
    _gridsBottom = grids->GetRect().Bottom();
    closeButton->Clicked.Add(this, [this] { Close(ClickButtonNames::ExitButton); });
    claimButton->Clicked.Add(this, &TeamBattleEventPopup::Claim);
    infoButton->Clicked.Add(this, &TeamBattleEventPopup::ShowInfo);
    battleButton->Clicked.Add(this, [this] { ShowTab(TeamBattlePanelGridType::Teams); });
    myTeamButton->Clicked.Add(this, [this] { ShowTab(TeamBattlePanelGridType::MyTeam); });
    timerWidget->OnTimerEnd.Add(this, [] { Battle().RequireUpdate(); });
    Signals::Get<TeamBattleEventStateUpdated>().AddListener(this, &TeamBattleEventPopup::OnStateUpdated);
    ShowTab(TeamBattlePanelGridType::Teams);
  }

  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    TeamManager::ReadTeamIfUnknown();
    // Draws what is already there, so that the player sees something before the answer arrives.
    // The lists are scrolled after this has filled them.
    Arrange(Battle().EventData());
    teamBattlePanelGrid->rankingList->ScrollToTop();
    teamMyTeamPanelGrid->rankingList->ScrollToTop();
    Battle().GetDataFromBackend(false, {this, &TeamBattleEventPopup::Arrange});
  }

  void On_BackgroundClickClose() override { Close(ClickButtonNames::ExitButtonBackground); }

 private:
  static TeamBattleEventManager& Battle() { return *TeamBattleEventManager::Instance(); }
  static void SendClick(const char* button) {
    TallymetricEventHelper::SendClickEvent(GameScreenNames::TeamBattlePopup, button);
  }

  void Arrange(const TeamBattleEventLocalData& data) {
    if (data.eventID.empty()) return;
    const bool hasReward = Battle().HasReward(), previous = Battle().HasRewardFromPreviousEvent();
    // A reward is offered only beside both rankings of its battle. If either list is empty, the
    // view stays as it was until a later call brings them.
    if (hasReward && (TeamBattleEventUtils::MembersOf(data, previous).empty() ||
                      TeamBattleEventUtils::GroupOf(data, previous).empty()))
      return;
    closeButton->GetObject().SetActive(!hasReward);
    infoButton->GetObject().SetActive(!hasReward);
    claimStateGo->SetActive(hasReward);
    // Reckons from the stored position and not from the present one, so repeated calls do not add
    // up: with a claim area 200 high, the bottom is _gridsBottom + 192 each time.
    grids->GetRect().SetBottom(_gridsBottom + (hasReward ? claimStateGo->GetRect().Height() - 8 : 0));
    // The other one is filled when its tab opens, because hidden rows have no positions yet.
    for (const Ref<TeamBattlePanelGrid>& grid : {teamBattlePanelGrid, teamMyTeamPanelGrid})
      if (grid->GetObject().IsActive()) grid->ArrangeUI(data);

    // A waiting reward keeps the timer off even if endDate still lies ahead.
    const bool isRunning = !hasReward && data.endDate > TimeManager::GetSystemTime();
    timerWidget->GetObject().SetActive(isRunning);
    // For a player who has left the team, the rest of the battle is over.
    const bool hasOtherTeam = !hasReward && Battle().PlayerRank() >= 1 && Battle().TeamRank() == 0;
    // Exactly one of the timer and the two plates is active. A waiting reward makes both
    // conditions false and so leads to finishedPlate.
    otherTeamPlate->SetActive(!isRunning && hasOtherTeam);
    finishedPlate->SetActive(!isRunning && !hasOtherTeam);
    if (isRunning) timerWidget->SetWaitUntil(data.endDate);
    // Comes after the early returns, so a result counts as seen only once it has been laid out.
    if (Battle().EventState() == TeamBattleEventState::Ended) Battle().MarkResultAsSeen();
  }

  // The grids are switched before Arrange is called, because it fills only the active one. While
  // the popup is not visible, only the tabs change, and On_UIOPen does the filling.
  void ShowTab(TeamBattlePanelGridType type) {
    const bool isTeams = type == TeamBattlePanelGridType::Teams;
    teamBattlePanelGrid->GetObject().SetActive(isTeams);
    battleButtonSelected->SetActive(isTeams);
    teamMyTeamPanelGrid->GetObject().SetActive(!isTeams);
    myTeamButtonSelected->SetActive(!isTeams);
    if (IsVisible()) Arrange(Battle().EventData());
    SendClick(isTeams ? ClickButtonNames::BattleTab : ClickButtonNames::MyTeamTab);
  }

  void OnStateUpdated(TeamBattleEventState state) {
    if (!IsVisible()) return;
    using enum TeamBattleEventState;
    // These states have no ranking, so the popup closes. In the others, Ended among them, it is
    // drawn again in place.
    const bool hasNothingToShow =
        state == Unavailable || state == NotStarted || state == HasNoTeam || state == NotEnoughMember;
    if (!hasNothingToShow) return Arrange(Battle().EventData());
    UI_Close();
    Battle().OnAutoUIDismissed();
  }

  // Tells the manager that the popup is gone. ShowInfo does not, since another popup takes over,
  // and Claim settles the sequence by itself.
  void Close(const char* clickedButton) {
    UI_Close();
    Battle().OnAutoUIDismissed();
    SendClick(clickedButton);
  }

  void ShowInfo() {
    UI_Close();
    Signals::Get<RequestShowTeamBattleInfoPopup>().Dispatch(std::make_shared<TeamEventInfoPopupProperties>());
    SendClick(ClickButtonNames::Information);
  }

  void Claim() {
    // Stays disabled until the answer, so that a second tap cannot start another claim. Either
    // answer enables it again and closes the popup; a failure also shows the error and stops the
    // current automatic sequence.
    claimButton->interactable = false;
    Battle().ClaimRewards({this, [this](bool isClaimed) {
                             claimButton->interactable = true;
                             if (isClaimed) {
                               Battle().HasAutoUIAnimationMenuRewardSequence = true;
                             } else {
                               Battle().DisableCurrentAutoUISequence();
                               ShowInfoDialog(errorString);
                             }
                             UI_Close();
                           }});
    SendClick(ClickButtonNames::Claim);
  }

  float _gridsBottom = 0;  // while no reward waits
  BOOST_DESCRIBE_CLASS(TeamBattleEventPopup, (AWindowController<>),
                       (teamBattlePanelGrid, teamMyTeamPanelGrid, grids, battleButton, myTeamButton,
                        battleButtonSelected, myTeamButtonSelected, claimStateGo, claimButton, closeButton, infoButton,
                        timerWidget, finishedPlate, otherTeamPlate, errorString),
                       (), ())
};
ENGINE_COMPONENT(TeamBattleEventPopup);

const ScreenRoute TeamBattleRoute = ScreenRoute::Open<RequestShowTeamBattlePopup>("TeamBattleEventPopup");

}  // namespace
