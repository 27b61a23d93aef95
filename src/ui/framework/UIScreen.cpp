#include "ui/framework/UIScreen.h"

#include "foundation/signals/ScreenSignals.h"
#include "ui/framework/ATransitionComponent.h"

bool UIScreen::IsVisible() const { return GetObject().IsSetActive() && _way != Way::Out; }

void UIScreen::On_UIOPen() {
  OpenRequest.Raise(*this);
  Signals::Get<UI::Framework::NewWindowIsOpened>().Dispatch();
}

void UIScreen::Open(const std::shared_ptr<ScreenProperties>& properties) {
  if (_way == Way::Out) End();
  SetProperties(properties);
  Engine::Guarded([this] { OnPropertiesSet(); });
  if (GetObject().IsSetActive()) return;  // open already: it has its new properties
  GetObject().SetActive(true);
  OnStage(Stage::Appears);
  _isOpening = true;
  Begin(Way::In);
  Engine::Guarded([this] { On_UIOPen(); });
  _isOpening = false;
  if (_way == Way::In && _hasArrived) End();
}

void UIScreen::Hide(bool animate) {
  if (!IsVisible()) return;
  if (_way == Way::In) End();
  OnStage(Stage::Leaves);
  if (animate) return Begin(Way::Out);
  _way = Way::Out;
  End();
}

void UIScreen::Begin(Way way) {
  _way = way;
  _hasArrived = false;
  const int transition = ++_transition;
  ATransitionComponent* animation = nullptr;
  for (const auto& component : GetObject().Components()) {
    auto* found = dynamic_cast<ATransitionComponent*>(component.get());
    if (found && found->IsEnabled() && found->isOut == (way == Way::Out)) animation = found;
  }
  if (!animation) return Arrive(transition);  // none enabled: also where nobody sees the screen

  _isAnimated = true;
  OnTransition(true);
  bool runs = false;
  Engine::Guarded([&] {
    animation->Animate(GetTransform(), Action<>(this, [this, transition] { Arrive(transition); }));
    runs = true;
  });
  if (!runs) Arrive(transition);
}

void UIScreen::Arrive(int transition) {
  if (transition != _transition || _way == Way::None) return;
  // Listeners count on a screen that has been opened.
  if (_way == Way::In && _isOpening)
    _hasArrived = true;
  else
    End();
}

void UIScreen::End() {
  const Way ended = std::exchange(_way, Way::None);
  ++_transition;
  if (std::exchange(_isAnimated, false)) OnTransition(false);
  if (ended == Way::In) {
    OnStage(Stage::Stands);
    if (Inspector) Inspector(*this);
    if (!_isOpening) InTransitionFinished.Raise(*this);
    return;
  }
  GetObject().SetActive(false);
  Engine::Guarded([this] { On_UIClose(); });
  OutTransitionFinished.Raise(*this);
  OnStage(Stage::Gone);
}

// A transition ends with whatever shows it, or its input block would stay.
void UIScreen::OnSwitched(bool enabled) {
  if (!enabled && _way != Way::None) End();
}
