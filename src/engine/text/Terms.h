#pragma once
#include <map>
#include <string>
#include <string_view>

#include "engine/base/Event.h"
#include "engine/frame/Loop.h"

namespace Engine {

// The translations of the game's texts. Each file in assets/text/terms holds a table: term -> language -> text.
class Terms : public Service {
 public:
  explicit Terms(Loop& loop);
  static Terms& Current() { return Loop::Of<Terms>(); }

  // Returns the text in the current language, falling back to English. An unknown term logs an error and gives "".
  const std::string& Text(std::string_view term) const;
  bool Has(std::string_view term) const;  // in the current language or in English

  // A lower-case code such as "en". It is the device's language on the first start, and is saved when it is set.
  const std::string& Language() const { return _language; }
  void SetLanguage(std::string_view code);
  Event<> LanguageChanged;
  int Version() const { return _version; }  // increases with each change of language

 private:
  using Translations = std::map<std::string, std::string, std::less<>>;
  struct Table;

  const std::string* Find(std::string_view term) const;

  const Table& _table;
  std::string _language;
  int _version = 1;
};

}  // namespace Engine
