/*
 * Builds a map from screen id to template path and creation mode, once, in the constructor. The
 * mode comes from a light look into each JSON file, without building the template. Lookups
 * afterwards touch only the map, whose key order makes the lists of ids alphabetical.
 */
#include "ui/framework/ScreenCatalog.h"

#include "engine/assets/AssetFile.h"
#include "engine/assets/Templates.h"
#include "engine/base/Folders.h"
#include "engine/base/Log.h"
#include "engine/data/Json.h"

namespace {

constexpr const char* CreationKey = "creation";

// Only checks the value: the catalog reads the key from the file, so that it need not build every template.
const Engine::RegisterObjectKey CreationKeyCheck(CreationKey, [](Engine::Object&, const Engine::JsonValue& from,
                                                                 Engine::JsonReader& reader) {
  // The value is read into a local and dropped. Only what the reader reports about it matters
  // here.
  ScreenCreation creation{};
  Engine::JsonOf<ScreenCreation>::Read(from, creation, reader);
});

// Errors in the file are logged when the template itself is loaded.
ScreenCreation ReadCreation(const std::string& path) {
  // A file that can't be read counts as empty text, which leaves the mode at OnDemand.
  const std::string text = Engine::ReadAssetFile(Engine::AssetRoot() / "templates" / (path + ".json")).value_or("");
  ScreenCreation creation = ScreenCreation::OnDemand;
  Engine::JsonValue json;
  std::string error;
  // The text search spares most of the work for files that never mention the key. The word may
  // also stand deeper in the file or inside a value, so the parsed root must have it too.
  if (text.find(CreationKey) != std::string::npos && Engine::ParseJson(text, json, error) && json.Find(CreationKey))
    Engine::FromJson(json[CreationKey], creation, error);
  return creation;
}

}  // namespace

ScreenCatalog::ScreenCatalog() {
  for (const std::string& path : Engine::Templates::List("screens")) {
    if (path.find("/parts/") != std::string::npos) continue;
    // The id is the part after the last slash: "screens/shop/News_Popup" gives "News_Popup". A
    // path without a slash is its own id, because npos + 1 is 0. For a repeated id try_emplace
    // keeps the first entry.
    const auto [entry, isNew] = _entries.try_emplace(path.substr(path.rfind('/') + 1), Entry{path, ReadCreation(path)});
    if (!isNew) Engine::Log::Error("{} and {} have the same screen id", entry->second.Path, path);
  }
}

const std::string* ScreenCatalog::FindPath(const std::string& screenId) const {
  const auto found = _entries.find(screenId);
  return found == _entries.end() ? nullptr : &found->second.Path;
}

std::vector<std::string> ScreenCatalog::Ids() const {
  std::vector<std::string> ids;
  for (const auto& [id, entry] : _entries) ids.push_back(id);
  return ids;
}

std::vector<std::string> ScreenCatalog::Ids(ScreenCreation creation) const {
  std::vector<std::string> ids;
  for (const auto& [id, entry] : _entries)
    if (entry.Creation == creation) ids.push_back(id);
  return ids;
}
