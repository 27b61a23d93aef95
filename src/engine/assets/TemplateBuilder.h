#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/data/RecordDescription.h"
#include "engine/objects/Object.h"

namespace Engine {

class Templates;

// Builds the prototype of one template. It creates all objects and components before it fills their fields, so that
// references can point anywhere in the tree. Invalid entries are logged and skipped.
class TemplateBuilder {
 public:
  TemplateBuilder(Templates& templates, std::string file) : _templates(templates), _file(std::move(file)) {}

  std::unique_ptr<Object> Build(const JsonValue& json);
  void FillFields();

 private:
  struct Field {
    Component* Into;
    const RecordMember* Member;
    const JsonValue* Value;
  };

  void Apply(const JsonValue& json, Object& object);
  void AddChild(const JsonValue& json, Object& parent);
  void AddComponent(const JsonValue& json, Object& object, std::vector<Component*>& known);
  void AddField(Component& component, std::string_view name, const JsonValue& value);
  void AddShortField(const std::string& key, const JsonValue& value, Object& object);
  Object* FindBase(const JsonValue& json, const Object* at);
  void Report(const Object* at, std::string_view what) const;

  Templates& _templates;
  std::string _file;
  Object* _tree = nullptr;
  std::vector<Field> _fields;
};

}  // namespace Engine
