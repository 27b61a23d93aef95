#pragma once
#include <algorithm>
#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

namespace Engine {

struct ValueType;

// A registry of the subclasses of Base by name, such as tutorial steps or service adapters. Each subclass registers
// next to its code with RegisterKind (Record.h), and JSON selects one with "$type".
template <class Base>
class Kinds {
 public:
  struct Kind {
    std::string Name;
    const std::type_info* Type = nullptr;
    std::shared_ptr<Base> (*Make)() = nullptr;
    const ValueType& (*Values)() = nullptr;  // null if the class cannot be read or written
    void* (*Whole)(Base&) = nullptr;         // downcasts to the address that `Values` expects
  };

  // Sorted by name. Tests may add or remove entries.
  static std::vector<Kind>& All() {
    static std::vector<Kind> all;
    return all;
  }
  static void Add(Kind kind) {
    auto& all = All();
    const auto at = std::lower_bound(all.begin(), all.end(), kind.Name,
                                     [](const Kind& other, const std::string& name) { return other.Name < name; });
    if (at != all.end() && at->Name == kind.Name)
      *at = std::move(kind);
    else
      all.insert(at, std::move(kind));
  }

  static const Kind* Find(std::string_view name) {
    for (const Kind& kind : All())
      if (kind.Name == name) return &kind;
    return nullptr;
  }
  static const Kind* Of(const Base& object) {
    for (const Kind& kind : All())
      if (*kind.Type == typeid(object)) return &kind;
    return nullptr;
  }

  // Creates the class with this name, or else the fallback. Returns null if neither is registered.
  static std::shared_ptr<Base> Make(std::string_view name, std::string_view fallback = {}) {
    const Kind* kind = Find(name);
    if (!kind) kind = Find(fallback);
    return kind ? kind->Make() : nullptr;
  }
};

}  // namespace Engine
