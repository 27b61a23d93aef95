#include "server/core/Data.h"

#include <map>
#include <mutex>

#include "engine/assets/AssetFile.h"
#include "engine/base/Folders.h"
#include "engine/base/Log.h"

namespace Server {

const Engine::JsonValue& DataFile(const std::string& name) {
  static std::mutex mutex;
  static std::map<std::string, Engine::JsonValue> files;
  const std::lock_guard lock(mutex);
  const auto [file, isNew] = files.try_emplace(name);
  if (!isNew) return file->second;
  const std::optional<std::string> text = Engine::ReadAssetFile(Engine::AssetRoot() / "server" / (name + ".json"));
  if (std::string error; text && !Engine::ParseJson(*text, file->second, error)) LogUnreadable(name, error);
  return file->second;
}

void LogUnreadable(const std::string& name, const std::string& error) {
  Engine::Log::Error("Server: the data file {}.json cannot be read: {}", name, error);
}

}  // namespace Server
