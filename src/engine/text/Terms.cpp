/*
 * Loads the translations of a folder into one table and looks terms up in the current language,
 * then in English. The table is shared and does not change after loading, while the service holds
 * only the language and a version number. A change of language raises the version, by which
 * holders of a text can tell that it is out of date, and then the event. LocalisedText goes
 * through the current Terms service on each access.
 */
#include "engine/text/Terms.h"

#include "engine/assets/AssetFile.h"
#include "engine/base/Folders.h"
#include "engine/base/Log.h"
#include "engine/data/JsonValue.h"
#include "engine/device/Locale.h"
#include "engine/storage/Preferences.h"
#include "engine/text/Characters.h"
#include "engine/text/LocalisedText.h"

namespace Engine {

struct Terms::Table {
  std::map<std::string, Translations, std::less<>> Texts;

  // Each asset folder is read once and cached.
  static const Table& Of(const std::filesystem::path& folder) {
    static std::map<std::filesystem::path, Table> tables;
    // A Terms service keeps a reference to its table, which stays valid because a std::map does
    // not move its entries.
    const auto [at, isNew] = tables.try_emplace(folder);
    if (!isNew) return at->second;
    for (const std::string& name : ListAssets(folder, {}, ".json")) at->second.Add(folder / (name + ".json"));
    return at->second;
  }

  void Add(const std::filesystem::path& path) {
    JsonValue file;
    std::string error;
    if (!ParseJson(ReadAssetFile(path).value_or(""), file, error)) Log::Error("{}: {}", path.string(), error);
    for (const auto& [term, texts] : file.Object()) {
      const auto [at, isNew] = Texts.try_emplace(term);
      // A repeated term is logged but still merged: its languages replace those already there, and
      // the others stay.
      if (!isNew) Log::Error("{}: the term \"{}\" is there already", path.string(), term);
      for (const auto& [language, text] : texts.Object())
        if (text.AsText()) at->second[language] = *text.AsText();
    }
  }
};

namespace {
constexpr std::string_view LanguageKey = "Language";
}  // namespace

Terms::Terms(Loop& loop)
    : Service(loop), _table(Table::Of(AssetRoot() / "text" / "terms")), _language(Preferences::GetText(LanguageKey)) {
  // A saved language wins over the device's. Saving the device's language here is no change of
  // language, so the version stays and no event is raised.
  if (!_language.empty()) return;
  _language = DeviceLanguage();
  Preferences::SetText(LanguageKey, _language);
}

const std::string* Terms::Find(std::string_view term) const {
  const auto found = _table.Texts.find(term);
  if (found == _table.Texts.end()) return nullptr;
  for (const std::string_view language : {std::string_view(_language), std::string_view("en")}) {
    const auto text = found->second.find(language);
    if (text != found->second.end()) return &text->second;
  }
  return nullptr;
}

bool Terms::Has(std::string_view term) const { return Find(term) != nullptr; }

const std::string& Terms::Text(std::string_view term) const {
  // The result is a reference, so the empty text has to outlive the call.
  static const std::string none;
  const std::string* text = Find(term);
  if (!text) Log::Error("There is no text for \"{}\"", term);
  return text ? *text : none;
}

void Terms::SetLanguage(std::string_view code) {
  // Lower case first, so that "EN" does not count as a change from "en".
  const std::string language = ToLower(code);
  if (language == _language) return;
  _language = language;
  Preferences::SetText(LanguageKey, _language);
  ++_version;
  // Raised last, so that listeners already get the new language, version and texts.
  LanguageChanged.Raise();
}

const std::string& LocalisedText::Text() const {
  static const std::string none;
  // An empty term is allowed, so it skips the lookup and its error message.
  return term.empty() ? none : Terms::Current().Text(term);
}

void JsonOf<LocalisedText>::Read(const JsonValue& from, LocalisedText& into, JsonReader& reader) {
  if (!from.IsNull() && !from.IsText()) reader.Refuse(from, "a term");
  into.term = from.IsText() ? *from.AsText() : std::string();
}

}  // namespace Engine
