/*
 * Finds sounds by name and decodes their samples on demand. Handles point to entries in one table
 * that is never freed, so they stay valid and copies are cheap. A lookup reads only the length,
 * while Decoded loads the samples later.
 */
#include "engine/sound/SoundClip.h"

#include <map>

#include "engine/assets/AssetFile.h"
#include "engine/base/Folders.h"
#include "engine/base/Log.h"
#include "engine/data/JsonValue.h"
#include "engine/sound/SoundEntry.h"

namespace Engine {

namespace {
constexpr std::string_view Folder = "sound/", Ending = ".ogg";
}

// The cache of clips. A clip's file is opened when it is first looked up.
struct SoundClip::Table {
  static const Entry* Find(std::string_view name) {
    // Never freed, because a pool thread may still be decoding when the program ends.
    static auto& entries = *new std::map<std::string, std::unique_ptr<Entry>, std::less<>>;
    const auto at = entries.find(name);
    if (at != entries.end()) return at->second.get();
    auto entry = std::make_unique<Entry>();
    entry->Name = name;
    entry->Path = GeneratedRoot() / (std::string(Folder) + entry->Name + std::string(Ending));
    // A missing file is not remembered, so a later lookup checks the disk again.
    if (!std::filesystem::exists(entry->Path)) return nullptr;
    try {
      entry->Length = SoundFile(entry->Path).Length();
    } catch (const std::runtime_error& error) {
      Log::Error("The sound {} {}", name, error.what());
      // The null entry is stored, so a file that cannot be read is opened and reported here only
      // once.
      entry = nullptr;
    }
    return entries.emplace(name, std::move(entry)).first->second.get();
  }
};

SoundClip SoundClip::Find(std::string_view name) {
  const Entry* entry = Table::Find(name);
  if (!entry) Log::Error("There is no sound {}", name);
  return SoundClip(entry);
}

bool SoundClip::Exists(std::string_view name) { return Table::Find(name) != nullptr; }

std::vector<std::string> SoundClip::Names() {
  std::vector<std::string> names = ListAssets(GeneratedRoot(), Folder.substr(0, Folder.size() - 1), Ending);
  // Cuts the 6 characters of "sound/", because Find adds the folder itself.
  for (std::string& name : names) name.erase(0, Folder.size());
  return names;
}

const std::string& SoundClip::Name() const {
  static const std::string none;
  return _entry ? _entry->Name : none;
}
double SoundClip::Length() const { return _entry ? _entry->Length : 0; }

const std::vector<std::int16_t>& SoundClip::Entry::Decoded() const {
  // Threads that ask at the same time wait for a single decoding. If it throws, the next call
  // tries again. The channels and rate are also set here, so they are valid only afterwards.
  std::call_once(_decoding, [this] {
    SoundFile file(Path);
    _channels = file.Channels(), _rate = file.Rate();
    _samples = file.Read(file.Count());
  });
  return _samples;
}

void JsonOf<SoundClip>::Read(const JsonValue& from, SoundClip& into, JsonReader& reader) {
  into = {};
  // Null and empty text both mean no sound and leave the handle empty without an error.
  if (from.IsNull() || (from.IsText() && from.AsText()->empty())) return;
  if (!from.IsText() || !SoundClip::Exists(*from.AsText())) reader.Refuse(from, "the name of a sound");
  into = SoundClip::Find(*from.AsText());
}
JsonValue JsonOf<SoundClip>::Write(const SoundClip& value, JsonWriter&) {
  return value ? JsonValue(value.Name()) : JsonValue();
}

}  // namespace Engine
