/*
 * Reads the list of fonts into one table on first use and answers lookups by name, by bold variant
 * and by letter. A Font is only a pointer to an entry of that table, which is cheap to copy and
 * compare. When a font's own file lacks a letter, the table tries the file set for the letter's
 * script and then the other files in their order, and remembers the answer.
 */
#include "engine/text/Font.h"

#include <map>
#include <stdexcept>
#include <unordered_map>

#include "engine/assets/AssetFile.h"
#include "engine/base/Folders.h"
#include "engine/base/Log.h"
#include "engine/data/JsonValue.h"
#include "engine/text/FontFile.h"

namespace Engine {

struct Font::Entry {
  // Bold is the name of another entry and is looked up on use, so the order of the fonts in the
  // file does not matter for it.
  std::string Name, Bold;
  const FontFile* File = nullptr;
};

// All fonts and their fallback files.
struct Font::Table {
  // Main and the Font handles point at these entries. A std::map does not move its entries when it
  // grows.
  std::map<std::string, Entry, std::less<>> Fonts;
  const Entry* Main = nullptr;
  std::map<hb_script_t, std::string> ByScript;
  std::vector<std::string> Others;
  std::unordered_map<char32_t, const FontFile*> Found;

  Table();
  const FontFile* FallbackFor(char32_t letter);

  static Table& Get() {
    static Table table;
    return table;
  }
};

Font::Table::Table() {
  const auto path = AssetRoot() / "text" / "fonts.json";
  JsonValue file;
  std::string error;
  if (!ParseJson(ReadAssetFile(path).value_or(""), file, error)) Log::Error("{}: {}", path.string(), error);
  const auto textOf = [](const JsonValue& value) { return value.AsText() ? *value.AsText() : std::string(); };
  for (const auto& [name, fileName] : file["fonts"].Object()) {
    const FontFile* opened = FontFile::Open(textOf(fileName));
    // A font whose file does not open is left out, so Exists is false for it and Main is the first
    // that opens.
    if (!opened) continue;
    const Entry* entry = &(Fonts[name] = {name, textOf(file["bold"][name]), opened});
    if (!Main) Main = entry;
  }
  // Font uses its entry without a check for null, so the game cannot go on without a main font.
  if (!Main) throw std::runtime_error("There is no font for the texts of the game; " + path.string() + " names them");
  for (const auto& [script, fileName] : file["scripts"].Object())
    ByScript[hb_script_from_string(script.c_str(), -1)] = textOf(fileName);
  for (const JsonValue& other : file["others"].Items()) Others.push_back(textOf(other));
}

const FontFile* Font::Table::FallbackFor(char32_t letter) {
  // The null goes in before the search, so a letter that no file has is searched for only once.
  const auto [at, isNew] = Found.try_emplace(letter, nullptr);
  if (!isNew) return at->second;
  const auto take = [&](const std::string& name) {
    const FontFile* file = FontFile::Open(name);
    if (file && file->Has(letter)) at->second = file;
    return at->second != nullptr;
  };
  const auto script = ByScript.find(hb_unicode_script(hb_unicode_funcs_get_default(), letter));
  if (script != ByScript.end() && take(script->second)) return at->second;
  for (const std::string& other : Others)
    if (take(other)) break;
  return at->second;
}

Font::Font() : _entry(Table::Get().Main) {}

bool Font::Exists(std::string_view name) { return Table::Get().Fonts.contains(name); }

Font Font::Find(std::string_view name) {
  const Table& table = Table::Get();
  const auto found = table.Fonts.find(name);
  if (found != table.Fonts.end()) return Font(&found->second);
  Log::Error("There is no font \"{}\"", name);
  return {};
}

const std::string& Font::Name() const { return _entry->Name; }
const FontFile& Font::File() const { return *_entry->File; }
Font Font::Bold() const {
  const auto& fonts = Table::Get().Fonts;
  const auto found = fonts.find(_entry->Bold);
  // No bold name, or one that was left out of the table, ends here.
  return found == fonts.end() ? *this : Font(&found->second);
}

const FontFile& Font::FileFor(char32_t letter) const {
  if (_entry->File->Has(letter)) return *_entry->File;
  const FontFile* other = Table::Get().FallbackFor(letter);
  // The font's own file is the last resort, so there is a file to return even for a letter found
  // nowhere.
  return other ? *other : *_entry->File;
}

void JsonOf<Font>::Read(const JsonValue& from, Font& into, JsonReader& reader) {
  // A null in JSON leaves this default font.
  into = {};
  if (from.IsNull()) return;
  if (!from.IsText() || !Font::Exists(*from.AsText())) reader.Refuse(from, "the name of a font");
  into = Font::Find(*from.AsText());
}

}  // namespace Engine
