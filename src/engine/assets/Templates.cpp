/*
 * Loads template files on demand and keeps one prototype per path in _files. Load serves Find as
 * well as TemplateBuilder, which calls back into it for base templates, so loads can nest while an
 * outer one is unfinished. ReloadIfChanged empties the cache when a file has a new write time.
 */
#include "engine/assets/Templates.h"

#include <algorithm>

#include "engine/assets/AssetFile.h"
#include "engine/assets/TemplateBuilder.h"
#include "engine/assets/TemplateFile.h"
#include "engine/base/Folders.h"
#include "engine/base/Log.h"
#include "engine/frame/FrameMeter.h"

namespace Engine {

namespace {
constexpr std::string_view Folder = "templates";
}  // namespace

Templates::Templates(Loop& loop) : Service(loop) {}
Templates::~Templates() = default;

Ref<Object> Templates::Find(std::string_view path) {
  std::string error;
  // Passing false accepts a prototype whose fields are still being filled, which is enough to
  // refer to it.
  Object* found = Current().Load(std::string(path), false, error);
  if (!found) Log::Error(error);
  return found;
}

std::vector<std::string> Templates::List(std::string_view folder) {
  return ListAssets(AssetRoot() / Folder, folder, ".json");
}

bool TemplateFileExists(std::string_view path) {
  std::error_code error;
  return std::filesystem::is_regular_file(AssetRoot() / Folder / Format("{}.json", path), error);
}

Object* Templates::Load(const std::string& path, bool mustBeComplete, std::string& error) {
  const auto known = _files.find(path);
  if (known != _files.end()) {
    // During Build the prototype is null and nobody can use it. During FillFields it exists but is
    // incomplete: a reference may point to it, but a copy would lack fields.
    if (known->second.Prototype && (known->second.IsComplete || !mustBeComplete)) return known->second.Prototype.get();
    error = Format("the template {} is part of itself", path);
    return nullptr;
  }

  const FrameMeter::Part part(FrameMeter::Work::Assets, path);
  const std::filesystem::path place = AssetRoot() / Folder / (path + ".json");
  const std::optional<std::string> text = ReadAssetFile(place);
  JsonValue json;
  if (!text) {
    error = Format("there is no template {}", path);
    return nullptr;
  }
  const std::string name = Format("{}/{}.json", Folder, path);
  if (!ParseJson(*text, json, error)) {
    error = name + ": " + error;
    return nullptr;
  }
  // Entered only after parsing, so a missing or malformed file is tried again next time. Nested
  // loads may insert more entries, but std::map keeps this reference valid.
  File& file = _files[path];
  std::error_code ignored;
  file.Written = std::filesystem::last_write_time(place, ignored);
  TemplateBuilder builder(*this, name);
  file.Prototype = builder.Build(json);
  builder.FillFields();
  file.IsComplete = true;
  return file.Prototype.get();
}

void Templates::ReloadIfChanged() {
  const auto hasChanged = [](const auto& entry) {
    std::error_code error;
    const auto written = std::filesystem::last_write_time(AssetRoot() / Folder / (entry.first + ".json"), error);
    // A file whose time cannot be read counts as unchanged, so deleting one triggers no reload.
    return !error && written != entry.second.Written;
  };
  if (std::none_of(_files.begin(), _files.end(), hasChanged)) return;
  // Other templates may include the changed one, so all are reloaded.
  for (auto& [path, file] : _files) _outdated.push_back(std::move(file.Prototype));
  _files.clear();
  Log::Info("Templates have changed and are read again");
  // Raised after the cache is emptied, so listeners that call Find get the new content.
  Reloaded.Raise();
}

}  // namespace Engine
