/*
 * Switches between joining, searching and creating a team. Show reopens the last selected tab, and
 * each tab button calls Select, which stores the choice, hides both content panels and then shows
 * the one needed. Joining and searching share a panel that is told which of the two it serves.
 */
#include "social/teams/ui/TeamDiscoveryPanel.h"

#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"

ENGINE_COMPONENT(TeamDiscoveryPanel);

void TeamDiscoveryPanel::OnCreated() {
  joinButtonDeactive->Clicked.Add(this, [this] { Select(JoinTab); });
  searchButtonDeactive->Clicked.Add(this, [this] { Select(SearchTab); });
  createButtonDeactive->Clicked.Add(this, [this] { Select(CreateTab); });
}

void TeamDiscoveryPanel::Show() {
  GetObject().SetActive(true);
  Select(_lastSelectedTabIndex);
}

void TeamDiscoveryPanel::Select(Tab tab) {
  _lastSelectedTabIndex = tab;
  teamJoinSearchPanel->GetObject().SetActive(false);
  teamCreateEditPanel->GetObject().SetActive(false);
  // The tab is the index here and in ButtonNames, so both must keep the order of the Tab enum. For
  // SearchTab, which is 1, the second pair shows its active look.
  const std::pair<GenericButton&, Object&> looks[] = {{*joinButtonDeactive, *joinButtonActive},
                                                      {*searchButtonDeactive, *searchButtonActive},
                                                      {*createButtonDeactive, *createButtonActive}};
  for (int i = JoinTab; i <= CreateTab; ++i) {
    looks[i].first.GetObject().SetActive(i != tab);
    looks[i].second.SetActive(i == tab);
  }
  if (tab == CreateTab)
    teamCreateEditPanel->Show(false, nullptr);
  else
    teamJoinSearchPanel->Show(tab == SearchTab);
  constexpr const char* ButtonNames[] = {ClickButtonNames::JoinTab, ClickButtonNames::SearchTab,
                                         ClickButtonNames::CreateTab};
  TallymetricEventHelper::SendClickEvent(GameScreenNames::Team, ButtonNames[tab]);
}
