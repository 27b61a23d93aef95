/*
 * Moves old saves into the save system before it loads. Convert goes through the registered save
 * classes, Read fetches and parses the old data of each, and SaveManager imports the result. A
 * preference marks the work as done.
 */
#include "player/LegacySaves.h"

#include "engine/base/Text.h"
#include "engine/storage/Files.h"
#include "engine/storage/Preferences.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/MarketingSettings.h"
#include "sdk/core/save/SaveClasses.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/SecurityUtils.h"

using Engine::Preferences;

namespace {

constexpr const char* ConvertedKey = "Knotwell_LegacySavesConverted";

// The assignment is what counts: it installs Convert during static initialization. The constant
// merely gives it a place to run.
[[maybe_unused]] const auto hook = SaveManager::BeforeLoading = &LegacySaves::Convert;

std::string FileOf(const std::string& key) { return key + ".save"; }

// Logs an error and returns nullopt if the old save is unreadable.
std::optional<Engine::JsonValue> Read(const std::string& key) {
  Engine::JsonValue fields;
  std::string error = "it holds no object";
  try {
    const std::optional<std::string> file = Engine::Files::Read(FileOf(key));
    // A file takes precedence over a preference of the same name.
    const std::string text =
        file ? SecurityUtils::Decrypt(Engine::Trim(*file), MarketingSDK::Settings().legacySavePassPhrase)
             : Preferences::GetText(key);
    if (Engine::ParseJson(text, fields, error) && fields.IsObject()) return fields;
  } catch (const std::exception& wrong) {
    // Catching here lets one broken record be skipped while the others are still converted.
    error = wrong.what();
  }
  Log::Error("The old save {0} is unreadable: {1}", key, error);
  return std::nullopt;
}

}  // namespace

void LegacySaves::Convert() {
  if (Preferences::Has(ConvertedKey)) return;
  bool hasFound = false;
  for (const SaveClassRecord& record : SaveClasses::All()) {
    if (!Preferences::Has(record.Key) && !Engine::Files::Size(FileOf(record.Key))) continue;
    hasFound = true;
    if (const auto fields = Read(record.Key)) SaveManager::Import(record.Type, *fields);
  }
  // Set even if a found save was unreadable, so it is not tried again. With nothing found, the
  // next call searches once more.
  if (hasFound) Preferences::SetInt(ConvertedKey, 1);
}
