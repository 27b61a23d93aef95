/*
 * Declares the card of a team, the properties it is opened with and the data of a row in its two
 * lists. The opener chooses the team, the top panel, the height of the lists and the object that
 * holds the card. OnShown keeps the team in _teamData, from which later redraws take their
 * content. Members and join requests share one type of row data.
 */
#pragma once
#include <memory>

#include "engine/canvas/Canvas.h"
#include "engine/text/LocalisedText.h"
#include "social/teams/TeamData.h"
#include "ui/popups/AIndependentUIPanel.h"
#include "ui/widgets/controls/GenericButton.h"
#include "ui/widgets/images/AdvancedImage.h"
#include "ui/widgets/scroll/OptimizedScrollRect.h"

class TeamInfoPanelProperties : public IIndependentUIProperties {
 public:
  TeamInfoPanelProperties(std::shared_ptr<::TeamData> team, bool shouldShowTopPanel, bool isFullScrollViews,
                          Ref<Object> parent)
      : TeamData(std::move(team)),
        ShouldShowTopPanel(shouldShowTopPanel),
        IsFullScrollViews(isFullScrollViews),
        _parent(parent) {}

  std::shared_ptr<::TeamData> TeamData;
  // Without the top panel, the canvases of the close buttons override their sorting.
  // IsFullScrollViews picks y instead of x from the list heights.
  bool ShouldShowTopPanel, IsFullScrollViews;

  // ArrangeLayer dereferences this object, so it must exist. It is moved among the layers only if
  // it has the same parent as they do.
  Object* Parent() const override { return _parent.Get(); }
  bool CheckForAlreadyShown() const override { return false; }  // it may show another team

 private:
  Ref<Object> _parent;
};

class TeamInfoPanelOptimizedScrollViewItemData : public OptimizedScrollViewItemData {
 public:
  TeamInfoPanelOptimizedScrollViewItemData(std::shared_ptr<::TeamPlayerData> member, std::string teamId, int rank)
      : TeamPlayerData(std::move(member)), TeamId(std::move(teamId)), Rank(rank) {}
  std::shared_ptr<::TeamPlayerData> TeamPlayerData;
  std::string TeamId;
  // Counts approved members from 1; rows for join requests have 0.
  int Rank;
};

// The card of a team: its settings, its members, and what the viewer can do with it.
class TeamInfoPanel : public AIndependentUIPanel<TeamInfoPanelProperties> {
 public:
  static constexpr const char* Name = "TeamInfoPanel";

  Ref<AdvancedImage> teamLogoImage;
  Ref<Engine::Label> teamNameText, teamDescriptionText, teamCapacityText, teamScoreText, teamMinLevelText,
      teamWeeklyHelpCountText, teamTypeText;
  Color typeOpenTextColor, typeClosedTextColor;
  Engine::LocalisedText teamTypeOpenLocalizedString, teamTypeClosedLocalizedString;
  Engine::LocalisedText teamLeaveConfirmationPopupTitleString, teamLeaveConfirmationString;
  Engine::LocalisedText teamLevelTooHighWarningLocalizedString, teamRequestAlreadySentWarningLocalizedString,
      teamIsNotUnlockedWarningLocalizedString, teamFullWarningLocalizedString;

  // Each shows with its parent object. Those of a closed team leave room for the switch to the join requests.
  Ref<GenericButton> editButton, leaveButton, pendingButton, joinButton;
  // ShowLists reads the state of the switch's parent: while that is inactive, the members are
  // listed.
  Ref<GenericButton> closedTeamEditButton, closedTeamLeaveButton, closedTeamRequestsUserSwitchButton;
  Ref<Engine::Label> requestsUserSwitchButtonText;
  Engine::LocalisedText teamRequestsButtonLocalizedString, teamUsersButtonLocalizedString;
  // The endless variants take the place of the usual ones while
  // EndlessLeagueManager::ShouldDisplayEndlessUI is set. Both close the card in the same way.
  Ref<GenericButton> closeButton, endlessCloseButton;
  Ref<Object> closeButtonParentGo, endlessCloseButtonParentGo, topPanel, endlessTopPanel;
  Ref<Engine::Canvas> closeButtonCanvas, endlessCloseButtonCanvas;

  Ref<OptimizedScrollRect> teamPlayerUIItemScrollRect, teamWaitingRequestUIItemScrollRect;
  // Exactly one of the two is set active by ShowLists.
  Ref<Object> usersScrollRectTransform, requestsScrollRectTransform;
  Vec2 usersScrollHeights, requestsScrollHeights;  // of the compact and of the full card
  // Counted in the units of Engine::CutToUnits. Only the drawn text is cut, not the team's
  // description.
  int teamDescriptionMaxCharacter = 100;

  static constexpr int Order = -600;  // before the windows below the card get the back key
  void OnCreated() override;
  void OnFrame() override;

 protected:
  void OnShown() override;
  void OnHidden() override;

 private:
  void ArrangeLayer();
  bool IsMyTeam() const;
  void UpdateView();
  void ShowTexts();
  void ShowButtons();
  void ShowLists();
  void ShowMembers();
  bool ShowRequests();  // Returns false when there are none.
  void SwitchList();
  void AskForLeaving();
  void Join();

  // For the player's own team this must be the very object that TeamManager holds, or IsMyTeam
  // returns false.
  std::shared_ptr<TeamData> _teamData;
  // Keeps its value when the card is hidden, but ShowLists sets it back to true where requests
  // cannot be shown or there are none.
  bool _isScrollShowingUsers = true;
  // _popups is the last count received, and _popupsBelow is how many of them lie under the card.
  // While the card is open, the second can only fall.
  int _popups = 0, _popupsBelow = 0;

  using Base = AIndependentUIPanel<TeamInfoPanelProperties>;
  BOOST_DESCRIBE_CLASS(TeamInfoPanel, (Base),
                       (teamLogoImage, teamNameText, teamDescriptionText, teamCapacityText, teamScoreText,
                        teamMinLevelText, teamWeeklyHelpCountText, teamTypeText, typeOpenTextColor, typeClosedTextColor,
                        teamTypeOpenLocalizedString, teamTypeClosedLocalizedString,
                        teamLeaveConfirmationPopupTitleString, teamLeaveConfirmationString,
                        teamLevelTooHighWarningLocalizedString, teamRequestAlreadySentWarningLocalizedString,
                        teamIsNotUnlockedWarningLocalizedString, teamFullWarningLocalizedString, editButton,
                        leaveButton, pendingButton, joinButton, closedTeamEditButton, closedTeamLeaveButton,
                        closedTeamRequestsUserSwitchButton, requestsUserSwitchButtonText,
                        teamRequestsButtonLocalizedString, teamUsersButtonLocalizedString, closeButton,
                        endlessCloseButton, closeButtonParentGo, endlessCloseButtonParentGo, topPanel, endlessTopPanel,
                        closeButtonCanvas, endlessCloseButtonCanvas, teamPlayerUIItemScrollRect,
                        teamWaitingRequestUIItemScrollRect, usersScrollRectTransform, requestsScrollRectTransform,
                        usersScrollHeights, requestsScrollHeights, teamDescriptionMaxCharacter),
                       (), ())
};
