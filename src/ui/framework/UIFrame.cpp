/*
 * Creates screens from their templates on demand, keeps them by id and routes opening and closing.
 * RegisterScreen is the one place where a screen is made: it returns the known instance or copies
 * the template, inactive, into the window layer. Windows then go through the window stack, while
 * panels are opened here and sorted among their siblings by Place. A screen's own close request
 * comes back to the frame, so it takes the same path as a close by id.
 */
#include "ui/framework/UIFrame.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/assets/Templates.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/PointerRouter.h"
#include "foundation/signals/ScreenSignals.h"
#include "sdk/core/MarketingSDK.h"
#include "ui/framework/InfoDialog.h"
#include "ui/framework/UIFrameHelper.h"

ENGINE_COMPONENT(UIFrame);

void UIFrame::OnCreated() {
  UIFrameHelper::Use(*this);
  MarketingSDK::InfoDialog = Action<std::string>(infoDialog.Get(), &InfoDialog::ShowInfoMessage);
  Engine::Templates::Current().Reloaded.Add(this, &UIFrame::OnTemplatesReloaded);
}

// The screens that are created when they first open are created again at their next opening.
void UIFrame::OnTemplatesReloaded() {
  // The call to Catalog() below reads the folder again. Clearing _missing gives ids that had no
  // usable template another try.
  _catalog.reset();
  _missing.clear();
  for (const std::string& id : Catalog().Ids(ScreenCreation::OnDemand))
    if (_screens.contains(id)) _outdated.insert(id);
}

UIScreen* UIFrame::FindScreen(const std::string& screenId) const {
  const auto found = _screens.find(screenId);
  return found == _screens.end() ? nullptr : found->second.Get();
}

const ScreenCatalog& UIFrame::Catalog() { return _catalog ? *_catalog : _catalog.emplace(); }

UIScreen* UIFrame::RegisterScreen(const std::string& screenId) {
  if (UIScreen* known = FindScreen(screenId)) {
    // An outdated screen that is still open is kept and stays marked, so it is replaced at a later
    // opening, once it is closed.
    if (!_outdated.contains(screenId) || known->GetObject().IsSetActive()) return known;
    known->GetObject().Destroy();
  }
  _outdated.erase(screenId);
  // An id that failed before returns here without another search or log entry, until the templates
  // are reloaded.
  if (_missing.contains(screenId)) return nullptr;
  const std::string* path = Catalog().FindPath(screenId);
  const Ref<Object> made = Engine::Templates::Find(path ? *path : "screens/" + screenId);  // logs a missing one
  if (!made || !made->Get<UIScreen>()) {
    if (made) Log::Error("screens/{} has no screen on its root", screenId);
    _missing.insert(screenId);
    return nullptr;
  }
  // The screen subscribes to its signals now, while it is still inactive.
  Object& object = made->CopyWith(windowLayer.Get(), [&](Object& copy) {
    copy.SetName(screenId);
    copy.SetLayer(RenderLayer, true);
    copy.SetActive(false);
  });
  UIScreen& screen = *object.Get<UIScreen>();
  _screens[screenId] = screen;
  // Panels move from the window layer to their own layer at once, even if they are never shown.
  if (auto* panel = dynamic_cast<UIPanel*>(&screen)) Place(*panel);
  // A window must pass through Close so that the stack is asked to forget it. A request from a
  // window that is closed already gives no warning.
  screen.CloseRequest.Add(this, [this](UIScreen& closing) {
    if (auto* window = dynamic_cast<UIWindow*>(&closing))
      Close(*window, true);
    else
      closing.Hide();
  });
  return &screen;
}

// Returns null both when the screen can't be made and when it isn't a T. Only the second case is
// logged here.
template <class T>
T* UIFrame::Registered(const std::string& screenId) {
  UIScreen* screen = RegisterScreen(screenId);
  T* found = dynamic_cast<T*>(screen);
  if (screen && !found) Log::Error("{} is another kind of screen", screenId);
  return found;
}

void UIFrame::OpenWindow(const std::string& screenId, const std::shared_ptr<WindowProperties>& properties) {
  if (auto* window = Registered<UIWindow>(screenId)) _windows.Open(*window, properties);
}

