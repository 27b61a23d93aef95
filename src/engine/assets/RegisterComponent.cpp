/*
 * Keeps the registry of component types by name and resolves the textual references in templates.
 * A reference is split at its last colon into an object path and a component or operation name;
 * FindReferenced turns the path into an object, and the callers then search that object's
 * components. Failures go to the JsonReader, and the code relies on its Fail and Refuse not
 * returning.
 */
#include "engine/assets/RegisterComponent.h"

#include <cxxabi.h>

#include "engine/assets/ComponentTypes.h"
#include "engine/assets/Templates.h"
#include "engine/base/Log.h"

namespace Engine {

namespace {
// "Engine::SpriteRenderer" becomes "SpriteRenderer". Types of the same name in different
// namespaces therefore collide in the registry.
std::string_view WithoutNamespace(std::string_view name) {
  const std::size_t colon = name.rfind("::");
  return colon == std::string_view::npos ? name : name.substr(colon + 2);
}

std::string NameOf(const std::type_info& type) {
  int status = 0;
  // The demangled name is allocated with malloc and must be freed here. On failure it is null, and
  // the mangled name serves instead.
  char* name = abi::__cxa_demangle(type.name(), nullptr, nullptr, &status);
  std::string result(WithoutNamespace(name ? name : type.name()));
  std::free(name);
  return result;
}

std::map<std::string, ComponentType*, std::less<>>& Types() {
  // Components register from static initializers in many source files, whose order is not fixed. A
  // local static exists from its first use, whichever file comes first.
  static std::map<std::string, ComponentType*, std::less<>> types;
  return types;
}
}  // namespace

void AddComponentType(ComponentType& type, std::string_view name) {
  type.Name = WithoutNamespace(name);
  // The type registered first keeps the name.
  if (!Types().emplace(type.Name, &type).second) Log::Error("Two components are registered as {}", type.Name);
}

ComponentType* FindComponentType(std::string_view name) {
  const auto found = Types().find(name);
  return found == Types().end() ? nullptr : found->second;
}

// Splits "@header:Popup.Close" into "@header", left in text, and "Popup.Close", returned. Without
// a colon text stays as it is and the name is empty.
std::string_view TakeComponentName(std::string_view& text) {
  const std::size_t colon = text.rfind(':');
  if (colon == std::string_view::npos) return {};
  const std::string_view name = text.substr(colon + 1);
  text = text.substr(0, colon);
  return name;
}

// A leading @ searches from the tree's root and a leading dot from the current object; other text
// names a template to load. The @ is cut off before the search, but the dot is passed on as part
// of the path.
Object& FindReferenced(std::string_view text, JsonReader& reader) {
  const bool isFromRoot = text.starts_with('@');
  if (!isFromRoot && !text.starts_with('.')) {
    std::string error;
    Object* found = Templates::Current().Load(std::string(text), false, error);
    if (!found) reader.Fail(error);
    return *found;
  }
  if (!reader.Tree) reader.Fail("only a template can point to an object");
  Object* found = isFromRoot ? reader.Tree->Root.Find(text.substr(1)) : reader.Tree->Here.Find(text);
  if (!found) reader.Fail(Format("there is no object \"{}\"", text));
  return *found;
}

Object* FindObject(const JsonValue& from, JsonReader& reader) {
  if (from.IsNull()) return nullptr;
  if (!from.IsText()) reader.Refuse(from, "the path of an object or template");
  return from.AsText()->empty() ? nullptr : &FindReferenced(*from.AsText(), reader);
}

void* FindComponent(const JsonValue& from, JsonReader& reader, void* (*as)(Component&), const std::type_info& type) {
  // FindObject sees just null, empty or non-text values here, so it returns null or refuses. An
  // Object pointer never passes for a component.
  if (!from.IsText() || from.AsText()->empty()) return FindObject(from, reader);
  std::string_view path = *from.AsText();
  const std::string_view name = TakeComponentName(path);
  for (const auto& component : FindReferenced(path, reader).Components()) {
    // The cast pointer is returned, not the component's address, because an interface may lie at a
    // different address within the object.
    void* found = as(*component);
    if (found && (name.empty() || name == component->Type().Name)) return found;
  }
  reader.Fail(Format("there is no {} at \"{}\"", NameOf(type), *from.AsText()));
}

std::pair<Component*, const RecordOperation*> FindOperation(const JsonValue& from, JsonReader& reader,
                                                            const std::type_info& signature) {
  if (!from.IsText()) reader.Refuse(from, "an operation");
  std::string_view path = *from.AsText();
  std::string_view operation = TakeComponentName(path), type;
  // "Popup.Close" restricts the search to components of type Popup; a bare "Close" takes the first
  // component that has such an operation.
  if (const std::size_t dot = operation.find('.'); dot != std::string_view::npos) {
    type = operation.substr(0, dot);
    operation = operation.substr(dot + 1);
  }
  for (const auto& component : FindReferenced(path, reader).Components()) {
    if (!component->Type().Fields || (!type.empty() && type != component->Type().Name)) continue;
    const RecordOperation* found = component->Type().Fields->FindOperation(operation);
    if (!found) continue;
    // An operation without arguments fits any event. Other mismatches fail at once, without trying
    // the components that follow, since the caller casts the function pointer according to this
    // signature.
    if (*found->Signature != signature && *found->Signature != typeid(void()))
      reader.Fail(Format("\"{}\" does not take the event's arguments", *from.AsText()));
    return {component.get(), found};
  }
  reader.Fail(Format("there is no operation \"{}\"", *from.AsText()));
}

}  // namespace Engine
