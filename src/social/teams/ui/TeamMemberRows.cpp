/*
 * Fills the rows for the members of a team and for the players who ask to join it. The list hands
 * a row its data through OnItemChanged, which stores the member and redraws everything that
 * depends on it. Taps then act on the stored member: directly through TeamManager for a request,
 * and for a member through a menu and confirmation popups.
 */
#include "social/teams/ui/TeamMemberRows.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "foundation/signals/ScreenSignals.h"
#include "social/teams/TeamManager.h"
#include "social/teams/ui/TeamInfoPanel.h"
#include "store/season_pass/JourneyPassEventManager.h"
#include "ui/popups/ConfirmationPopup.h"

ENGINE_COMPONENT(TeamPlayerUIItem);
ENGINE_COMPONENT(TeamWaitingRequestUIItem);

void TeamPlayerUIItem::Initialize() {
  OptimizedScrollViewItem::Initialize();
  // The listeners read the member at the time of the tap, so they need no change when
  // OnItemChanged brings another one.
  genericButton->Clicked.Add(this, &TeamPlayerUIItem::OpenMenu);
  leaderOperationBackgroundGenericButton->Clicked.Add(this, &TeamPlayerUIItem::CloseMenu);
  coLeaderRoleChangeButton->Clicked.Add(this, &TeamPlayerUIItem::AskForRoleChange);
  kickPlayerButton->Clicked.Add(this, &TeamPlayerUIItem::AskForKick);
}

// The list must hold TeamInfoPanelOptimizedScrollViewItemData, since the cast is not checked. The
// member is stored before the Show methods run, because they read it.
void TeamPlayerUIItem::OnItemChanged(OptimizedScrollViewItemData& data) {
  const auto& item = static_cast<TeamInfoPanelOptimizedScrollViewItemData&>(data);
  _teamPlayerData = item.TeamPlayerData;
  _teamId = item.TeamId;
  const bool isMyPlayer = _teamPlayerData->IsMyPlayer();
  // A menu left open would otherwise stay on the row for the new member.
  CloseMenu();
  ShowScores(isMyPlayer);
  ShowRank(item.Rank);
  ShowName(isMyPlayer, item.Rank);
}

void TeamPlayerUIItem::ShowScores(bool isMyPlayer) {
  otherPlayerScoreDataContainer->SetActive(!isMyPlayer);
  myPlayerScoreDataContainer->SetActive(isMyPlayer);
  const int score = _teamPlayerData->endlessLeagueScore;
  // Both sets of labels are filled, while the containers above decide which is seen. A score of 0
  // hides the label's parent, and with it whatever else that holds.
  for (const auto& label : {scoreText, myPlayerScoreText}) {
    label->text = Engine::ToText(score);
    label->GetObject().Parent()->SetActive(score > 0);
  }
  for (const auto& label : {helpCountText, myPlayerHelpCountText})
    label->text = Engine::ToText(_teamPlayerData->helpCount);
  for (const auto& label : {levelText, myPlayerLevelText}) label->text = Engine::ToText(_teamPlayerData->level);
}

// Ranks 1 to 3 get a badge and no number: rank 2 takes badges[1], the silver one. Rank 4 hides the
// badge and shows "4".
void TeamPlayerUIItem::ShowRank(int rank) {
  const Engine::Sprite* badges[] = {&goldenBadge, &silverBadge, &bronzeBadge};
  const bool hasBadge = rank >= 1 && rank <= 3;
  if (hasBadge) badgeImage->sprite = *badges[rank - 1];
  badgeImage->GetObject().SetActive(hasBadge);
  playerRankText->text = hasBadge ? std::string() : Engine::ToText(rank);
}

void TeamPlayerUIItem::ShowName(bool isMyPlayer, int rank) {
  const TeamPlayerRole role = _teamPlayerData->playerRole;
  playerNameText->text = _teamPlayerData->playerName;
  // A basic member gets the co-leader text too, but the next line hides it.
  playerRoleText->text = role == TeamPlayerRole::Leader ? leaderLocalizedString : coLeaderLocalizedString;
  playerRoleText->GetObject().SetActive(role != TeamPlayerRole::Basic);

  // Must come before the look is worked out, which depends on logoFrameID. The value is written to
  // the shared member data, not just to this row.
  if (isMyPlayer && JourneyPassEventManager::HasPremium())
    _teamPlayerData->logoFrameID = JourneyPassEventManager::GetDefaultCosmeticKey();
  const std::string look = GetPremiumCosmeticKey(_teamPlayerData->playerId, _teamPlayerData->logoFrameID);
  _nameLook.Apply(*playerNameText, look);
  _roleLook.Apply(*playerRoleText, look);
  profileFrame->UpdateFrame(_teamPlayerData->playerName, !look.empty(), "", rank, _teamPlayerData->fbID);
}

