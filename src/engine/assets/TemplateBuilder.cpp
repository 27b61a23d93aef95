/*
 * Turns the JSON of one template into a prototype tree in two passes. Build creates objects and
 * components through Apply, which recurses into children and overrides, while AddField only queues
 * each component field. FillFields then reads the queued values, once all objects that they may
 * refer to exist. The queue holds plain pointers into the JSON and the tree, so both must stay
 * alive and unmoved until FillFields has returned.
 */
#include "engine/assets/TemplateBuilder.h"

#include <algorithm>
#include <map>

#include "engine/assets/ComponentTypes.h"
#include "engine/assets/TemplateTree.h"
#include "engine/assets/Templates.h"
#include "engine/base/Log.h"
#include "engine/data/Record.h"

namespace Engine {

namespace {
using ObjectKeys = std::map<std::string, RegisterObjectKey::Read, std::less<>>;
// A local static is created on first use, so registrations that run during static initialization
// in other source files find the map ready whatever their order.
ObjectKeys& Keys() {
  static ObjectKeys keys;
  return keys;
}

// Whatever the read leaves untouched keeps the value passed in, which is why position, rotation
// and scale start from the current one.
template <class T>
T ReadAs(const JsonValue& from, JsonReader& reader, T value = {}) {
  JsonOf<T>::Read(from, value, reader);
  return value;
}
bool IsNumber(const JsonValue& value) { return value.AsWhole() || value.AsReal(); }

const RegisterObjectKey name("name", [](Object& object, const JsonValue& from, JsonReader& reader) {
  object.SetName(ReadAs<std::string>(from, reader));
});
const RegisterObjectKey active("active", [](Object& object, const JsonValue& from, JsonReader& reader) {
  object.SetActive(ReadAs<bool>(from, reader));
});
const RegisterObjectKey layer("layer", [](Object& object, const JsonValue& from, JsonReader& reader) {
  object.SetLayer(ReadAs<int>(from, reader));
});
const RegisterObjectKey tag("tag", [](Object& object, const JsonValue& from, JsonReader& reader) {
  object.SetTag(ReadAs<std::string>(from, reader));
});
const RegisterObjectKey position("position", [](Object& object, const JsonValue& from, JsonReader& reader) {
  Transform& transform = object.GetTransform();
  transform.SetLocalPosition(ReadAs(from, reader, transform.LocalPosition()));
});
// A single number such as 90 sets the angle, and any other value is read as Euler angles.
const RegisterObjectKey rotation("rotation", [](Object& object, const JsonValue& from, JsonReader& reader) {
  Transform& transform = object.GetTransform();
  if (IsNumber(from))
    transform.SetLocalAngle(ReadAs<float>(from, reader));
  else
    transform.SetLocalEuler(ReadAs(from, reader, transform.LocalEuler()));
});
const RegisterObjectKey scale("scale", [](Object& object, const JsonValue& from, JsonReader& reader) {
  Transform& transform = object.GetTransform();
  if (IsNumber(from))
    transform.SetLocalScale(ReadAs<float>(from, reader));
  else
    transform.SetLocalScale(ReadAs(from, reader, transform.LocalScale()));
});

// These keys define the structure of the tree and are handled separately from the registered ones.
constexpr std::string_view Structure[] = {"template", "components", "children", "overrides"};
}  // namespace

// A later registration of the same key replaces the earlier one.
RegisterObjectKey::RegisterObjectKey(const char* key, Read read) { Keys().insert_or_assign(key, read); }

void TemplateBuilder::Report(const Object* at, std::string_view what) const {
  Log::Error("{}: {}{}{}", _file, at ? at->Path() : "", at ? ": " : "", what);
}

Object* TemplateBuilder::FindBase(const JsonValue& json, const Object* at) {
  const JsonValue* base = json.Find("template");
  if (!base) return nullptr;
  // This text serves a value that is not a string. For a string, Load replaces it with its own
  // reason when it fails.
  std::string error = "expected the path of a template, found " + ToText(*base);
  // The base must be complete because it is going to be copied. A template that includes itself,
  // directly or through others, is therefore refused here.
  Object* found = base->IsText() ? _templates.Load(*base->AsText(), true, error) : nullptr;
  if (!found) Report(at, error);
  return found;
}

std::unique_ptr<Object> TemplateBuilder::Build(const JsonValue& json) {
  if (!json.IsObject()) Report(nullptr, "a template is an object");
  const Object* base = FindBase(json, nullptr);
  // The copy brings the inherited values, and Apply then puts this file's own on top.
  std::unique_ptr<Object> root = base ? base->CopyAsPrototype() : Object::NewPrototype("");
  _tree = root.get();
  Apply(json, *root);
  return root;
}

// The order matters: plain keys, listed components, short fields, children, overrides. Each step
// can reach what earlier ones created, and fields are filled in the order they were queued. If a
// component lists "size": 20 and the object also has "Text.size": 40, the 40 is read last; an
// override from the parent comes later still.
void TemplateBuilder::Apply(const JsonValue& json, Object& object) {
  JsonReader reader;
  for (const JsonMember& member : json.Object()) {
    if (std::find(std::begin(Structure), std::end(Structure), member.Name) != std::end(Structure)) continue;
    if (member.Name.find('.') != std::string::npos) continue;
    const auto key = Keys().find(member.Name);
    if (key == Keys().end()) {
      Report(&object, "unknown key " + member.Name);
      continue;
    }
    // Catching per key means that a bad value costs only its own key and the rest of the object is
    // still applied.
    try {
      const JsonWalk::Step step(reader, member.Name);
      key->second(object, member.Value, reader);
    } catch (const std::exception& error) {
      Report(&object, error.what());
    }
  }

  // Taken before the list is processed, so it holds inherited components only. With one inherited
  // Text and two Text entries, the first entry changes the inherited one and the second adds
  // another.
  std::vector<Component*> known;
  for (const auto& component : object.Components()) known.push_back(component.get());
  for (const JsonValue& component : json["components"].Items()) AddComponent(component, object, known);
  for (const JsonMember& member : json.Object())
    if (member.Name.find('.') != std::string::npos) AddShortField(member.Name, member.Value, object);

  for (const JsonValue& child : json["children"].Items()) AddChild(child, object);
  // Runs after the children were added, so an override can also name a child from this same
  // object.
  for (const JsonMember& change : json["overrides"].Object()) {
    if (Object* changed = object.Find(change.Name))
      Apply(change.Value, *changed);
    else
      Report(&object, Format("there is no object \"{}\" to override", change.Name));
  }
  // Reports structural keys of the wrong kind. The key "template" is left out because FindBase
  // checks its value.
  for (const std::string_view key : Structure) {
    const JsonValue* value = json.Find(key);
    if (value && key != "template" && !(key == "overrides" ? value->IsObject() : value->IsList()))
      Report(&object, Format("{}: expected {}", key, key == "overrides" ? "an object" : "a list"));
  }
}

// With "templatesIn", each template found becomes a child and other keys beside it are ignored.
// The temporary JSON made for it holds only "template", so no queued field can point into it. If a
// named base cannot be loaded, FindBase reports it and the child is still created, from an empty
// object.
void TemplateBuilder::AddChild(const JsonValue& json, Object& parent) {
  if (!json.IsObject()) return Report(&parent, "children: expected an object, found " + ToText(json));
  if (const std::string* folder = json["templatesIn"].AsText())
    for (const std::string& path : Templates::List(*folder)) AddChild(JsonValue::Members{{"template", path}}, parent);
  else if (const Object* base = FindBase(json, &parent))
    Apply(json, base->Copy(&parent));
  else
    Apply(json, Object::NewInPrototype("", parent));
}

void TemplateBuilder::AddComponent(const JsonValue& json, Object& object, std::vector<Component*>& known) {
  const std::string* name = json["type"].AsText();
  const ComponentType* type = name ? FindComponentType(*name) : nullptr;
  // A type that is known but has no Make cannot be created, so it is reported like an unknown one.
  if (!type || !type->Make) return Report(&object, "unknown component " + ToText(json["type"]));

  // An inherited component is overridden by at most one entry, so that a list can hold two components of one type.
  const auto same = std::find_if(known.begin(), known.end(), [type](Component* c) { return &c->Type() == type; });
  Component* component = same == known.end() ? &object.Add(*type) : *same;
  // Taking the component off the list keeps a second entry of this type from changing it again.
  if (same != known.end()) known.erase(same);

  for (const JsonMember& member : json.Object()) {
    if (member.Name == "type") continue;
    // The first test asks whether the value is a boolean, not whether it is true, so false is
    // applied too. Anything else ends in the error branch.
    if (member.Name == "on" && member.Value.AsBool())
      component->SetOn(*member.Value.AsBool());
    else if (member.Name == "fields" && member.Value.IsObject())
      for (const JsonMember& field : member.Value.Object()) AddField(*component, field.Name, field.Value);
    else
      Report(&object, Format("{}: wrong or unknown key {}", type->Name, member.Name));
  }
}

void TemplateBuilder::AddShortField(const std::string& key, const JsonValue& value, Object& object) {
  // Splits at the first dot: "Button.isBlocking" gives the type Button and the field isBlocking.
  // If several components have the type, the first one gets the value.
  const std::size_t dot = key.find('.');
  const std::string_view type = std::string_view(key).substr(0, dot);
  for (const auto& component : object.Components())
    if (component->Type().Name == type) return AddField(*component, key.substr(dot + 1), value);
  Report(&object, Format("there is no component for {}", key));
}

// Only checks that the field exists and remembers where its value is. Reading it now could meet a
// reference to an object that has not been created yet.
void TemplateBuilder::AddField(Component& component, std::string_view name, const JsonValue& value) {
  const RecordMember* member = component.Type().Fields->Find(name);
  if (member)
    _fields.push_back({&component, member, &value});
  else
    Report(&component.GetObject(), Format("{} has no field {}", component.Type().Name, name));
}

// Call it after Build, while the caller still holds the root, since _tree does not own it. The
// queue is not emptied, so a second call would read every value again.
void TemplateBuilder::FillFields() {
  for (const Field& field : _fields) {
    // The root is the same for all fields, but the current object changes with each, so relative
    // references start at the object that owns the component.
    TemplateTree tree(*_tree, field.Into->GetObject());
    const std::string source = _file + ": " + field.Into->GetObject().Path();
    JsonReader reader;
    reader.Tree = &tree;
    reader.Source = source;
    try {
      const JsonWalk::Step type(reader, field.Into->Type().Name);
      const JsonWalk::Step member(reader, field.Member->Name);
      field.Member->Type->Replace(*field.Value, field.Member->In(field.Into), reader);
    } catch (const std::exception& error) {
      Report(&field.Into->GetObject(), error.what());
    }
  }
}

}  // namespace Engine
