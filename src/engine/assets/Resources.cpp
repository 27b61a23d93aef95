/*
 * Reads asset text from disk and caches the objects made from it by type and path. Find enters a
 * null placeholder, runs the reader it is given, then fills or erases the entry. _paths leads from
 * an object back to its path and points into the keys of _assets, so both maps must change
 * together.
 */
#include "engine/assets/Resources.h"

#include <algorithm>

#include "engine/assets/AssetFile.h"
#include "engine/base/Folders.h"
#include "engine/base/Log.h"
#include "engine/data/RecordDescription.h"
#include "engine/frame/FrameMeter.h"

namespace Engine {

namespace {
// Looks in the source assets first, then in the generated ones.
std::optional<std::string> ReadFrom(const std::string& file) {
  std::optional<std::string> text = ReadAssetFile(AssetRoot() / file);
  return text ? text : ReadAssetFile(GeneratedRoot() / file);
}
}  // namespace

bool ReadAssetRecord(const ValueType& type, void* into, const std::string& path, std::string& error) {
  const std::string file = path + ".json";
  const std::optional<std::string> text = ReadFrom(file);
  if (!text) {
    error = "there is no asset " + path;
    return false;
  }
  if (ReadText(type, into, *text, error, file)) return true;
  error = file + ": " + error;
  return false;
}

std::shared_ptr<void> Resources::Find(const std::type_info& type, std::string path, std::string& error, Read read) {
  // The null entry detects cycles: if a loads b and b loads a, the second search for a finds null
  // and fails instead of recursing without end.
  const auto [at, isNew] = _assets.try_emplace({type, std::move(path)});
  const std::string& kept = at->first.second;
  if (!isNew) {
    if (!at->second) error = Format("the asset {} is part of itself", kept);
    return at->second;
  }
  const FrameMeter::Part part(FrameMeter::Work::Assets, kept);
  std::shared_ptr<void> asset = read(kept, error);
  if (asset) {
    // The pointer stays valid because std::map never moves its keys.
    _paths[asset.get()] = &kept;
    return at->second = std::move(asset);
  }
  // A reader can succeed and still yield null, which leaves no error text. The message uses the
  // key, so it is built before the erase.
  if (error.empty()) error = Format("the asset {} is empty", kept);
  _assets.erase(at);
  return nullptr;
}

std::optional<std::string> Resources::LoadText(std::string_view path) {
  std::optional<std::string> text = ReadFrom(std::string(path) + ".txt");
  if (!text) LogMissing(Format("there is no text {}", path));
  return text;
}

std::vector<std::string> Resources::List(std::string_view folder, std::string_view ending) {
  std::vector<std::string> paths = ListAssets(AssetRoot(), folder, ending);
  for (std::string& path : ListAssets(GeneratedRoot(), folder, ending)) paths.push_back(std::move(path));
  std::sort(paths.begin(), paths.end());
  // unique removes only equal neighbours, hence the sort. A path found under both roots is listed
  // once.
  paths.erase(std::unique(paths.begin(), paths.end()), paths.end());
  return paths;
}

void Resources::ReleaseUnused() {
  Resources& resources = Current();
  std::size_t before;
  do {  // a released asset may have held the last reference to another
    before = resources._assets.size();
    std::erase_if(resources._assets, [&](const auto& entry) {
      // A count of 1 means that only the cache holds the asset. A placeholder counts 0, so an
      // asset being read is kept.
      if (entry.second.use_count() != 1) return false;
      resources._paths.erase(entry.second.get());
      return true;
    });
  } while (resources._assets.size() < before);
}

const std::string* Resources::PathOf(const void* object) {
  if (!Loop::IsRunning()) return nullptr;
  const auto& paths = Current()._paths;
  const auto found = paths.find(object);
  return found == paths.end() ? nullptr : found->second;
}

void Resources::LogMissing(const std::string& error) { Log::Error(error); }

}  // namespace Engine
