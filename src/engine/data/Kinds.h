#pragma once
#include <algorithm>
#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

namespace Engine {

struct ValueType;

// The classes that stand for one another under a common base, by name: the steps of a tutorial, the adapters of a
// service. Each is registered beside its code (see Register.h); a text names one with "$type".
template <class Base>
class Kinds {
 public:
  struct Kind {
    std::string Name;
    const std::type_info* Type = nullptr;
    std::shared_ptr<Base> (*Make)() = nullptr;
    const ValueType& (*Values)() = nullptr;  // none: it cannot be read or written
    void* (*Whole)(Base&) = nullptr;         // the address that its values are reached by
  };

  // Ordered by name. Tests may put others in and take all out.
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

  // Makes one by name, or the one named as fallback; none when neither exists.
  static std::shared_ptr<Base> Make(std::string_view name, std::string_view fallback = {}) {
    const Kind* kind = Find(name);
    if (!kind) kind = Find(fallback);
    return kind ? kind->Make() : nullptr;
  }
};

}  // namespace Engine
