#pragma once
#include <map>
#include <vector>

#include "engine/objects/Object.h"
#include "foundation/Names.h"
#include "ui/menu/floating/HomePageElement.h"

class AEventButton;

// Creates the buttons that features have registered with a HomePageElement, and decides which of them the home page
// shows and in which order.
class MainMenuFloatingButtonController : public Component {
 public:
  Ref<Object> leftColumn, rightColumn, topBar;

  void MainMenuPanelOnUIOpen();
  void FoldColumns();
  // Null, with an error in the log, for a type that no feature has registered.
  AEventButton* GetEventButton(KnotwellEventType type) const;

  void AddRegisteredElements();
  // Moves an object into its slot and manages the button in it.
  void Add(Object& element, const HomePageElement::Description& description);

  void OnCreated() override;

 private:
  using Buttons = std::vector<Ref<AEventButton>>;

  Object& ParentFor(HomeSlot slot) const;
  void ConnectManagers();
  void ArrangeAllEventButtons();
  void ArrangeFloatingButtonsSorting();
  void CheckForForeshadowing();
  void CheckSorting(Buttons& buttons, const Ref<Object>& column);
  void SetUnfolded(const Ref<Object>& column, bool isUnfolded);
  void StartTutorial(KnotwellEventType type, const char* blockReason);
  void ShowTutorial(KnotwellEventType type);

  Buttons _leftEventButtons, _rightEventButtons;
  Buttons _allEventButtons;  // in the order in which they are considered as teasers
  std::map<KnotwellEventType, Ref<AEventButton>> _buttonsByType;
  bool _isArranging = false;

  BOOST_DESCRIBE_CLASS(MainMenuFloatingButtonController, (Component), (leftColumn, rightColumn, topBar), (), ())
};
