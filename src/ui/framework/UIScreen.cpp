/*
 * Takes a screen through opening and closing, with an optional transition each way. Open and Hide
 * call Begin, which starts an animation or arrives at once, and Arrive leads to End, which settles
 * the state and tells listeners. _direction names the running transition and is None at rest.
 * _transition changes at each Begin and End, so a callback from an earlier run is recognized and
 * ignored.
 */
#include "ui/framework/UIScreen.h"

#include "foundation/signals/ScreenSignals.h"
#include "ui/framework/ATransitionComponent.h"

// A screen that is on its way out still has an active object but no longer counts as visible.
bool UIScreen::IsVisible() const { return GetObject().IsSetActive() && _direction != TransitionDirection::Out; }

void UIScreen::On_UIOPen() {
  OpenRequest.Raise(*this);
  Signals::Get<UI::Framework::NewWindowIsOpened>().Dispatch();
}

void UIScreen::Open(const std::shared_ptr<ScreenProperties>& properties) {
  // Finishes a running out-transition first. Otherwise the object would still be active and the
  // screen would only take the properties, then vanish.
  if (_direction == TransitionDirection::Out) End();
  SetProperties(properties);
  Engine::Guarded([this] { OnPropertiesSet(); });
  if (GetObject().IsSetActive()) return;  // an open screen only takes the new properties
  GetObject().SetActive(true);
  _openingFrame = Time::Frame();
  OnStage(Stage::Appears);
  _isOpening = true;
  Begin(TransitionDirection::In);
  Engine::Guarded([this] { On_UIOPen(); });
  _isOpening = false;
  // An arrival during Begin or On_UIOPen was only noted, so it is completed here. If On_UIOPen hid
  // the screen, the direction is None by now and nothing more happens.
  if (_direction == TransitionDirection::In && _hasArrived) End();
}

void UIScreen::Hide(bool animate) {
  if (!IsVisible()) return;
  if (_direction == TransitionDirection::In) End();
  OnStage(Stage::Leaves);
  if (animate && _openingFrame != Time::Frame()) return Begin(TransitionDirection::Out);  // somebody has seen it
  _direction = TransitionDirection::Out;
  End();
}

void UIScreen::Begin(TransitionDirection direction) {
  _direction = direction;
  _hasArrived = false;
  const int transition = ++_transition;
  ATransitionComponent* animation = nullptr;
  for (const auto& component : GetObject().Components()) {
    auto* found = dynamic_cast<ATransitionComponent*>(component.get());
    // If several enabled transitions fit the direction, the last one is used.
    if (found && found->IsEnabled() && found->isOut == (direction == TransitionDirection::Out)) animation = found;
  }
  if (!animation) return Arrive(transition);  // no transition is enabled, or the screen's layer is inactive

  _isAnimated = true;
  OnTransition(true);
  bool runs = false;
  Engine::Guarded([&] {
    animation->Animate(GetTransform(), Action<>(this, [this, transition] { Arrive(transition); }));
    runs = true;
  });
  // If Animate doesn't get to its end, the screen arrives at once instead of waiting for a
  // callback that may not come. If the callback did run, _transition may have moved on and this
  // call does nothing.
  if (!runs) Arrive(transition);
}

void UIScreen::Arrive(int transition) {
  if (transition != _transition || _direction == TransitionDirection::None) return;
  // Listeners expect On_UIOPen to have run before the transition ends.
  if (_direction == TransitionDirection::In && _isOpening)
    _hasArrived = true;
  else
    End();
}

void UIScreen::End() {
  // Direction and number change before anything else is called, so a nested OnSwitched or a late
  // callback finds no transition to end.
  const TransitionDirection ended = std::exchange(_direction, TransitionDirection::None);
  ++_transition;
  if (std::exchange(_isAnimated, false)) OnTransition(false);
  if (ended == TransitionDirection::In) {
    OnStage(Stage::Opened);
    if (Inspector) Inspector(*this);
    // While Open is still running this event is held back, so a screen that is hidden from within
    // On_UIOPen never reports a finished opening.
    if (!_isOpening) InTransitionFinished.Raise(*this);
    return;
  }
  GetObject().SetActive(false);
  Engine::Guarded([this] { On_UIClose(); });
  OutTransitionFinished.Raise(*this);
  OnStage(Stage::Gone);
}

// Ends the transition when the screen's layer is deactivated; otherwise its input block would stay.
void UIScreen::OnSwitched(bool enabled) {
  if (!enabled && _direction != TransitionDirection::None) End();
}
