#pragma once
#include "engine/canvas/Canvas.h"
#include "events/framework/IBaseEventManager.h"
#include "ui/widgets/controls/GenericButton.h"

// Base of the floating buttons of the home page. A feature adds its button with a HomePageElement.
// STAND-IN: only showing, hiding and the priority; texts, teaser look, claim state and animations are missing.
class AEventButton : public Component {
 public:
  Ref<GenericButton> genericButton;
  Ref<Object> exclamationSignRT;
  Ref<Engine::Canvas> canvas;

  Event<AEventButton&> OnActiveStateChanged;

  virtual IBaseEventManager* BaseEventManager() const = 0;
  virtual int UnlockLevelUsedByForeshadowing() const { return 0; }

  virtual void CheckForShow();
  void Show(EventButtonShowType eventButtonShowType);
  void Hide();
  bool IsActive() const { return _isActive; }
  EventButtonShowType ShowType() const { return _showType; }
  void ActiveStateChanged() { OnActiveStateChanged.Raise(*this); }
  float GetFloatingEventButtonPriority() const;
  void ChangeCanvasOverridingState(bool shouldOverrideSorting);

  void OnCreated() override;

 protected:
  virtual void AddListeners() {}
  virtual void OnGenericButtonClicked() = 0;
  virtual void UpdateView() = 0;
  void ChangeExclamationSignState(bool showExclamationSign);

 private:
  EventButtonShowType _showType = EventButtonShowType::Normal;
  bool _isActive = false;

  BOOST_DESCRIBE_CLASS(AEventButton, (Component), (genericButton, exclamationSignRT, canvas), (), ())
};
