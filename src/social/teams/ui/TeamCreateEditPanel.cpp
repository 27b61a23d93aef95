/*
 * Fills, checks and submits the form for a team's logo, name, description, type and minimum level.
 * As a popup it is filled by On_UIOPen, while a page that embeds it calls Show directly. The
 * buttons change the stored logo, type and level together with their display, but the two texts
 * stay in their input fields until they are submitted. CreateOrSave then either updates the
 * player's team or goes on to Create, where a gold check and a username request come before the
 * new team.
 */
#include "social/teams/ui/TeamCreateEditPanel.h"

#include <algorithm>

#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/text/Characters.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "foundation/signals/StoreSignals.h"
#include "foundation/signals/TeamSignals.h"
#include "player/GlobalSaveData.h"
#include "social/teams/TeamManager.h"
#include "social/teams/ui/TeamLogoSelectionPopup.h"
#include "store/purchases/StorePopupProps.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/widgets/controls/PriceLook.h"

ENGINE_COMPONENT(TeamCreateEditPanel);

// The team sent with the signal is wrapped into the window's properties, from which On_UIOPen
// takes it to fill the form.
const ScreenRoute TeamEditRoute = ScreenRoute::Open<RequestShowTeamEditPopup>(
    "TeamEdit_Popup",
    [](const std::shared_ptr<TeamData>& team) { return std::make_shared<TeamCreateEditPanelProperties>(team); });

void TeamCreateEditPanel::AddListeners() {
  using namespace TeamConstants;
  createOrSaveButton->Clicked.Add(this, &TeamCreateEditPanel::CreateOrSave);
  logoChooseButton->Clicked.Add(this, &TeamCreateEditPanel::ChooseLogo);
  // A team is either open or closed, so both arrows do the same: they switch to the other type.
  for (const auto& button : {typePreviousButton, typeNextButton})
    button->Clicked.Add(this, [this] { ShowType(!_isOpen); });
  minLevelPreviousButton->Clicked.Add(this, [this] { ShowMinLevel(std::max(0, _minLevel - MinLevelStep)); });
  minLevelNextButton->Clicked.Add(this, &TeamCreateEditPanel::RaiseMinLevel);
  nameInputField->characterLimit = TeamNameMaxCharacterLimit;
  descriptionInputField->characterLimit = TeamDescriptionMaxCharacterLimit;
  nameInputField->Changed.Add(this, [this](const std::string& text) { WarnWhenFull(text, TeamNameMaxCharacterLimit); });
  descriptionInputField->Changed.Add(
      this, [this](const std::string& text) { WarnWhenFull(text, TeamDescriptionMaxCharacterLimit); });
  if (basePopupController) basePopupController->DeclineButtonClicked.Add(this, &TeamCreateEditPanel::UI_Close);
}

void TeamCreateEditPanel::On_UIOPen() {
  AWindowController::On_UIOPen();
  if (basePopupController) basePopupController->Show(true, "", false);
  Show(true, Properties().TeamData);
}

// Sets the values before the form becomes active. An edit takes the values of the given team,
// while the form for a new team is emptied only if Clear was called since its last showing.
// Otherwise the earlier entries stay, for example when the player returns from another tab.
void TeamCreateEditPanel::Show(bool isForEdit, const std::shared_ptr<TeamData>& team) {
  _isForEdit = isForEdit;
  if (isForEdit && team)
    Fill(team->teamLogoSpriteIndex, team->teamName, team->teamDescription, team->isOpen, team->minLevel);
  else if (!isForEdit && std::exchange(_shouldClear, false))
    Fill(TeamManager::GetRandomTeamSprite(), "", "", true, 0);
  ShowType(_isOpen);  // in the present language
  GetObject().SetActive(true);
  if (createCostText) PriceLook::Show(*createCostText, TeamManager::Instance()->GetTeamCreateCost());
}

