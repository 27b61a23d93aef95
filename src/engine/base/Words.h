#pragma once
#include <algorithm>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/base/Describe.h"

namespace Engine {

template <class T>
concept DescribedEnum = std::is_enum_v<T> && boost::describe::has_describe_enumerators<T>::value;

// The decimal text of a value that has no word; kept, so that it can be handed out like one.
const std::string& NumberWord(long long value);

// The members of a described enumeration by number and by name.
template <DescribedEnum E>
class EnumWords {
 public:
  struct Member {
    E Value;
    std::string Word;
  };

  // In the order of their values.
  static const std::vector<Member>& All() {
    static const std::vector<Member> members = [] {
      std::vector<Member> made;
      boost::mp11::mp_for_each<boost::describe::describe_enumerators<E>>([&](auto member) {
        std::string word = member.name;
        if (word.ends_with('_')) word.pop_back();  // "auto" cannot be the name of a member
        made.push_back({member.value, std::move(word)});
      });
      std::stable_sort(made.begin(), made.end(), [](const Member& a, const Member& b) { return a.Value < b.Value; });
      return made;
    }();
    return members;
  }

  static const Member* Find(E value) {
    const std::vector<Member>& members = All();
    const auto at = std::lower_bound(members.begin(), members.end(), value,
                                     [](const Member& member, E wanted) { return member.Value < wanted; });
    return at != members.end() && at->Value == value ? &*at : nullptr;
  }
};

// The name of the member as declared, or the number of a value that has none.
template <DescribedEnum E>
const std::string& WordOf(E value) {
  if (const auto* member = EnumWords<E>::Find(value)) return member->Word;
  return NumberWord(static_cast<long long>(value));
}

template <DescribedEnum E>
std::optional<E> FromWord(std::string_view word) {
  for (const auto& member : EnumWords<E>::All())
    if (member.Word == word) return member.Value;
  return std::nullopt;
}

}  // namespace Engine
