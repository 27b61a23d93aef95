/*
 * Runs the card of one team. OnShown takes the team from the properties, places the card among the
 * layers and sizes its lists, and then UpdateView draws texts, buttons and lists. A refresh signal
 * or a switch between the lists ends in UpdateView again. The buttons depend on the viewer's
 * relation to the team, and the choice of list depends on the buttons. The count of open popups
 * decides both where the card lies and whether the back key closes it.
 */
#include "social/teams/ui/TeamInfoPanel.h"

#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/input/Touches.h"
#include "engine/text/Characters.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "foundation/signals/TeamSignals.h"
#include "player/GlobalSaveData.h"
#include "social/leaderboards/EndlessLeagueManager.h"
#include "social/teams/TeamManager.h"
#include "social/teams/TeamRemoteSettings.h"
#include "social/teams/TeamSaveData.h"
#include "ui/framework/UIFrame.h"
#include "ui/framework/UIFrameHelper.h"
#include "ui/popups/ConfirmationPopup.h"

ENGINE_COMPONENT(TeamInfoPanel);

namespace {

using MemberItems = std::vector<std::shared_ptr<TeamInfoPanelOptimizedScrollViewItemData>>;

void SendCardClick(const char* button) { TallymetricEventHelper::SendClickEvent(GameScreenNames::TeamInfo, button); }

Object& HolderOf(const Ref<GenericButton>& button) { return *button->GetObject().Parent(); }

}  // namespace

void TeamInfoPanel::OnCreated() {
  Signals::Get<ActivePopupCountChanged>().AddListener(this, [this](int count) {
    // Kept up to date while the card is hidden too, because OnShown takes this count as the start
    // of _popupsBelow.
    _popups = count;
    if (GetObject().IsActive()) ArrangeLayer();
  });
  Signals::Get<TeamRefreshPanelRequested>().AddListener(this, [this] {
    if (TeamManager::MyPlayerTeamData()) UpdateView();
  });
  for (const auto& button : {closeButton, endlessCloseButton})
    button->Clicked.Add(this, [this] {
      Hide();
      SendCardClick(ClickButtonNames::ExitButton);
    });
  for (const auto& button : {editButton, closedTeamEditButton})
    button->Clicked.Add(this, [this] {
      Signals::Get<RequestShowTeamEditPopup>().Dispatch(_teamData);
      SendCardClick(ClickButtonNames::EditButton);
    });
  for (const auto& button : {leaveButton, closedTeamLeaveButton})
    button->Clicked.Add(this, &TeamInfoPanel::AskForLeaving);
  closedTeamRequestsUserSwitchButton->Clicked.Add(this, &TeamInfoPanel::SwitchList);
  pendingButton->Clicked.Add(this, [this] { ShowInfoDialog(teamRequestAlreadySentWarningLocalizedString); });
  joinButton->Clicked.Add(this, &TeamInfoPanel::Join);
}

// The back key closes the card, unless a popup has opened above it.
void TeamInfoPanel::OnFrame() {
  Engine::Touches& touches = Engine::Touches::Current();
  // A card opened over one popup has _popupsBelow at 1, so it still answers the key with that
  // popup open, but not once a second one makes the count 2.
  if (!touches.WasPressed(Engine::Key::Back) || _popups > _popupsBelow || !UIFrameHelper::CanUserGiveInput()) return;
  touches.Spend(Engine::Key::Back);
  Hide();
}

// The card lies above the screens that it was opened from, but below the tabs of the main menu and below popups that
// open later.
void TeamInfoPanel::ArrangeLayer() {
  const UIFrame& frame = *UIFrameHelper::UIFrame;
  Object& container = *Properties->Parent();
  if (container.Parent() != frame.panelLayer->Parent()) return;  // a container of one screen
  // When a popup below the card closes, the base must fall too, or the next popup would pass for
  // an old one. If the count goes from 2 to 1, a new popup makes it 2 again, which is now above
  // the base.
  _popupsBelow = std::min(_popupsBelow, _popups);
  container.SetFirstSibling();  // which moves all layers up by one
  // All open popups were there before the card, so it goes over their layer. A later popup makes
  // the counts differ, and the card then takes its place by the windows or panels below.
  if (_popups > 0 && _popups == _popupsBelow) return container.SetSiblingIndex(frame.popupLayer->SiblingIndex());
  bool hasWindow = false;
  for (int i = 0; i < frame.windowLayer->ChildCount(); ++i) hasWindow |= frame.windowLayer->Child(i).IsSetActive();
  // The - 1 allows for the container itself, which stands first and frees that place when it
  // moves. With the panel layer at 2 and the window layer at 3, the target is 1, just under the
  // panels, or 3 with an open window, just over the windows.
  container.SetSiblingIndex((hasWindow ? frame.windowLayer->SiblingIndex() + 1 : frame.panelLayer->SiblingIndex()) - 1);
}

