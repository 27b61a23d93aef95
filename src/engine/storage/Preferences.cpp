/*
 * Keeps the preferences in one map in memory and writes the whole file again when one changes. The
 * public methods pass a lambda to Use, which holds the mutex while it loads the map and runs the
 * lambda. Load reads the file again when the data folder's number has changed, so each folder has
 * its own values.
 */
#include "engine/storage/Preferences.h"

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/data/Bytes.h"
#include "engine/storage/CheckedFile.h"

namespace Engine {

namespace {
constexpr const char* FileName = "preferences.txt";

// The file has one line per value: "key=12" or "key:text", with key and text percent-encoded.
struct Values {
  int RootNumber = 0;
  // A key has one value of one type, so setting a text replaces a number. The transparent
  // comparison finds a string_view without making a string.
  std::map<std::string, std::variant<int, std::string>, std::less<>> ByKey;
  bool IsStored = true;  // false after a failed write, which the next change of any value repeats
};
std::mutex valuesMutex;

Values& Load() {
  static Values values;
  const int root = DataRootNumber();
  if (values.RootNumber == root) return values;
  values.ByKey.clear();
  const std::string text = CheckedFile::Read(FileName).value_or("");
  for (const std::string_view line : Split(text, '\n')) {
    // "level=12" splits at 5 into the key "level" and the number 12, while "level:12" gives the
    // text "12".
    const std::size_t end = line.find_first_of("=:");
    if (end == std::string_view::npos) continue;
    const std::string key = PercentDecode(line.substr(0, end));
    const std::string_view value = line.substr(end + 1);
    if (line[end] == ':')
      values.ByKey[key] = PercentDecode(value);
    else if (const auto number = ParseNumber(value))
      values.ByKey[key] = *number;
  }
  // Set only after a successful read, so that after an error the next call reads again.
  values.RootNumber = root;
  return values;
}

void Store(Values& values) {
  // Cleared first, so it stays false if the write throws. The map keeps the new value meanwhile.
  values.IsStored = false;
  std::string text;
  for (const auto& [key, value] : values.ByKey) {
    text += PercentEncode(key);
    if (const int* number = std::get_if<int>(&value))
      text += '=' + std::to_string(*number);
    else
      text += ':' + PercentEncode(std::get<std::string>(value));
    text += '\n';
  }
  CheckedFile::Write(FileName, text);
  values.IsStored = true;
}

// A disk error is only logged, so the game continues without its preferences.
template <class F>
void Use(F work) {
  // The mutex is not recursive, so the work must not call Preferences itself.
  const std::lock_guard lock(valuesMutex);
  try {
    work(Load());
  } catch (const std::exception& error) {
    Log::Error("Preferences: {}", error.what());
  }
}

template <class T>
T Get(std::string_view key, T otherwise) {
  Use([&](const Values& values) {
    const auto place = values.ByKey.find(key);
    if (place == values.ByKey.end()) return;
    // A value of the other type counts as absent, so GetInt on a text returns the default.
    if (const T* value = std::get_if<T>(&place->second)) otherwise = *value;
  });
  return otherwise;
}

template <class T>
void Set(std::string_view key, T value) {
  Use([&](Values& values) {
    const auto place = values.ByKey.find(key);
    const T* kept = place == values.ByKey.end() ? nullptr : std::get_if<T>(&place->second);
    // Setting the same value again costs no disk write, unless the last write failed.
    if (kept && *kept == value && values.IsStored) return;
    values.ByKey.insert_or_assign(std::string(key), std::move(value));
    Store(values);
  });
}
}  // namespace

int Preferences::GetInt(std::string_view key, int otherwise) { return Get(key, otherwise); }
std::string Preferences::GetText(std::string_view key, std::string_view otherwise) {
  return Get(key, std::string(otherwise));
}
void Preferences::SetInt(std::string_view key, int value) { Set(key, value); }
void Preferences::SetText(std::string_view key, std::string_view value) { Set(key, std::string(value)); }

bool Preferences::Has(std::string_view key) {
  bool has = false;
  Use([&](const Values& values) { has = values.ByKey.contains(key); });
  return has;
}

void Preferences::Delete(std::string_view key) {
  Use([&](Values& values) {
    const auto place = values.ByKey.find(key);
    if (place == values.ByKey.end()) return;
    values.ByKey.erase(place);
    Store(values);
  });
}

}  // namespace Engine
