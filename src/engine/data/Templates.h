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

// Object trees as JSON files below assets/templates. A file is read once, into a prototype that is then copied.
//
//   {
//     "name": "Popup", "active": false, "layer": 5, "tag": "Popup",
//     "position": [0, 1.5], "rotation": 90, "scale": 1.2,             three numbers where one is not enough
//     "components": [{"type": "Popup", "on": true, "fields": {
//       "title": "@header/title",                                     in this file's tree, from its root ("@")
//       "background": "./shade",                                      in the tree, from this object
//       "rowTemplate": "lists/Row",                                   another template
//       "onClosed": "@:MainMenu.OnPopupClosed"                        an event: object, component, operation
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
// In an object that comes from another template a component that is there already is changed, any other added; children
// are added. What is wrong is reported with file, object and field, and left out.
class Templates : public Service {
 public:
  explicit Templates(Loop& loop);
  ~Templates() override;

  // The prototype; empty when there is no such file, which is logged. Copy it:
  // Templates::Find("kit/Button")->Copy(parent).
  static Ref<Object> Find(std::string_view path);
  // The component of that type on its root.
  template <class T>
  static Ref<T> Find(std::string_view path) {
    const Ref<Object> found = Find(path);
    return found ? found->Get<T>() : nullptr;
  }
  static Templates& Current() { return Loop::Of<Templates>(); }
  // Paths of all template files below a folder.
  static std::vector<std::string> List(std::string_view folder = {});

  // From now on files that change are read again for the next copy; for development.
  void Watch();

 private:
  friend class TemplateBuilder;
  friend Object& FindReferenced(std::string_view text, JsonReader& reader);
  struct File {
    std::unique_ptr<Object> Prototype;
    bool IsComplete = false;  // false while it is being read
    std::filesystem::file_time_type Written;
  };

  Object* Load(const std::string& path, bool mustBeComplete, std::string& error);
  void ForgetChanged();

  std::map<std::string, File, std::less<>> _files;
  std::vector<std::unique_ptr<Object>> _outdated;  // others may still point to them
  double _nextLook = 0;
};

// Lets a module read a key of its own in every object: static const RegisterObjectKey rect("rect", ReadRect);
// Keys are read before components and children are made; the object may hold values already.
struct RegisterObjectKey {
  using Read = void (*)(Object& object, const JsonValue& from, JsonReader& reader);
  RegisterObjectKey(const char* key, Read read);
};

}  // namespace Engine
