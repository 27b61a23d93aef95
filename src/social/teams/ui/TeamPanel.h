/*
 * Declares the page controller, which holds the panels of its contents, the content last shown and
 * the number of open loading requests. HandlePanels chooses and shows anew, while ShowIfOther
 * spares a content that is already up.
 */
#pragma once
#include "social/teams/ui/TeamDiscoveryPanel.h"
#include "social/teams/ui/TeamLockedPanel.h"
#include "social/teams/ui/TeamMyTeamPanel.h"
#include "ui/menu/pager/AMainMenuPanelController.h"

// The team page of the main menu. It shows one of four contents, and opens the card of a team over the menu.
class TeamPanel : public AMainMenuPanelController {
 public:
  Ref<TeamLockedPanel> teamLockedPanel;
  Ref<TeamDiscoveryPanel> teamDiscoveryPanel;
  Ref<TeamMyTeamPanel> teamMyTeamPanel;
  Ref<Object> noInternetConnectionGo, loadingPopup;

 protected:
  void AddListeners() override;
  void On_UIOPen() override;
  void OnChangeCanvasStateChanged(bool newState) override;
  void OnMainMenuSelectedIndexChanged(bool withNavigationButton) override;

 private:
  enum class Content { None, Locked, Discovery, MyTeam, NoInternet };

  // False leaves Locked out of the choice, which is how a player without a team reaches discovery.
  Content ChooseContent(bool canCheckTeamLockedPanel) const;
  void HandlePanels(bool canCheckTeamLockedPanel) { Show(ChooseContent(canCheckTeamLockedPanel)); }
  void HideAllPanels();
  void Show(Content content);
  void ShowIfOther(Content content);
  void OnConnectionStatusUpdated();
  void ChangeLoading(bool isVisible);
  void OpenTeamInfo(const std::shared_ptr<TeamData>& team);

  // None until the first Show, so a first ShowIfOther is sure to switch.
  Content _content = Content::None;
  // Show requests less hide requests, never below 0.
  int _loadingCount = 0;

  BOOST_DESCRIBE_CLASS(TeamPanel, (AMainMenuPanelController),
                       (teamLockedPanel, teamDiscoveryPanel, teamMyTeamPanel, noInternetConnectionGo, loadingPopup), (),
                       ())
};