void TeamInfoPanel::OnShown() {
  _teamData = Properties->TeamData;
  _popupsBelow = _popups;
  ArrangeLayer();
  // The lists take up the difference in panel height: a panel of 2100 adds 180 to the chosen
  // height, and one shorter than 1920 reduces it.
  const auto height = [this](Vec2 heights) {  // which are those on a screen of the usual shape
    constexpr float UsualHeight = 1920;
    return (Properties->IsFullScrollViews ? heights.y : heights.x) + PanelRect().Height() - UsualHeight;
  };
  teamPlayerUIItemScrollRect->UpdateScrollHeight(height(usersScrollHeights));
  teamWaitingRequestUIItemScrollRect->UpdateScrollHeight(height(requestsScrollHeights));
  const bool isInLeague = EndlessLeagueManager::ShouldDisplayEndlessUI, hasTop = Properties->ShouldShowTopPanel;
  topPanel->SetActive(hasTop && !isInLeague);
  endlessTopPanel->SetActive(hasTop && isInLeague);
  closeButtonCanvas->SetOverridesSorting(!hasTop);
  endlessCloseButtonCanvas->SetOverridesSorting(!hasTop);
  UpdateView();
}

void TeamInfoPanel::OnHidden() { Signals::Get<TeamInfoClosedSignal>().Dispatch(); }

// Compares pointers, not team ids, so a second object for the same team does not count as the
// player's own.
bool TeamInfoPanel::IsMyTeam() const { return _teamData && _teamData == TeamManager::MyPlayerTeamData(); }

// ShowButtons must run before ShowLists, which reads whether the switch button is showing. Until
// the card has been given a team, a refresh does nothing.
void TeamInfoPanel::UpdateView() {
  if (!_teamData) return;
  ShowTexts();
  ShowButtons();
  ShowLists();
  teamPlayerUIItemScrollRect->SetVerticalPosition(1);
  teamWaitingRequestUIItemScrollRect->SetVerticalPosition(1);
}

void TeamInfoPanel::ShowTexts() {
  const TeamData& team = *_teamData;
  TeamManager::ShowTeamLogo(*teamLogoImage, team.teamLogoSpriteIndex);
  teamNameText->text = team.teamName;
  teamDescriptionText->text = Engine::CutToUnits(team.teamDescription, teamDescriptionMaxCharacter);
  teamCapacityText->text = Format("{0}/{1}", team.capacity, team.maxCapacity);
  teamScoreText->text = Engine::ToText(team.teamScore);
  teamMinLevelText->text = Engine::ToText(team.minLevel);
  teamWeeklyHelpCountText->text = Engine::ToText(team.weeklyHelpCount);
  // A player who was removed from an open team sees the removal text in place of the type, in the
  // closed colour.
  const bool isOpenToPlayer = team.isOpen && !team.HasRemovedMyUser();
  teamTypeText->text = team.isOpen ? teamTypeOpenLocalizedString : teamTypeClosedLocalizedString;
  if (team.HasRemovedMyUser()) teamTypeText->text = TeamManager::DescribeRemoval(team.teamName);
  teamTypeText->color = isOpenToPlayer ? typeOpenTextColor : typeClosedTextColor;
}

// Hides all the buttons and then shows one set. A viewer without a team gets the pending or the
// join button, and a member of another team gets none. In their own team, Basic members and those
// whose data is not found can only leave. Other roles can also edit, and in a closed team they get
// the switch to the requests.
void TeamInfoPanel::ShowButtons() {
  for (const auto& button : {editButton, leaveButton, pendingButton, joinButton, closedTeamEditButton,
                             closedTeamLeaveButton, closedTeamRequestsUserSwitchButton})
    HolderOf(button).SetActive(false);
  const bool isInLeague = EndlessLeagueManager::ShouldDisplayEndlessUI;
  closeButtonParentGo->SetActive(!isInLeague);
  endlessCloseButtonParentGo->SetActive(isInLeague);

  const auto show = [](const auto&... buttons) { (HolderOf(buttons).SetActive(true), ...); };
  if (!TeamManager::MyPlayerTeamData())
    return show(_teamData->IsMyUserAwaitingInThisTeam() ? pendingButton : joinButton);
  if (!IsMyTeam()) return;
  const auto me = TeamManager::GetMyTeamPlayerData();
  if (!me || me->playerRole == TeamPlayerRole::Basic) return show(leaveButton);
  if (_teamData->isOpen) return show(editButton, leaveButton);
  show(closedTeamEditButton, closedTeamLeaveButton, closedTeamRequestsUserSwitchButton);
}

