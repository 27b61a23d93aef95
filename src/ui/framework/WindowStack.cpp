/*
 * Decides whether a window is shown now or waits, puts it into the popup or window layer, and
 * keeps covers and shades up to date. The order of a layer's children is the stacking order, with
 * the last one in front. Windows report back through ArrangeCover and CountPopups, and the latter
 * empties the queue when no popup is active.
 */
#include "ui/framework/WindowStack.h"

#include "ui/framework/InfoDialog.h"
#include "ui/framework/UIFrame.h"

void WindowStack::Open(UIWindow& window, const std::shared_ptr<WindowProperties>& properties) {
  if (!window.Accepts(properties.get())) return;
  const bool waits = window.OptionsWith(properties.get()).windowQueuePriority == WindowPriority::Enqueue;
  // A queue that is not empty holds back newcomers too, so waiting windows keep their order. A
  // window that is visible already gets its new properties at once.
  if (waits && !window.IsVisible() && (ActivePopups() > 0 || !_waiting.empty()))
    _waiting.push_back({&window, properties});
  else
    Show(window, properties);
}

void WindowStack::Show(UIWindow& window, const std::shared_ptr<WindowProperties>& properties) {
  const WindowProperties options = window.OptionsWith(properties.get());
  Object& object = window.GetObject();
  object.SetParent(options.isPopup ? _frame.popupLayer.Get() : _frame.windowLayer.Get(), false);
  object.SetLastSibling();
  // Join goes before Open, so that the window has its stack and options when its stages are
  // reported.
  window.Join(*this, options);
  if (_frame.infoDialog) _frame.infoDialog->MakeRoom();
  window.Open(properties);
}

bool WindowStack::Forget(const UIWindow& window) {
  return std::erase_if(_waiting, [&](const Waiting& waiting) { return waiting.Window == &window; }) > 0;
}

int WindowStack::ActivePopups() const {
  int count = 0;
  for (int i = 0; i < _frame.popupLayer->ChildCount(); ++i) count += _frame.popupLayer->Child(i).IsSetActive();
  return count;
}

// Once a window is fully open, it hides the windows below it that have hideOnForegroundLost.
void WindowStack::ArrangeCover() {
  // Goes from the front to the back. With A behind B, A is covered only while B is fully open;
  // during B's transitions A stays drawn.
  bool isCovered = false;
  for (int i = _frame.windowLayer->ChildCount(); i-- > 0;) {
    auto* window = _frame.windowLayer->Child(i).Get<UIWindow>();
    if (!window || !window->GetObject().IsSetActive()) continue;
    window->SetCovered(isCovered && window->Options().hideOnForegroundLost);
    isCovered |= window->IsFullyOpen();
  }
}

// The frame's shade lies under all popups. A popup that opens over another one adds its own.
void WindowStack::ShowShades(bool shown) {
  _frame.shade->Show(shown);
  bool isOverAnother = false;
  for (int i = 0; i < _frame.popupLayer->ChildCount(); ++i) {
    auto* popup = _frame.popupLayer->Child(i).Get<UIWindow>();
    // A popup on its way out neither gets a shade nor counts as one below. Of three visible
    // popups, the second and third get their own.
    if (!popup || !popup->IsVisible()) continue;
    popup->SetDimsPopupsBelow(shown && isOverAnother);
    isOverAnother = true;
  }
}

void WindowStack::CountPopups() {
  const int count = ActivePopups();
  ShowShades(count > 0);
  _frame.PopupLayerActiveScreenCountChanged.Raise(count);
  while (!_waiting.empty() && ActivePopups() == 0) {
    // The entry leaves the queue before Show, so that a nested call cannot show it twice. A window
    // that is no popup does not raise the count, so the loop goes on to the next.
    const Waiting next = std::move(_waiting.front());
    _waiting.pop_front();
    if (next.Window) Show(*next.Window, next.Properties);
  }
}
