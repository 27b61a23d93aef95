#pragma once
#include <memory>
#include <string>

#include "engine/base/Describe.h"
#include "engine/objects/Object.h"
#include "foundation/Names.h"
#include "ui/framework/ScreenProperties.h"

class ATransitionComponent;

// What the frame knows of a screen. It is made once, from the template "screens/<feature>/<ScreenId>", and then opened and closed
// as often as it is asked for. Screens derive from AWindowController or APanelController.
class UIScreen : public Component {
 public:
  const std::string& ScreenId() const { return GetObject().Name(); }
  bool IsVisible() const;  // open, and not on its way out
  bool Stands() const { return IsVisible() && _way == Way::None; }  // nor on its way in

  void Hide(bool animate = true);

  Event<UIScreen&> OpenRequest, CloseRequest;
  Event<UIScreen&> InTransitionFinished, OutTransitionFinished;  // also when there is no transition

  // Tests set this to inspect every screen that has finished opening.
  static inline void (*Inspector)(UIScreen& screen) = nullptr;

  // Whoever overrides these two calls them as well.
  void OnCreated() override { AddListeners(); }
  void OnDestroyed() override { RemoveListeners(); }

  // For the frame.
  virtual bool Accepts(const ScreenProperties* properties) const = 0;
  void Open(const std::shared_ptr<ScreenProperties>& properties);

 protected:
  virtual void AddListeners() {}
  virtual void RemoveListeners() {}
  virtual void OnPropertiesSet() {}  // also while the screen is open already
  virtual void On_UIOPen();
  virtual void On_UIClose() {}

  enum class Stage { Appears, Stands, Leaves, Gone };
  virtual void OnStage(Stage) {}
  virtual void OnTransition(bool /*runs*/) {}
  virtual void SetProperties(const std::shared_ptr<ScreenProperties>& properties) = 0;
  void OnSwitched(bool enabled) override;

 private:
  enum class Way { None, In, Out };
  void Begin(Way way);
  void Arrive(int transition);
  void End();

  Way _way = Way::None;
  int _transition = 0;  // counts them, so that a late end of an earlier one does nothing
  bool _isAnimated = false, _isOpening = false, _hasArrived = false;
  BOOST_DESCRIBE_CLASS(UIScreen, (Component), (), (), ())
};
