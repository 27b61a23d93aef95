/*
 * Shows the uncollected lives as rows and collects one when its button is pressed. Opening the
 * popup and the signal TeamFreeLiveDataUpdated both rebuild the view from TeamSaveData, so a press
 * does not change the rows itself. A row only raises an event with its life, and the popup passes
 * the msg_id on to TeamManager.
 */
#include "social/teams/ui/TeamFreeLivesPopup.h"

#include "engine/assets/RegisterComponent.h"
#include "foundation/signals/TeamSignals.h"
#include "social/teams/TeamManager.h"
#include "social/teams/TeamSaveData.h"
#include "ui/framework/ScreenRoute.h"

ENGINE_COMPONENT(TeamFreeLivesUIItem);
ENGINE_COMPONENT(TeamFreeLivesPopup);

const ScreenRoute TeamFreeLivesRoute = ScreenRoute::Open<RequestShowTeamFreeLivesPopup>("TeamFreeLivesPopup");

void TeamFreeLivesUIItem::OnCreated() {
  // Listeners get a copy, which stays the same even if the row is given another life while the
  // event runs.
  addButton->Clicked.Add(this, [this] { OnAddButtonClicked.Raise(::TeamHealthStore(TeamHealthStore)); });
}

void TeamFreeLivesUIItem::Show(const ::TeamHealthStore& life) {
  TeamHealthStore = life;
  nameText->text = life.username;
  GetObject().SetActive(true);
}

void TeamFreeLivesPopup::AddListeners() {
  basePopupController->DeclineButtonClicked.Add(this, &TeamFreeLivesPopup::UI_Close);
  Signals::Get<TeamFreeLiveDataUpdated>().AddListener(this, &TeamFreeLivesPopup::ArrangeFreeLives);
}

void TeamFreeLivesPopup::On_UIOPen() {
  AWindowController::On_UIOPen();
  basePopupController->Show(true, "", false);
  ArrangeFreeLives();
}

void TeamFreeLivesPopup::ArrangeFreeLives() {
  const std::vector<TeamHealthStore> lives = TeamSaveData::GetNotCollectedTeamHealthStores();
  freeLivesCountText->text = Engine::ToText(lives.size());
  explanationText->text = lives.empty() ? allCollectedLocalizedString : livesWaitLocalizedString;
  allCollectedPicture->SetActive(lives.empty());
  for (const auto& row : _teamFreeLivesUIItems) row->GetObject().SetActive(false);
  // Rows are reused, and each gets its listener once, when it is created. After five lives, a list
  // of three shows the first three rows again, and a list of six copies one more.
  while (_teamFreeLivesUIItems.size() < lives.size()) {
    Object& row = teamFreeLivesUIItemTemplate->Copy(teamFreeLivesUIItemParent.Get());
    row.SetActive(false);
    _teamFreeLivesUIItems.emplace_back(row.Get<TeamFreeLivesUIItem>())
        ->OnAddButtonClicked.Add(
            this, [](const TeamHealthStore& life) { TeamManager::Instance()->CollectHealth(life.msg_id, false); });
  }
  for (std::size_t i = 0; i < lives.size(); ++i) _teamFreeLivesUIItems[i]->Show(lives[i]);
}