void UIFrame::ShowPanel(const std::string& screenId, const std::shared_ptr<PanelProperties>& properties) {
  if (auto* panel = Registered<UIPanel>(screenId)) Show(*panel, properties);
}

void UIFrame::ShowScreen(const std::string& screenId, const std::shared_ptr<ScreenProperties>& properties) {
  UIScreen* screen = RegisterScreen(screenId);
  if (!screen) return Log::Error("Tried to open Screen id {0} but it's not registered as Window or Panel!", screenId);
  // The static casts below check nothing themselves, so Accepts has to be asked first.
  if (!screen->Accepts(properties.get())) return;
  if (auto* window = dynamic_cast<UIWindow*>(screen))
    _windows.Open(*window, std::static_pointer_cast<WindowProperties>(properties));
  else
    Show(dynamic_cast<UIPanel&>(*screen), std::static_pointer_cast<PanelProperties>(properties));
}

void UIFrame::Show(UIPanel& panel, const std::shared_ptr<PanelProperties>& properties) {
  if (!panel.Accepts(properties.get())) return;
  panel.Open(properties);
  // Placing it again after Open puts a panel that was shown before on top of its equals.
  Place(panel);
}

// Sorts pages by index and panels by priority. Among equals the one shown last is on top.
void UIFrame::Place(UIPanel& panel) {
  const bool isPage = panel.PageIndex() >= 0;
  const auto rank = [isPage](const UIPanel& of) { return isPage ? of.PageIndex() : of.Priority(); };
  Object &layer = isPage ? *pages : *panelLayer, &object = panel.GetObject();
  object.SetParent(&layer, false);
  // As the last sibling the panel itself is left out of the loop, which stops one child short of
  // the end.
  object.SetLastSibling();
  int index = 0;
  for (int i = 0; i + 1 < layer.ChildCount(); ++i) {
    const auto* other = layer.Child(i).Get<UIPanel>();
    // The index ends up one past the last child that ranks no higher. With priorities 0, 5, 5, 9 a
    // new 5 gets index 3, between the second 5 and the 9. A child that isn't a panel counts as
    // lower.
    if (!other || rank(*other) <= rank(panel)) index = i + 1;
  }
  object.SetSiblingIndex(index);
}

void UIFrame::CloseWindow(const std::string& screenId, bool ignoreAlreadyHiddenError) {
  if (auto* window = dynamic_cast<UIWindow*>(FindScreen(screenId))) Close(*window, ignoreAlreadyHiddenError);
}

void UIFrame::Close(UIWindow& window, bool ignoreAlreadyHiddenError) {
  // When the stack reports that it dealt with the window, nothing is left to do. Otherwise the
  // window is hidden directly.
  if (_windows.Forget(window)) return;
  if (!window.GetObject().IsSetActive() && !ignoreAlreadyHiddenError)
    Log::Warning("{} is closed already", window.ScreenId());
  window.Hide();
}

void UIFrame::HidePanel(const std::string& screenId) {
  if (auto* panel = dynamic_cast<UIPanel*>(FindScreen(screenId))) panel->Hide();
}

void UIFrame::HideScreen(const std::string& screenId) {
  // An id belongs to either a window or a panel, and each call ignores the other kind.
  CloseWindow(screenId);
  HidePanel(screenId);
}

void UIFrame::HideAll(bool animate) {
  _windows.ForgetAll();
  const auto screens = _screens;  // a copy, because closing a screen may create another
  for (const auto& [screenId, screen] : screens)
    if (screen) screen->Hide(animate);
}

void UIFrame::SetBlocked(bool blocked) {
  // Touches in progress are cancelled only on the change to blocked, not when a block is repeated.
  if (blocked && !_isBlocked) Engine::PointerRouter::Current().Cancel();
  _isBlocked = blocked;
  // The main canvas must carry a CanvasGroup and the window layer a Canvas, since neither pointer
  // is checked.
  mainCanvas->GetObject().Get<Engine::CanvasGroup>()->takesTouches = !blocked;
  windowLayer->Get<Engine::Canvas>()->takesTouches = !blocked;
  // The signal carries whether input is allowed: false when the frame becomes blocked.
  Signals::Get<UIFrameInputBlocked>().Dispatch(!blocked);
}
