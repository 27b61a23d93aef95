/*
 * Lists the team logos and hands the id of the tapped one to the callback in the popup's
 * properties. Cells are copied from a template once, when the popup finds it has none, and each
 * opening then writes the current logos into them. A tapped cell raises its own id; the popup
 * passes it on and closes.
 */
#include "social/teams/ui/TeamLogoSelectionPopup.h"

#include "engine/assets/RegisterComponent.h"
#include "foundation/signals/TeamSignals.h"
#include "social/teams/TeamManager.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/widgets/images/ImageExtensions.h"

ENGINE_COMPONENT(TeamLogoSelectionUIItem);
ENGINE_COMPONENT(TeamLogoSelectionPopup);

const ScreenRoute TeamLogoRoute = ScreenRoute::Open<RequestShowTeamLogoSelectionPopup>("TeamLogoSelection_Popup");

void TeamLogoSelectionUIItem::OnCreated() {
  // The id is read at the tap, so it is the one last given to UpdateView.
  genericButton->Clicked.Add(this, [this] { OnSelected.Raise(_spriteIndex); });
}

void TeamLogoSelectionUIItem::UpdateView(const std::string& logoId, const TeamSpriteData& logo) {
  _spriteIndex = logoId;
  Game::Common::UpdateAdvancedImageWithTeamSpriteData(*logoImage, logo);
}

void TeamLogoSelectionPopup::AddListeners() {
  basePopupController->DeclineButtonClicked.Add(this, &TeamLogoSelectionPopup::UI_Close);
}

void TeamLogoSelectionPopup::On_UIOPen() {
  AWindowController::On_UIOPen();
  basePopupController->Show(true, "", false);
  if (_teamLogoSelectionUIItems.empty()) MakeCells();
  // Cells and logos advance together in the dictionary's order, and the loop ends with the shorter
  // of the two.
  auto cell = _teamLogoSelectionUIItems.begin();
  for (const auto& [id, logo] : TeamManager::Instance()->teamLogoSpriteDictionary) {
    if (cell == _teamLogoSelectionUIItems.end()) break;
    (*cell)->UpdateView(id, logo);
    (*cell++)->GetObject().SetActive(true);
  }
}

void TeamLogoSelectionPopup::MakeCells() {
  for (int i = 0; i < TeamManager::TeamSpriteCount(); ++i) {
    Object& cell = teamLogoSelectionUIItemTemplate->Copy(teamLogoSelectionParentTransform.Get());
    // Hidden until On_UIOPen gives it a logo.
    cell.SetActive(false);
    auto& item = *_teamLogoSelectionUIItems.emplace_back(cell.Get<TeamLogoSelectionUIItem>());
    item.OnSelected.Add(this, [this](const std::string& logoId) {
      Properties().CallBack(logoId);
      UI_Close();
    });
  }
}
