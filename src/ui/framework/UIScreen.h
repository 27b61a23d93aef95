#pragma once
#include <memory>
#include <string>

#include "engine/base/Describe.h"
#include "engine/objects/Object.h"
#include "foundation/Names.h"
#include "ui/framework/ScreenProperties.h"

class ATransitionComponent;

// The frame's interface to a screen. A screen is created once from its template (see ScreenCatalog) and then reused for
// every opening. Screens derive from AWindowController or APanelController.
class UIScreen : public Component {
 public:
  const std::string& ScreenId() const { return GetObject().Name(); }
  bool IsVisible() const;  // open, and not in its out-transition
  bool IsFullyOpen() const { return IsVisible() && _direction == TransitionDirection::None; }

  void Hide(bool animate = true);

  Event<UIScreen&> OpenRequest, CloseRequest;
  Event<UIScreen&> InTransitionFinished, OutTransitionFinished;  // also when there is no transition

  // Tests set this to inspect every screen that has finished opening.
  static inline void (*Inspector)(UIScreen& screen) = nullptr;

  // An override of these two must call the base.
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

  enum class Stage { Appears, Opened, Leaves, Gone };
  virtual void OnStage(Stage) {}
  virtual void OnTransition(bool /*runs*/) {}
  virtual void SetProperties(const std::shared_ptr<ScreenProperties>& properties) = 0;
  void OnSwitched(bool enabled) override;

 private:
  enum class TransitionDirection { None, In, Out };
  void Begin(TransitionDirection direction);
  void Arrive(int transition);
  void End();

  TransitionDirection _direction = TransitionDirection::None;
  std::int64_t _openingFrame = -1;
  int _transition = 0;  // a serial number, so that the late end of an earlier transition is ignored
  bool _isAnimated = false, _isOpening = false, _hasArrived = false;
  BOOST_DESCRIBE_CLASS(UIScreen, (Component), (), (), ())
};
