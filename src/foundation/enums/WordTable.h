#pragma once
#include <string>
#include <unordered_map>

#include "engine/data/EnumWords.h"

// Caches the names of one enum's values as strings. A value without a name gives its number.
class WordTable {
 public:
  template <Engine::DescribedEnum E>
  static WordTable& Of() {
    static WordTable table(Engine::EnumNames<E>());
    return table;
  }

  const std::string& Find(std::int64_t value) {
    const auto found = _words.find(value);
    return found != _words.end() ? found->second : _words.emplace(value, std::to_string(value)).first->second;
  }

 private:
  explicit WordTable(const Engine::EnumWordList& names) {
    for (std::size_t i = 0; i < names.Count; ++i) {
      std::string word = names.First[i].Word;
      if (word.ends_with('_')) word.pop_back();  // "auto" cannot be the name of a member
      _words.emplace(names.First[i].Value, std::move(word));
    }
  }

  std::unordered_map<std::int64_t, std::string> _words;  // references to its strings stay valid
};
