#pragma once
#include "social/teams/ui/TeamCreateEditPanel.h"
#include "social/teams/ui/TeamJoinSearchPanel.h"

// Three tabs for a player without a team: suggestions, a search, and the form for a new team.
class TeamDiscoveryPanel : public Component {
 public:
  // Of each tab only one look shows, and only the one that is not selected can be pressed.
  Ref<GenericButton> joinButtonDeactive, searchButtonDeactive, createButtonDeactive;
  Ref<Object> joinButtonActive, searchButtonActive, createButtonActive;
  Ref<TeamJoinSearchPanel> teamJoinSearchPanel;
  Ref<TeamCreateEditPanel> teamCreateEditPanel;

  void Show();
  void ClearCreateEdit() { teamCreateEditPanel->Clear(); }
  void OnCreated() override;

 private:
  enum Tab { JoinTab, SearchTab, CreateTab };
  void Select(Tab tab);

  Tab _lastSelectedTabIndex = JoinTab;

  BOOST_DESCRIBE_CLASS(TeamDiscoveryPanel, (Component),
                       (joinButtonDeactive, joinButtonActive, searchButtonDeactive, searchButtonActive,
                        createButtonDeactive, createButtonActive, teamJoinSearchPanel, teamCreateEditPanel),
                       (), ())
};
