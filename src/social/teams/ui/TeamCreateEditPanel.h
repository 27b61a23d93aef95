/*
 * Declares the team form and the properties that carry a team into its popup. The public
 * references, colours and texts make up the visible form, while private fields hold the entries
 * that are not read back from a control: logo, type and minimum level. A page that embeds the form
 * calls Show itself, and Clear beforehand if the form should come up empty.
 */
#pragma once
#include <memory>
#include <string>

#include "engine/canvas/TextField.h"
#include "engine/text/LocalisedText.h"
#include "ui/framework/AWindowController.h"
#include "ui/popups/BasePopupController.h"
#include "ui/widgets/images/AdvancedImage.h"

class TeamData;

class TeamCreateEditPanelProperties : public WindowProperties {
 public:
  // The leading :: names the class, since plain TeamData is the member inside this type. Without a
  // team the member is null, and Show then keeps the form's present values.
  explicit TeamCreateEditPanelProperties(std::shared_ptr<::TeamData> team = nullptr) : TeamData(std::move(team)) {}
  std::shared_ptr<::TeamData> TeamData;  // the team to edit
};

// The form for a new team, in the team page, and the same form as a popup that edits the player's team.
class TeamCreateEditPanel : public AWindowController<TeamCreateEditPanelProperties> {
 public:
  Ref<BasePopupController> basePopupController;
  Ref<AdvancedImage> logoImage;
  Ref<GenericButton> logoChooseButton, typePreviousButton, typeNextButton, minLevelPreviousButton, minLevelNextButton,
      createOrSaveButton;
  Ref<Engine::TextField> nameInputField, descriptionInputField;
  Ref<Engine::Label> typeText, minLevelText, createCostText;
  Color typeOpenTextColor, typeClosedTextColor;
  Engine::LocalisedText teamTypeOpenLocalizedString, teamTypeClosedLocalizedString, teamNameEmptyWarningLocalizedString,
      teamMinLevelTooHighWarningLocalizedString, teamMaxTextLimitReachedLocalizedString;

  void Show(bool isForEdit, const std::shared_ptr<TeamData>& teamData);
  void Clear() { _shouldClear = true; }  // at the next showing of the form for a new team

  // The panel checks these two references before it uses them. The other ones are used without a
  // check and must be bound.
  static constexpr Engine::Note Notes[] = {{"basePopupController", Engine::MayBeUnbound},
                                           {"createCostText", Engine::MayBeUnbound}};

 protected:
  void AddListeners() override;
  void On_UIOPen() override;
  bool OnBackKey() override {  // a touch outside would lose the texts too easily
    UI_Close();
    return true;
  }

 private:
  // Used by both arrows and by the rounding in RaiseMinLevel, which keeps the level named in the
  // dialog reachable by the buttons.
  static constexpr int MinLevelStep = 50;

  void Fill(const std::string& logoId, const std::string& name, const std::string& description, bool isOpen,
            int minLevel);
  void ShowLogo(const std::string& logoId);
  void ShowType(bool isOpen);
  void ShowMinLevel(int level);
  void RaiseMinLevel();
  void WarnWhenFull(const std::string& text, int limit);
  void ChooseLogo();
  void CreateOrSave();
  void Create();

  // _shouldClear stays set until the next showing for a new team, which resets it. _isFilling is
  // true only while Fill sets the two texts.
  bool _shouldClear = false, _isForEdit = false, _isFilling = false;
  bool _isOpen = true;
  int _minLevel = 0;
  // The logo's id as text, not a number, despite the name.
  std::string _selectedLogoIndex;

  using Base = AWindowController<TeamCreateEditPanelProperties>;
  BOOST_DESCRIBE_CLASS(TeamCreateEditPanel, (Base),
                       (basePopupController, logoImage, logoChooseButton, nameInputField, descriptionInputField,
                        typePreviousButton, typeNextButton, typeText, minLevelPreviousButton, minLevelNextButton,
                        minLevelText, createCostText, createOrSaveButton, typeOpenTextColor, typeClosedTextColor,
                        teamTypeOpenLocalizedString, teamTypeClosedLocalizedString, teamNameEmptyWarningLocalizedString,
                        teamMinLevelTooHighWarningLocalizedString, teamMaxTextLimitReachedLocalizedString),
                       (), ())
};
