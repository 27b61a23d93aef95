/*
 * Lets a caller open a list of logos and get the chosen id back. The caller puts a callback into
 * the properties; a cell raises OnSelected with its id, and the popup turns that into a call of
 * the callback and closes.
 */
#pragma once
#include <string>
#include <vector>

#include "ui/framework/AWindowController.h"
#include "ui/popups/BasePopupController.h"
#include "ui/widgets/images/AdvancedImage.h"
#include "ui/widgets/images/TeamSpriteData.h"

class TeamLogoSelectionPopupProperties : public WindowProperties {
 public:
  explicit TeamLogoSelectionPopupProperties(Action<std::string> callBack = {}) : CallBack(std::move(callBack)) {}
  Action<std::string> CallBack;  // gets the id of the chosen logo
};

// A logo that can be chosen.
class TeamLogoSelectionUIItem : public Component {
 public:
  Ref<AdvancedImage> logoImage;
  Ref<GenericButton> genericButton;
  Event<std::string> OnSelected;

  void UpdateView(const std::string& logoId, const TeamSpriteData& logo);
  void OnCreated() override;

 private:
  // The id of the logo shown, empty until the first UpdateView.
  std::string _spriteIndex;
  BOOST_DESCRIBE_CLASS(TeamLogoSelectionUIItem, (Component), (logoImage, genericButton), (), ())
};

// Lets the player choose the logo of a team.
class TeamLogoSelectionPopup : public AWindowController<TeamLogoSelectionPopupProperties> {
 public:
  Ref<BasePopupController> basePopupController;
  Ref<Object> teamLogoSelectionUIItemTemplate, teamLogoSelectionParentTransform;

 protected:
  void AddListeners() override;
  void On_UIOPen() override;

 private:
  // Meant to run only while there are no cells, as a second run would add a second set.
  void MakeCells();

  // Made once and refilled at each opening.
  std::vector<Ref<TeamLogoSelectionUIItem>> _teamLogoSelectionUIItems;

  using Base = AWindowController<TeamLogoSelectionPopupProperties>;
  BOOST_DESCRIBE_CLASS(TeamLogoSelectionPopup, (Base),
                       (basePopupController, teamLogoSelectionUIItemTemplate, teamLogoSelectionParentTransform), (), ())
};
