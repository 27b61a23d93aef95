/*
 * Keeps one process-wide table of parsed JSON files, next to the readers that turn such a file
 * into a described record. Constants register their readers first; ReadAllData then parses each
 * registered file, hands it to its reader, compares the record that comes back with the file and
 * only then stores the file. DataFile serves the same table and reads on demand what is not in it
 * yet.
 */
#include "server/core/Data.h"

#include <map>
#include <mutex>

#include "engine/assets/AssetFile.h"
#include "engine/base/Folders.h"
#include "engine/base/Log.h"

namespace Server {

namespace {

struct Files {
  std::mutex Mutex;
  std::map<std::string, Engine::JsonValue> Read;
  std::map<std::string, DataReader> Registered;
};

// Created at the first call, so constants in other source files can register before this file's
// own globals would be ready.
Files& AllFiles() {
  static Files files;
  return files;
}

std::filesystem::path FileOf(const std::string& name) { return Engine::AssetRoot() / "server" / (name + ".json"); }

// What the record does not have is misspelt in the file.
void RefuseUnknown(const Engine::JsonValue& file, const Engine::JsonValue& record, const std::string& path) {
  for (const Engine::JsonMember& member : file.Object()) {
    // The path grows with the recursion: member "b" in the first item of list "a" is reported as
    // "a[0].b".
    const std::string memberPath = path + (path.empty() ? "" : ".") + member.Name;
    const Engine::JsonValue* known = record.Find(member.Name);
    if (!known) throw std::runtime_error(memberPath + ": is unknown");
    RefuseUnknown(member.Value, *known, memberPath);
  }
  for (std::size_t i = 0; i < file.Items().size(); ++i)
    RefuseUnknown(file.Items()[i], record.Items().at(i), Engine::Format("{}[{}]", path, i));
}

}  // namespace

const Engine::JsonValue& DataFile(const std::string& name) {
  Files& files = AllFiles();
  const std::lock_guard lock(files.Mutex);
  // The entry is made before reading, so a file that is absent or unreadable stays as an empty
  // value and is not tried again here. Map nodes do not move, so the returned reference survives
  // later insertions.
  const auto [file, isNew] = files.Read.try_emplace(name);
  if (!isNew) return file->second;
  const std::optional<std::string> text = Engine::ReadAssetFile(FileOf(name));
  if (std::string error; text && !Engine::ParseJson(*text, file->second, error)) LogUnreadable(name, error);
  return file->second;
}

void LogUnreadable(const std::string& name, const std::string& error) {
  Engine::Log::Error("Server: the data file {}.json cannot be read: {}", name, error);
}

void RegisterData(const std::string& name, DataReader read) {
  if (!AllFiles().Registered.emplace(name, std::move(read)).second) throw std::logic_error("Registered twice: " + name);
}

void ReadAllData() {
  Files& files = AllFiles();
  const std::lock_guard lock(files.Mutex);
  for (const auto& [name, read] : files.Registered) try {
      const std::optional<std::string> text = Engine::ReadAssetFile(FileOf(name));
      if (!text) throw std::runtime_error("there is no such file");
      Engine::JsonValue file;
      if (std::string error; !Engine::ParseJson(*text, file, error)) throw std::runtime_error(error);
      // The reader throws if the record cannot be read; what it returns is the yardstick for
      // unknown members.
      RefuseUnknown(file, read(file), "");
      files.Read[name] = std::move(file);
    } catch (const std::exception& error) {
      throw std::runtime_error(Engine::Format("{}: {}", FileOf(name).string(), error.what()));
    }
}

}  // namespace Server
