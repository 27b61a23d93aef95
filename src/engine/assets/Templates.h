#pragma once
#include <filesystem>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/Objects.h"

namespace Engine {

class JsonReader;
class JsonValue;

// Loads templates: object trees in JSON files below assets/templates. Each is read once into a prototype for copying.
//
//   {
//     "name": "Popup", "active": false, "layer": 5, "tag": "Popup",
//     "position": [0, 1.5], "rotation": 90, "scale": 1.2,             these also take three numbers
//     "components": [{"type": "Popup", "on": true, "fields": {
//       "title": "@header/title",                                     in this file's tree, from its root ("@")
//       "background": "./shade",                                      in the tree, from this object
//       "rowTemplate": "lists/Row",                                   another template
//       "onClosed": "@:MainMenu.OnPopupClosed"                        an event: object, component, method
//     }}],
//     "children": [
//       {"name": "header", "children": [...]},
//       {"templatesIn": "managers"},                                  one child per template of a folder, by name
//       {"template": "kit/Button", "name": "close",                   another template, with values of its own
//        "Button.isBlocking": true,                                   short for a field of a component
//        "overrides": {"label": {"active": false, "Text.size": 40}}}  the same for objects below it
//     ]
//   }
//
// In an object based on another template, a listed component overrides an inherited one of its type or else is added;
// children are always added. Invalid entries are logged with file, object and field, and skipped.
class Templates : public Service {
 public:
  explicit Templates(Loop& loop);
  ~Templates() override;

  // Returns the prototype, or logs an error and returns null if there is no such file. To instantiate it, copy it:
  // Templates::Find("kit/Button")->Copy(parent).
  static Ref<Object> Find(std::string_view path);
  // Returns the component of this type on the prototype's root.
  template <class T>
  static Ref<T> Find(std::string_view path) {
    const Ref<Object> found = Find(path);
    return found ? found->Get<T>() : nullptr;
  }
  static Templates& Current() { return Loop::Of<Templates>(); }
  // Paths of all template files below a folder.
  static std::vector<std::string> List(std::string_view folder = {});

  // Reads changed files again for the next copy. Copies that exist stay as they are.
  void ReloadIfChanged();
  Event<> Reloaded;

 private:
  friend class TemplateBuilder;
  friend Object& FindReferenced(std::string_view text, JsonReader& reader);
  struct File {
    std::unique_ptr<Object> Prototype;
    bool IsComplete = false;  // false while it is being read
    std::filesystem::file_time_type Written;
  };

  Object* Load(const std::string& path, bool mustBeComplete, std::string& error);

  std::map<std::string, File, std::less<>> _files;
  std::vector<std::unique_ptr<Object>> _outdated;  // kept because references to them may remain
};

// Registers a key that any template object may have: static const RegisterObjectKey rect("rect", ReadRect);
// Keys are read before components and children are created. The object may already have inherited values.
struct RegisterObjectKey {
  using Read = void (*)(Object& object, const JsonValue& from, JsonReader& reader);
  RegisterObjectKey(const char* key, Read read);
};

}  // namespace Engine
