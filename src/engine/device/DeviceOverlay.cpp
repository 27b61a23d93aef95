/*
 * Decides on each step which of the device's own views are needed, and runs the text line and the
 * debug list. The views are copied from a template when one is first needed, and then switched on
 * and off by the state of their services. The debug list mirrors the panel's items as rows and
 * sends taps and typed texts back through the items' own functions, with rejections shown as a
 * message.
 */
#include "engine/device/DeviceOverlay.h"

#include <algorithm>
#include <cmath>

#include "engine/assets/RegisterComponent.h"
#include "engine/assets/Templates.h"
#include "engine/base/Text.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/Canvases.h"
#include "engine/canvas/Graphic.h"
#include "engine/canvas/PointerRouter.h"
#include "engine/device/Ads.h"
#include "engine/device/Alert.h"
#include "engine/device/ProductStore.h"
#include "engine/frame/Time.h"
#include "engine/input/Touches.h"
#include "engine/objects/Objects.h"

namespace Engine {

DeviceOverlay::DeviceOverlay(Loop& loop) : Service(loop) {
  loop.In(Phase::Queue).Add(this, &DeviceOverlay::Step);
  loop.Get<ProductStore>().asksPlayer = loop.Get<Ads>().asksPlayer = true;
}

void DeviceOverlay::Step() {
  const bool isWriting = Keyboard::Current().IsOpen(), isDebugging = DebugPanel::Current().IsOpen();
  const bool isSelling = ProductStore::Current().ProductAwaitingAnswer(), isPlayingAd = Ads::Current().IsPlaying();
  const bool isAlerting = Alert::Current().Shown();
  const bool isNeeded = isWriting || isDebugging || isSelling || isPlayingAd || isAlerting;
  if (!_root) {
    // Nothing is copied until a view is needed. If the template is not found, the next step tries
    // again.
    const Ref<Object> overlay = isNeeded ? Templates::Find("device/Overlay") : nullptr;
    if (!overlay) return;
    _root = overlay->Copy(&Objects::Current().Root());
    _keyboard = _root->Find("canvas/keyboard");
    _panel = _root->Find("canvas/debug");
    _store = _root->Find("canvas/storeDialog");
    _ad = _root->Find("canvas/adDialog");
    _alert = _root->Find("canvas/alertDialog");
  }
  _keyboard->SetActive(isWriting);
  _panel->SetActive(isDebugging);
  _store->SetActive(isSelling);
  _ad->SetActive(isPlayingAd);
  _alert->SetActive(isAlerting);
  // The root comes last, so views that are not needed are already off when it is switched on.
  _root->SetActive(isNeeded);
}

bool TakeBackKey() {
  const bool isPressed = Touches::Current().WasPressed(Key::Back);
  if (isPressed) Touches::Current().Spend(Key::Back);
  return isPressed;
}

void KeyboardLine::Finish() { Keyboard::Current().Finish(); }
void KeyboardLine::Leave() { Keyboard::Current().Finish(KeyboardState::LostFocus); }

void KeyboardLine::OnPointerDown(PointerEvent& event) {
  if (event.target != &GetObject()) return;  // the line itself
  // Hidden for the hit test, which could otherwise find the line itself. It stays hidden for
  // PressAgain, so the repeated press can reach the control below.
  GetObject().SetActive(false);
  const Graphic* hit = Canvases::Current().Hit(event.position);
  const Control* control = hit ? hit->GetObject().GetInParents<Control>() : nullptr;
  if (!control || !control->IsInteractable()) return GetObject().SetActive(true);
  Leave();
  PointerRouter::Current().PressAgain();
}

void KeyboardLine::OnFrame() {
  const KeyboardText* writing = Keyboard::Current().Text();
  if (!writing) return;
  // True in the first half of each second, at 12.3 but not at 12.7, which makes the caret blink.
  std::string shown = writing->Shown(std::fmod(Time::UnscaledNow(), 1.0) < 0.5);
  if (label->text != shown) label->text = std::move(shown);
  label->isSelected = writing->isAllSelected;
}

void DebugList::Close() { DebugPanel::Current().SetOpen(false); }

void DebugList::OnFrame() {
  if (TakeBackKey()) Close();
  // Done before the values are read below, so a typed change shows in this frame.
  ReadKeyboard();
  const std::vector<DebugPanel::Group> groups = DebugPanel::Current().Groups();
  std::vector<DebugPanel::Item> items;
  for (const DebugPanel::Group& group : groups) {
    // The null stands for the title row and keeps indices equal to child positions: groups of two
    // items and one give null, a, b, null, c, and c is child 4.
    items.push_back(nullptr);
    items.insert(items.end(), group.Items.begin(), group.Items.end());
  }
  // Items are compared by pointer, so rows are rebuilt when items come or go, not when a text or
  // value changes.
  if (items != _items) {
    _items = std::move(items);
    while (rows->ChildCount() > 0) rows->Child(rows->ChildCount() - 1).DestroyNow();
    for (const DebugPanel::Group& group : groups) {
      title->Copy(rows.Get()).Get<Label>()->text = group.Title;
      for (const DebugPanel::Item& item : group.Items) AddRow(item);
    }
  }
  for (std::size_t i = 0; i < _items.size(); ++i) {
    if (!_items[i]) continue;
    std::string& shown = rows->Child(static_cast<int>(i)).Find("value")->Get<Label>()->text;
    if (std::string value = _items[i]->Value(); shown != value) shown = std::move(value);
  }
}

void DebugList::AddRow(const DebugPanel::Item& item) {
  Object& made = row->Copy(rows.Get());
  made.SetName(item->title);
  made.Find("title")->Get<Label>()->text = item->title;
  const bool isNumber = item->get && !item->isSwitch;
  const auto prepare = [&](const char* name, bool isShown, int way) {
    Object& button = *made.Find(name);
    button.SetActive(isShown);
    // The handler holds its own shared pointer, so the item lives as long as the button can call
    // it.
    button.Get<Button>()->Clicked.Add(this, [this, item, way] { Press(*item, way); });
  };
  prepare("less", isNumber, -1);
  prepare("more", isNumber, 1);
  prepare("go", !isNumber && !item->IsLine(), 1);
  if (item->isSwitch) made.Find("go/label")->Get<Label>()->text = "Switch";
  if (!isNumber && !item->command) return;
  made.Find("edit")->SetActive(true);
  made.Find("edit")->Get<Button>()->Clicked.Add(this, [this, item] {
    _editedItem = item;
    _editedText = Keyboard::Current().Open("");
  });
}

void DebugList::Press(const DebugItem& item, int way) {
  Apply(item, [&] {
    if (!item.set) return item.Use("");
    // A value of 9.5 with step 1 and maximum 10 stops at 10. A switch gets the opposite of its
    // current state.
    item.set(item.isSwitch ? item.get() == 0 : std::clamp(item.get() + way * item.step, item.min, item.max));
  });
}

void DebugList::ReadKeyboard() {
  if (!_editedText || _editedText->IsVisible()) return;
  // Cleared before use, so each text is applied once. Input that was canceled or lost the focus is
  // dropped.
  const auto text = std::exchange(_editedText, nullptr);
  if (text->state == KeyboardState::Done) Apply(*_editedItem, [&] { _editedItem->Use(Trim(text->text)); });
}

void DebugList::Apply(const DebugItem& item, const std::function<void()>& change) {
  try {
    change();
    // Reached only if the change did not throw, so an old rejection disappears with the next
    // success.
    message->text.clear();
  } catch (const std::exception& error) {
    message->text = Format("{}: {}", item.title, error.what());
  }
}

ENGINE_COMPONENT(KeyboardLine);
ENGINE_COMPONENT(DebugList);

}  // namespace Engine
