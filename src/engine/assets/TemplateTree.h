#pragma once
#include "engine/data/JsonOf.h"
#include "engine/objects/Object.h"

namespace Engine {

// The objects that a template's references are resolved against while its fields are read.
class TemplateTree {
 public:
  TemplateTree(Object& root, Object& here) : Root(root), Here(here) {}
  Object& Root;
  Object& Here;  // the object whose component is being filled
};

// Resolves a reference: "@path" starts at the root, "./path" and "../path" at the current object, and anything else is
// the path of a template. Throws if there is no such object.
Object& FindReferenced(std::string_view text, JsonReader& reader);
// Splits "path:Type", which selects one of several components: returns the type and leaves the path in `text`.
std::string_view TakeComponentName(std::string_view& text);

}  // namespace Engine
