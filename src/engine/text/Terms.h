#pragma once
#include <map>
#include <string>
#include <string_view>

#include "engine/base/Event.h"
#include "engine/frame/Loop.h"

namespace Engine {

// The texts of the game in every language. Each file in assets/text/terms holds a table: term -> language -> text.
class Terms : public Service {
 public:
  explicit Terms(Loop& loop);
  static Terms& Current() { return Loop::Of<Terms>(); }

  // In the current language, or in English when that has none. An unknown term gives an empty text, and one log line.
  const std::string& Text(std::string_view term) const;
  bool Has(std::string_view term) const;  // a text in the current language or in English

  // A code in lower case, "en": that of the device at the first start, then what was set last.
  const std::string& Language() const { return _language; }
  void SetLanguage(std::string_view code);
  Event<> LanguageChanged;
  int Version() const { return _version; }  // another one after each change

 private:
  using Translations = std::map<std::string, std::string, std::less<>>;
  struct Table;

  const std::string* Find(std::string_view term) const;

  const Table& _table;
  std::string _language;
  int _version = 1;
};

}  // namespace Engine
