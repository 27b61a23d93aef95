#pragma once
#include <string>
#include <unordered_map>

#include "engine/base/Describe.h"

// The words of one enumeration by number. A number without a word is its own.
class WordTable {
 public:
  template <class E>
  static WordTable& Of() {
    static WordTable table = [] {
      WordTable made;
      boost::mp11::mp_for_each<boost::describe::describe_enumerators<E>>([&](auto member) {
        std::string word = member.name;
        if (word.ends_with('_')) word.pop_back();  // "auto" cannot be the name of a member
        made._words.emplace(static_cast<int>(member.value), std::move(word));
      });
      return made;
    }();
    return table;
  }

  const std::string& Find(int value) {
    const auto found = _words.find(value);
    return found != _words.end() ? found->second : _words.emplace(value, std::to_string(value)).first->second;
  }

 private:
  std::unordered_map<int, std::string> _words;  // what it hands out stays where it is
};