void TeamPlayerUIItem::OpenMenu() {
  CloseMenu();
  const auto team = TeamManager::MyPlayerTeamData();
  const auto viewer = TeamManager::GetMyTeamPlayerData();
  // The viewer's role must be strictly higher, so equals, and the viewer's own row, get no menu.
  // This relies on the enum ordering the roles from lowest to highest.
  if (!viewer || team->teamId != _teamId || viewer->playerRole <= _teamPlayerData->playerRole) return;
  const bool isLeader = viewer->playerRole == TeamPlayerRole::Leader;
  // Only a leader may change roles; another viewer who passed the check above gets the menu
  // without this button.
  coLeaderRoleChangeButton->GetObject().SetActive(isLeader);
  coLeaderRoleChangeText->text = _teamPlayerData->playerRole == TeamPlayerRole::Basic
                                     ? makeCoLeaderLocalizedString
                                     : removeFromCoLeadersLocalizedString;
  leaderOperationContainerGo->SetActive(true);
}

void TeamPlayerUIItem::Ask(const Engine::LocalisedText& title, const Engine::LocalisedText& text, const Action<>& yes) {
  Signals::Get<RequestShowConfirmationPopup>().Dispatch(std::make_shared<ConfirmationPopupProperties>(
      title, Engine::Replace(text.Text(), "{[Username]}", _teamPlayerData->playerName), yes));
}

// The row may show another member by the time of the answer, so the answers keep the member.
void TeamPlayerUIItem::AskForRoleChange() {
  CloseMenu();
  const bool isCoLeader = _teamPlayerData->playerRole == TeamPlayerRole::CoLeader;
  const auto change = [member = _teamPlayerData, isCoLeader] {
    TeamManager::Instance()->ChangePlayerRole(member, isCoLeader ? TeamPlayerRole::Basic : TeamPlayerRole::CoLeader);
  };
  Ask(coLeadershipOperationConfirmationLocalizedTitle,
      isCoLeader ? removeFromCoLeadersConfirmationLocalizedContentString
                 : makeCoLeaderConfirmationLocalizedContentString,
      {this, change});
}

void TeamPlayerUIItem::AskForKick() {
  CloseMenu();
  // The first yes only opens a second question, and the second yes kicks. The name here comes from
  // the kept member, while Ask reads the row's current one.
  const auto askAgain = [this, member = _teamPlayerData] {
    const std::string text =
        Engine::Replace(kickPlayerSecondConfirmationLocalizedContentString.Text(), "{[Username]}", member->playerName);
    Signals::Get<RequestShowConfirmationPopup>().Dispatch(std::make_shared<ConfirmationPopupProperties>(
        kickPlayerConfirmationLocalizedTitleString, text,
        Action<>(this, [member] { TeamManager::Instance()->KickPlayerFromTeam(member); })));
  };
  Ask(kickPlayerConfirmationLocalizedTitleString, kickPlayerConfirmationLocalizedContentString, {this, askAgain});
}

void TeamWaitingRequestUIItem::Initialize() {
  OptimizedScrollViewItem::Initialize();
  yesButton->Clicked.Add(this, [this] { TeamManager::Instance()->ApplyPlayer(_teamPlayerData); });
  // Turning a request down uses the same call as removing a member.
  noButton->Clicked.Add(this, [this] { TeamManager::Instance()->KickPlayerFromTeam(_teamPlayerData); });
}

void TeamWaitingRequestUIItem::OnItemChanged(OptimizedScrollViewItemData& data) {
  _teamPlayerData = static_cast<TeamInfoPanelOptimizedScrollViewItemData&>(data).TeamPlayerData;
  nameText->text = _teamPlayerData->playerName;
  endlessLeagueScoreText->text = Engine::ToText(_teamPlayerData->endlessLeagueScore);
  levelText->text = Engine::ToText(_teamPlayerData->level);
  // The picture is the logo of the viewer's own team, not one of the player who asks.
  TeamManager::ShowTeamLogo(*profilePicture, TeamManager::GetMyTeamLogo());
}
