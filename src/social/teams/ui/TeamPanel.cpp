/*
 * Keeps the team page on one content at a time: locked, discovery, my team or no internet. Opening
 * the page and connection updates ask ChooseContent, which judges by unlock state, membership and
 * connection; Show then switches, while ShowIfOther leaves an unchanged content alone by comparing
 * with _content. The card of a team is a separate panel that is opened by signal and closed by
 * each call of Show. The loading popup follows a count of requests, which also runs on while
 * another menu page is selected.
 */
#include "social/teams/ui/TeamPanel.h"

#include "engine/assets/RegisterComponent.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "foundation/signals/TeamSignals.h"
#include "guidance/tutorials/TutorialSaveData.h"
#include "sdk/core/MarketingSDK.h"
#include "social/teams/TeamManager.h"
#include "social/teams/TeamSaveData.h"
#include "social/teams/ui/TeamInfoPanel.h"
#include "ui/framework/UIFrameHelper.h"

ENGINE_COMPONENT(TeamPanel);

namespace {

// The panel does not exist yet while the game scene is being built.
void HideTeamInfo() {
  // A child in the container is the sign that a card has been opened; without one no hide request
  // is sent.
  const Object* container = UIFrameHelper::GetUIFrameTeamInfoPanelContainer();
  if (container && container->ChildCount() > 0) Signals::Get<RequestIndependentUIHide>().Dispatch(TeamInfoPanel::Name);
}

}  // namespace

void TeamPanel::AddListeners() {
  AMainMenuPanelController::AddListeners();
  Signals::Get<TeamInfoOpenRequested>().AddListener(this, &TeamPanel::OpenTeamInfo);
  Signals::Get<TeamMyTeamPanelOpenRequested>().AddListener(this, [this] { Show(Content::MyTeam); });
  Signals::Get<TeamRefreshPanelRequested>().AddListener(this, [this] { teamMyTeamPanel->UpdateView(); });
  Signals::Get<RequestChangeTeamLoadingPanelVisibleState>().AddListener(this, &TeamPanel::ChangeLoading);
  Signals::Get<TeamConnectionStatusUpdated>().AddListener(this, &TeamPanel::OnConnectionStatusUpdated);
  Signals::Get<TeamLockedPanelRequested>().AddListener(this, [this] {
    // Discovery is left standing, so a player who is browsing teams is not thrown back to the
    // locked page.
    if (_content != Content::Discovery) ShowIfOther(Content::Locked);
  });
  Signals::Get<TeamChatMessageReceived>().AddListener(this, [this] {
    // The mark is set only while another page is selected. OnMainMenuSelectedIndexChanged takes it
    // off again.
    if (!IsCurrentlySelectedMenuIndex())
      Signals::Get<RequestChangeNavigationMenuItemExclamationVisibility>().Dispatch(menuIndex, true);
  });
  // Passing false skips the locked test. With true, a player without a team would land on the
  // locked page again instead of discovery.
  teamLockedPanel->OnJoinButtonClickedAction.Add(this, [this] { HandlePanels(false); });
}

void TeamPanel::On_UIOPen() {
  AMainMenuPanelController::On_UIOPen();
  HandlePanels(true);
}

// The order of the tests decides. For an offline player without a team, true gives Locked and
// false gives NoInternet. The team service's own connection matters only to a player without a
// team.
TeamPanel::Content TeamPanel::ChooseContent(bool canCheckTeamLockedPanel) const {
  const bool hasTeam = TeamManager::MyPlayerTeamData() != nullptr;
  if (canCheckTeamLockedPanel && (!TeamSaveData::IsTeamUnlocked() || !hasTeam)) return Content::Locked;
  if (!MarketingSDK::IsConnectedToInternet()) return Content::NoInternet;
  if (hasTeam) return Content::MyTeam;
  return TeamManager::Instance()->IsConnectionSuccess() ? Content::Discovery : Content::NoInternet;
}