// ShowRequests is called only if requests are wanted and the switch is showing, and it fills its
// list while finding out whether there are any. With none left, the flag goes back to the members,
// so the viewer is not left with an empty list.
void TeamInfoPanel::ShowLists() {
  // Without the button that leads back from the requests, the members are shown.
  if (_isScrollShowingUsers || !HolderOf(closedTeamRequestsUserSwitchButton).IsSetActive() || !ShowRequests()) {
    _isScrollShowingUsers = true;
    ShowMembers();
  }
  requestsUserSwitchButtonText->text =
      _isScrollShowingUsers ? teamRequestsButtonLocalizedString : teamUsersButtonLocalizedString;
  usersScrollRectTransform->SetActive(_isScrollShowingUsers);
  requestsScrollRectTransform->SetActive(!_isScrollShowingUsers);
}

// The rank counts approved members only, in the order of teamPlayerDatas: with approved, awaiting,
// approved, the last one gets rank 2.
void TeamInfoPanel::ShowMembers() {
  MemberItems members;
  for (const auto& member : _teamData->teamPlayerDatas)
    if (member->TeamPlayerStatus == TeamPlayerStatus::Approved)
      members.push_back(std::make_shared<TeamInfoPanelOptimizedScrollViewItemData>(
          member, _teamData->teamId, static_cast<int>(members.size()) + 1));
  teamPlayerUIItemScrollRect->UpdateData(members);
}

bool TeamInfoPanel::ShowRequests() {
  if (!IsMyTeam()) return false;
  MemberItems requests;
  for (const auto& member : _teamData->teamPlayerDatas)
    if (member->TeamPlayerStatus == TeamPlayerStatus::Awaiting)
      requests.push_back(std::make_shared<TeamInfoPanelOptimizedScrollViewItemData>(member, _teamData->teamId, 0));
  teamWaitingRequestUIItemScrollRect->UpdateData(requests);
  return !requests.empty();
}

void TeamInfoPanel::SwitchList() {
  SendCardClick(ClickButtonNames::RequestsButton);
  // The flag flips in the callback, so the old list stays on show until the update reports back.
  TeamManager::Instance()->UpdateTeamInformation(false, true,
                                                 {this,
                                                  [this] {
                                                    _isScrollShowingUsers = !_isScrollShowingUsers;
                                                    UpdateView();
                                                  }},
                                                 true);
}

void TeamInfoPanel::AskForLeaving() {
  SendCardClick(ClickButtonNames::LeaveButton);
  const auto click = [](const char* button) {
    TallymetricEventHelper::SendClickEvent(GameScreenNames::TeamLeaveInformation, button);
  };
  const auto stay = [click] { click(ClickButtonNames::ConfirmationNo); };
  const auto leave = [click] {
    TeamManager::Instance()->LeaveTeam();
    click(ClickButtonNames::ConfirmationYes);
  };
  // Only the first action leaves the team; the other two are both counted as a refusal.
  Signals::Get<RequestShowConfirmationPopup>().Dispatch(
      std::make_shared<ConfirmationPopupProperties>(teamLeaveConfirmationPopupTitleString, teamLeaveConfirmationString,
                                                    Action<>(this, leave), Action<>(this, stay), Action<>(this, stay)));
}

// The first check that fails gives the message and ends the attempt, in the order unlocked,
// removed, level, full. A level equal to the minimum passes.
void TeamInfoPanel::Join() {
  SendCardClick(ClickButtonNames::Join);
  if (!TeamSaveData::IsTeamUnlocked())
    return ShowInfoDialog(Engine::Replace(teamIsNotUnlockedWarningLocalizedString.Text(), "{[UnlockLevel]}",
                                          Engine::ToText(TeamRemoteSettings::TeamUnlockLevel)));
  if (_teamData->HasRemovedMyUser()) return ShowInfoDialog(TeamManager::DescribeRemoval(_teamData->teamName));
  if (GlobalSaveData::Level() < _teamData->minLevel) return ShowInfoDialog(teamLevelTooHighWarningLocalizedString);
  if (_teamData->IsFull()) return ShowInfoDialog(teamFullWarningLocalizedString);
  // Keeps the team of the press, since the card may show another one by the time the username
  // request is answered.
  const auto join = [team = _teamData] { TeamManager::Instance()->JoinTeam(team); };
  Signals::Get<RequestUsernamePopup>().Dispatch({this, join}, false, true, true);
}
