/*
 * Declares the popup of uncollected lives and the row that it copies for them. A row knows only
 * its own life and reports a press through its event, while the popup keeps the rows, sets the
 * texts and asks for the collection.
 */
#pragma once
#include <vector>

#include "engine/text/LocalisedText.h"
#include "social/teams/TeamBackendPlatform.h"
#include "ui/framework/AWindowController.h"
#include "ui/popups/BasePopupController.h"

// A life from a team mate.
class TeamFreeLivesUIItem : public Component {
 public:
  Ref<Engine::Label> nameText;
  Ref<GenericButton> addButton;
  Event<::TeamHealthStore> OnAddButtonClicked;
  ::TeamHealthStore TeamHealthStore;

  void Show(const ::TeamHealthStore& life);
  void OnCreated() override;

 private:
  BOOST_DESCRIBE_CLASS(TeamFreeLivesUIItem, (Component), (nameText, addButton), (), ())
};

// Lists the lives that team mates have sent, to be collected one by one.
class TeamFreeLivesPopup : public AWindowController<> {
 public:
  Ref<BasePopupController> basePopupController;
  // The template must carry a TeamFreeLivesUIItem, since the popup looks for one on each copy.
  Ref<Object> teamFreeLivesUIItemParent, teamFreeLivesUIItemTemplate;
  Ref<Object> allCollectedPicture;  // in place of the rows
  Ref<Engine::Label> freeLivesCountText, explanationText;
  Engine::LocalisedText livesWaitLocalizedString, allCollectedLocalizedString;

 protected:
  void AddListeners() override;
  void On_UIOPen() override;

 private:
  void ArrangeFreeLives();

  // Grows to the largest number of lives listed so far and does not shrink; surplus rows are
  // inactive.
  std::vector<Ref<TeamFreeLivesUIItem>> _teamFreeLivesUIItems;
  BOOST_DESCRIBE_CLASS(TeamFreeLivesPopup, (AWindowController<>),
                       (basePopupController, teamFreeLivesUIItemParent, teamFreeLivesUIItemTemplate, freeLivesCountText,
                        explanationText, allCollectedPicture, livesWaitLocalizedString, allCollectedLocalizedString),
                       (), ())
};
