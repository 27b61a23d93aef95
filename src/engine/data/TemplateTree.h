#pragma once
#include "engine/data/JsonOf.h"
#include "engine/objects/Object.h"

namespace Engine {

// Where references of a template point to while its fields are read.
class TemplateTree {
 public:
  TemplateTree(Object& root, Object& here) : Root(root), Here(here) {}
  Object& Root;
  Object& Here;  // the object whose component is being filled
};

// The object that a text names: "@path" from the root, "./path" and "../path" from the object itself, else a template.
// Fails when there is none.
Object& FindReferenced(std::string_view text, JsonReader& reader);
// "path:Type" names one of several components; gives the path and leaves the type.
std::string_view TakeComponentName(std::string_view& text);

}  // namespace Engine
