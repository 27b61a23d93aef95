#pragma once
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/assets/AssetFile.h"
#include "engine/base/Folders.h"
#include "engine/base/Log.h"
#include "engine/data/JsonOf.h"

namespace Engine {

// Loads data that has its own file, assets/FOLDER/NAME.json, and that templates refer to by name. T needs a Folder, a
// Name and a static Read(name, text) that throws JsonError.
template <class T>
struct NamedFile {
  static std::string Text(const std::string& name) {
    const std::string file = std::string(T::Folder) + "/" + name + ".json";
    std::optional<std::string> text = ReadAssetFile(AssetRoot() / file);
    if (!text) throw JsonError("there is no file " + file);
    return std::move(*text);
  }

  // Each file is read once and cached. A missing or invalid file logs one error and gives empty data.
  static std::shared_ptr<const T> Find(std::string_view name) {
    static std::map<std::string, std::shared_ptr<const T>, std::less<>> known;
    const auto found = known.find(name);
    if (found != known.end()) return found->second;
    std::shared_ptr<const T> data;
    try {
      data = T::Read(std::string(name), Text(std::string(name)));
    } catch (const JsonError& error) {
      Log::Error("{}/{}: {}", T::Folder, name, error.what());
      data = T::Read(std::string(name), "{}");
    }
    return known.emplace(name, std::move(data)).first->second;
  }

  static void Read(const JsonValue& from, std::shared_ptr<const T>& into, JsonReader& reader) {
    into = nullptr;
    if (from.IsNull()) return;
    if (!from.IsText()) reader.Refuse(from, "the name of a file in " + std::string(T::Folder));
    if (!from.AsText()->empty()) into = Find(*from.AsText());
  }
  static JsonValue Write(const std::shared_ptr<const T>& value, JsonWriter&) {
    return value ? JsonValue(value->Name) : JsonValue();
  }
};

}  // namespace Engine