void TeamPanel::HideAllPanels() {
  teamLockedPanel->GetObject().SetActive(false);
  teamDiscoveryPanel->GetObject().SetActive(false);
  teamMyTeamPanel->GetObject().SetActive(false);
  noInternetConnectionGo->SetActive(false);
  HideTeamInfo();
}

// Shows the content afresh even if it is the present one, and closes an open card on the way.
// Refreshes that must not disturb the player go through ShowIfOther.
void TeamPanel::Show(Content content) {
  HideAllPanels();
  _content = content;
  switch (content) {
    case Content::Locked: return teamLockedPanel->Show();
    case Content::MyTeam: return teamMyTeamPanel->Show();
    case Content::NoInternet: return noInternetConnectionGo->SetActive(true);
    case Content::Discovery: teamDiscoveryPanel->ClearCreateEdit(); return teamDiscoveryPanel->Show();
    case Content::None: return;
  }
}

// Every refresh ends here. A card that is open over the same content stays open.
void TeamPanel::ShowIfOther(Content content) {
  if (content != _content) return Show(content);
  if (content == Content::Locked) teamLockedPanel->Show();  // the level may have changed
}

void TeamPanel::OnConnectionStatusUpdated() {
  // The connection is tested first and without the locked test, because ChooseContent(true) would
  // answer Locked for an offline player without a team and hide the loss.
  if (ChooseContent(false) == Content::NoInternet) return ShowIfOther(Content::NoInternet);
  const Content content = ChooseContent(true);
  // A player who is looking for a team goes on looking.
  if (content != Content::Locked || _content != Content::Discovery) ShowIfOther(content);
}

void TeamPanel::ChangeLoading(bool isVisible) {
  // Requests nest: two shows and one hide leave 1, so the popup stays. The floor of 0 keeps a
  // surplus hide from cancelling the next show.
  _loadingCount = std::max(0, _loadingCount + (isVisible ? 1 : -1));
  if (_loadingCount == 0)
    loadingPopup->SetActive(false);
  else if (IsCurrentlySelectedMenuIndex())
    loadingPopup->SetActive(true);
}

void TeamPanel::OpenTeamInfo(const std::shared_ptr<TeamData>& team) {
  teamMyTeamPanel->UpdateView();
  // The container passed here is the one whose children HideTeamInfo counts, so the two must stay
  // the same.
  Signals::Get<RequestIndependentUIShow>().Dispatch(
      TeamInfoPanel::Name,
      std::make_shared<TeamInfoPanelProperties>(team, true, true, UIFrameHelper::GetUIFrameTeamInfoPanelContainer()));
}

void TeamPanel::OnChangeCanvasStateChanged(bool newState) { GameStatus::SetIsKeyboardShortcutAllowed(!newState); }

// Runs when the page is left as well as when it is entered; IsCurrentlySelectedMenuIndex tells the
// two apart.
void TeamPanel::OnMainMenuSelectedIndexChanged(bool withNavigationButton) {
  SendSelectionEvent(ClickButtonNames::Team, withNavigationButton);
  HideTeamInfo();  // it would cover the next page too
  if (_content == Content::Locked) ShowIfOther(Content::Locked);
  if (!IsCurrentlySelectedMenuIndex()) teamMyTeamPanel->HideKeyboard();
  if (!TeamSaveData::IsTeamUnlocked() || !MarketingSDK::IsConnectedToInternet()) return;
  if (!IsCurrentlySelectedMenuIndex()) return teamMyTeamPanel->ResetScrollView();
  Signals::Get<RequestChangeNavigationMenuItemExclamationVisibility>().Dispatch(menuIndex, false);
  TeamManager::Instance()->UpdateTeamInformation(false, true, {}, false);
  // Catches up on loading that began while another page was selected, when ChangeLoading counted
  // but did not open the popup.
  if (_loadingCount > 0) loadingPopup->SetActive(true);
  if (!TutorialSaveData::IsTeamTutorialShown()) TutorialSaveData::SetTeamTutorialShown();
}
