/*
 * Merges the options of a window, gives it a touch catcher behind its content where they ask for
 * one, and passes its stages on to the stack. Join stores the stack and the options, and the
 * background touch, the back key and the popup count all depend on them.
 */
#include "ui/framework/UIWindow.h"

#include "engine/assets/Templates.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Graphic.h"
#include "engine/canvas/Pointer.h"
#include "foundation/signals/ScreenSignals.h"
#include "ui/framework/ScreenShade.h"
#include "ui/framework/WindowStack.h"

namespace {

// An invisible graphic that takes every touch outside a window. It is a child of the window, so the window's cut-outs
// let touches through it too.
class WindowBackground : public Engine::Graphic, public Engine::ClickHandler {
 public:
  void OnPointerClick(Engine::PointerEvent&) override { GetObject().GetInParents<UIWindow>()->PressBackground(); }

 protected:
  void BuildMesh(Engine::Mesh&) override {}
  void Draw(Engine::DrawList&, Color) override {}
};

constexpr Vec2 MoreThanAnyScreen(8000, 8000);

}  // namespace

// The flags are or-ed, so an opener can switch an option on but not off. The larger priority wins:
// ForceForeground is 0 and Enqueue is 1, so either side can make the window wait.
WindowProperties UIWindow::OptionsWith(const WindowProperties* given) const {
  WindowProperties options = TemplateOptions();
  if (!given) return options;
  options.hideOnForegroundLost |= given->hideOnForegroundLost;
  options.isPopup |= given->isPopup;
  options.closeOnBackgroundClick |= given->closeOnBackgroundClick;
  options.windowQueuePriority = std::max(options.windowQueuePriority, given->windowQueuePriority);
  return options;
}

void UIWindow::Join(WindowStack& stack, const WindowProperties& options) {
  _stack = &stack;
  _options = options;
  // Windows are reused, so the background is made once and then kept, even if a later opening does
  // not need it. PressBackground therefore checks the current options.
  if (_background || !(options.isPopup || options.closeOnBackgroundClick)) return;
  Object& background = Object::New("background", &GetObject());
  // As first sibling it lies behind the window's content, which would otherwise lose its touches
  // to it.
  background.SetFirstSibling();
  background.GetRect().SetSize(MoreThanAnyScreen);
  background.Add<WindowBackground>();
  _background = background;
}

void UIWindow::SetDimsPopupsBelow(bool dims) {
  if (dims && !_shade && _background)
    _shade = Engine::Templates::Find("ui/Shade")
                 ->CopyWith(_background.Get(), [this](Object& copy) { copy.SetLayer(GetObject().Layer()); })
                 .Get<ScreenShade>();
  if (_shade) _shade->GetObject().SetActive(dims);
}

void UIWindow::PressBackground() {
  // A window in its out-transition is not visible, so a second tap does not ask it to close again.
  if (_options.closeOnBackgroundClick && IsVisible()) On_BackgroundClickClose();
}

bool UIWindow::OnBackKey() {
  PressBackground();
  return _options.closeOnBackgroundClick || _options.isPopup;
}

void UIWindow::SetCovered(bool covered) {
  auto* canvas = GetObject().Get<Engine::Canvas>();
  // Without a canvas the window was never covered, so there is nothing to undo.
  if (!canvas && !covered) return;
  if (!canvas) canvas = &GetObject().Add<Engine::Canvas>();
  canvas->SetOn(!covered);
}

void UIWindow::OnStage(Stage stage) {
  if (!_stack) return;
  // CountPopups comes last because it may show waiting windows.
  _stack->ArrangeCover();
  if (IsPopup() && (stage == Stage::Appears || stage == Stage::Gone)) _stack->CountPopups();
}

void UIWindow::OnTransition(bool runs) {
  Engine::Guarded([&] { Signals::Get<UIManagerChangeUserInputBlocking>().Dispatch(ScreenId(), runs); });
}