void TeamCreateEditPanel::Fill(const std::string& logoId, const std::string& name, const std::string& description,
                               bool isOpen, int minLevel) {
  // Setting the texts can raise Changed, and a stored name that already has the full length must
  // not open the dialog of WarnWhenFull.
  _isFilling = true;
  nameInputField->SetText(name);
  descriptionInputField->SetText(description);
  _isFilling = false;
  ShowLogo(logoId);
  ShowType(isOpen);
  ShowMinLevel(minLevel);
}

void TeamCreateEditPanel::ShowLogo(const std::string& logoId) {
  _selectedLogoIndex = logoId;
  TeamManager::ShowTeamLogo(*logoImage, logoId);
}

void TeamCreateEditPanel::ShowType(bool isOpen) {
  _isOpen = isOpen;
  typeText->text = isOpen ? teamTypeOpenLocalizedString : teamTypeClosedLocalizedString;
  typeText->color = isOpen ? typeOpenTextColor : typeClosedTextColor;
}

void TeamCreateEditPanel::ShowMinLevel(int level) {
  _minLevel = level;
  minLevelText->text = Engine::ToText(level);
}

// Refuses a step beyond the player's own level. At level 120 a minimum of 50 rises to 100, but the
// next step to 150 opens a dialog that names 100, as the integer division 120 / 50 * 50 rounds
// down to a whole step.
void TeamCreateEditPanel::RaiseMinLevel() {
  const int playerLevel = GlobalSaveData::Level();
  if (_minLevel + MinLevelStep <= playerLevel) return ShowMinLevel(_minLevel + MinLevelStep);
  ShowInfoDialog(Engine::Replace(teamMinLevelTooHighWarningLocalizedString.Text(), "{[Level]}",
                                 Engine::ToText(playerLevel / MinLevelStep * MinLevelStep)));
}

// The input fields have the same limit, so a text counts as full when it reaches the limit, not
// only beyond it.
void TeamCreateEditPanel::WarnWhenFull(const std::string& text, int limit) {
  if (_isFilling || Engine::CountUnits(text) < limit) return;
  ShowInfoDialog(Engine::Replace(teamMaxTextLimitReachedLocalizedString.Text(), "{[limit]}", Engine::ToText(limit)));
}

void TeamCreateEditPanel::ChooseLogo() {
  Signals::Get<RequestShowTeamLogoSelectionPopup>().Dispatch(
      std::make_shared<TeamLogoSelectionPopupProperties>(Action<std::string>(this, &TeamCreateEditPanel::ShowLogo)));
}

void TeamCreateEditPanel::CreateOrSave() {
  if (nameInputField->Text().empty()) return ShowInfoDialog(teamNameEmptyWarningLocalizedString);
  if (_isForEdit) {
    UI_Close();
    TeamManager::Instance()->UpdateMyTeamData(_selectedLogoIndex, nameInputField->Text(), descriptionInputField->Text(),
                                              _isOpen, _minLevel);
  } else {
    Create();
  }
  TallymetricEventHelper::SendClickEvent(GameScreenNames::Team, ClickButtonNames::CreateTeam);
}

void TeamCreateEditPanel::Create() {
  if (GlobalSaveData::PlayerGold() < TeamManager::Instance()->GetTeamCreateCost())
    return Signals::Get<RequestShowStorePopup>().Dispatch(
        std::make_shared<StorePopupProps>(true, false, Action<>(), GameScreenNames::TeamCreateOrEdit));
  // Only the level is that of the button's press. The form can change while the player chooses a name.
  const auto create = [this, minLevel = _minLevel] {
    // Clear only sets a flag, so the fields keep their texts until the form for a new team is
    // shown again.
    TeamManager::Instance()->CreateMyTeam(_selectedLogoIndex, nameInputField->Text(), descriptionInputField->Text(),
                                          _isOpen, minLevel, {this, &TeamCreateEditPanel::Clear});
  };
  Signals::Get<RequestUsernamePopup>().Dispatch({this, create}, false, true, true);
}
