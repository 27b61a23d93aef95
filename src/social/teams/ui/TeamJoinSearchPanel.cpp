/*
 * Lists either suggested teams or the results of a search by text. Show sets the layout for one of
 * the two uses and begins with the suggestions in both, and Search replaces them when its answer
 * arrives. The counter _search marks the newest request, so that late answers are dropped.
 * Pressing a row updates that team's data and, on success, asks for its card to open.
 */
#include "social/teams/ui/TeamJoinSearchPanel.h"

#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "foundation/signals/TeamSignals.h"
#include "social/teams/TeamManager.h"

ENGINE_COMPONENT(TeamUIItem);
ENGINE_COMPONENT(TeamJoinSearchPanel);

void TeamUIItem::Initialize() {
  OptimizedScrollViewItem::Initialize();
  joinButton->Clicked.Add(this, [this] {
    // The row may be given another team before the update answers, so the callback holds the team
    // of the press.
    const auto team = _teamData;
    TeamManager::Instance()->UpdateTeamData(team, true, {this, [team](bool success) {
                                                           if (success)
                                                             Signals::Get<TeamInfoOpenRequested>().Dispatch(team);
                                                         }});
    TallymetricEventHelper::SendClickEvent(GameScreenNames::Team, ClickButtonNames::ShowTeam);
  });
}

void TeamUIItem::OnItemChanged(OptimizedScrollViewItemData& data) {
  // The cast is unchecked, so the list must be filled with this item type, as List does.
  _teamData = static_cast<TeamJoinSearchPanelOptimizedScrollViewItemData&>(data).TeamData;
  TeamManager::ShowTeamLogo(*logoImage, _teamData->teamLogoSpriteIndex);
  nameText->text = _teamData->teamName;
  capacityText->text = Format("{0}/{1}", _teamData->capacity, _teamData->maxCapacity);
}

void TeamJoinSearchPanel::OnCreated() {
  Signals::Get<TeamSuggestedDataUpdated>().AddListener(this, [this] {
    if (!_isForSearch) ListSuggestions();
  });
  searchButton->Clicked.Add(this, &TeamJoinSearchPanel::Search);
  searchDeleteButton->Clicked.Add(this, [this] {
    searchInputField->SetText("");
    ListSuggestions();
  });
}

void TeamJoinSearchPanel::Show(bool isForSearch) {
  Engine::RectTransform& frame = optimizedScrollRect->GetObject().GetRect();
  // Read once, before the lines below change the frame. With y at -150 and a height of 1000, the
  // suggestions move to 0 and get 1150, which fills the room of the hidden search field.
  if (!_teamScrollContainerOriginal) _teamScrollContainerOriginal = {frame.AnchoredY(), frame.Height()};
  const auto [y, height] = *_teamScrollContainerOriginal;
  _isForSearch = isForSearch;
  searchFieldGo->SetActive(isForSearch);
  frame.SetAnchoredY(isForSearch ? y : 0);
  optimizedScrollRect->UpdateScrollHeight(isForSearch ? height : height - y);
  ListSuggestions();
  GetObject().SetActive(true);
}

void TeamJoinSearchPanel::List(const Teams& teams) {
  std::vector<std::shared_ptr<TeamJoinSearchPanelOptimizedScrollViewItemData>> items;
  for (const auto& team : teams)
    items.push_back(std::make_shared<TeamJoinSearchPanelOptimizedScrollViewItemData>(team));
  optimizedScrollRect->UpdateData(items);
  optimizedScrollRect->SetVerticalPosition(1);
  emptyGo->SetActive(teams.empty());
}

void TeamJoinSearchPanel::ListSuggestions() {
  // Makes a pending search outdated: if number 5 is still running, the counter becomes 6 and its
  // answer is ignored.
  ++_search;
  List(TeamManager::Instance()->SuggestedTeamDatas());
}

void TeamJoinSearchPanel::Search() {
  TallymetricEventHelper::SendClickEvent(GameScreenNames::Team, ClickButtonNames::SearchButton);
  if (searchInputField->Text().empty()) return ListSuggestions();
  // The callback takes its number when it is built. Of searches 1 and 2, only the answer to 2 is
  // listed once both have started, whichever arrives first.
  TeamManager::Instance()->GetSearchTeamDatas(searchInputField->Text(),
                                              {this, [this, search = ++_search](const Teams& teams) {
                                                 if (search == _search) List(teams);
                                               }});
}
