/*
 * Builds a JSON picture of what the player can see and press. DumpPart objects register a name and
 * a function while static data is set up, and DumpGame calls each function at the time of the
 * dump. The parts here describe the texts, the buttons and the loaded scenes. DumpText writes the
 * same data with line breaks.
 */
#include "engine/input/Dump.h"

#include <cmath>
#include <map>

#include "engine/base/Guard.h"
#include "engine/canvas/Control.h"
#include "engine/canvas/Graphic.h"
#include "engine/data/DateText.h"
#include "engine/draw/Screen.h"
#include "engine/frame/Time.h"
#include "engine/input/Seen.h"
#include "engine/objects/Objects.h"
#include "engine/objects/Scenes.h"
#include "engine/text/WorldLabel.h"

namespace Engine {

namespace {
using Parts = std::map<std::string, JsonValue (*)(), std::less<>>;
// Created on first use, because a DumpPart in another source file may register before this file's
// static data is ready. The map also sorts the parts by name.
Parts& AllParts() {
  static Parts parts;
  return parts;
}

JsonValue Whole(float value) { return static_cast<std::int64_t>(std::lround(value)); }

// Empty for a component that shows no text: one without a text body, disabled or fully
// transparent. A text body that is neither a Graphic nor a WorldLabel counts as opaque.
std::string ShownText(Component& component) {
  auto* body = dynamic_cast<TextBody*>(&component);
  if (!body || !component.IsEnabled()) return {};
  const auto* graphic = dynamic_cast<const Graphic*>(&component);
  const auto* label = dynamic_cast<const WorldLabel*>(&component);
  if ((graphic ? graphic->color.a : label ? label->color.a : 1) <= 0) return {};
  // Must come before `text` is read, which may otherwise still lack the resolved term.
  body->Layout();  // resolves the label's term
  return body->text;
}

const DumpPart texts("texts", [] {
  JsonValue texts = JsonValue::EmptyList();
  for (Component* component : Objects::Current().Root().GetAllInChildren<Component>()) {
    std::string text = ShownText(*component);
    if (text.empty()) continue;
    const JsonValue place = DumpPlace(component->GetObject());
    if (!place.IsNull())
      texts.Append(
          JsonValue::Members{{"path", component->GetObject().Path()}, {"text", std::move(text)}, {"at", place}});
  }
  return texts;
});

const DumpPart buttons("buttons", [] {
  JsonValue buttons = JsonValue::EmptyList();
  for (const Component* component : Objects::Current().Root().GetAllInChildren<Component>()) {
    const Object& object = component->GetObject();
    if (!component->IsEnabled() || !dynamic_cast<const ClickHandler*>(component)) continue;
    const JsonValue place = DumpPlace(object);
    if (place.IsNull()) continue;
    std::string text;
    // The first text found inside the button stands for it; the later ones are skipped.
    for (Component* inside : object.GetAllInChildren<Component>())
      if (text.empty()) text = ShownText(*inside);
    const auto* control = dynamic_cast<const Control*>(component);
    // A click handler without a Control has nothing to disable it, so only its touchable point
    // decides.
    const bool works = (!control || control->IsInteractable()) && TouchablePoint(object);
    buttons.Append(JsonValue::Members{{"path", object.Path()}, {"text", text}, {"at", place}, {"works", works}});
  }
  return buttons;
});

const DumpPart scenes("scenes", [] {
  JsonValue scenes = JsonValue::EmptyList();
  for (int scene = Scenes::Loading; scene <= Scenes::Empty; ++scene)
    if (Scenes::IsLoaded(scene)) scenes.Append(scene);
  return scenes;
});
}  // namespace

// A second part with the same name replaces the first.
DumpPart::DumpPart(const char* name, JsonValue (*make)()) { AllParts()[name] = make; }

JsonValue DumpPlace(const Object& object) {
  const std::optional<Rect> seen = SeenRect(object);
  if (!seen) return {};
  // SeenRect measures y from the bottom. On a screen 800 high, a rectangle at y 100 with height 50
  // has its top at 650.
  const float top = Screen::Current().Height() - seen->y - seen->height;
  return JsonValue::List{Whole(seen->x), Whole(top), Whole(seen->width), Whole(seen->height)};
}

JsonValue DumpGame() {
  JsonValue game =
      JsonValue::Members{{"frame", Time::Frame()},
                         {"utc", ToText(Time::Utc())},
                         {"screen", JsonValue::List{Whole(Screen::Width), Whole(Screen::Current().Height())}}};
  // `make` runs before Set, so a part that throws adds no member.
  for (const auto& [name, make] : AllParts()) Guarded([&, make = make] { game.Set(name, make()); });
  return game;
}

std::string DumpText() {
  const JsonValue game = DumpGame();
  std::string text = "{";
  for (const JsonMember& member : game.Object()) {
    text += (text.size() > 1 ? ",\n" : "\n") + ToText(JsonValue(member.Name)) + ": ";
    const JsonValue::List& items = member.Value.Items();
    // Only a list that starts with an object or a list gets one line per entry. A list of numbers,
    // such as the screen size, stays on one line.
    if (items.empty() || !(items[0].IsObject() || items[0].IsList())) {
      text += ToText(member.Value);
      continue;
    }
    for (std::size_t i = 0; i < items.size(); ++i) text += (i ? ",\n  " : "[\n  ") + ToText(items[i]);
    text += "]";
  }
  return text + "\n}\n";
}

}  // namespace Engine
