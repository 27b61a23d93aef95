#pragma once
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "engine/base/Action.h"
#include "engine/data/Json.h"
#include "engine/frame/Loop.h"
#include "engine/objects/Routine.h"

namespace Engine {

// Reads an asset file. By default it is one JSON record, whose "$type" may select a subclass. Other file formats
// specialize AssetOf.
bool ReadAssetRecord(const ValueType& type, void* into, const std::string& path, std::string& error);
template <class T>
struct AssetOf {
  static constexpr std::string_view Ending = ".json";
  static std::shared_ptr<T> Read(const std::string& path, std::string& error) {
    std::shared_ptr<T> asset;
    return ReadAssetRecord(ValueTypeOf<std::shared_ptr<T>>(), &asset, path, error) ? asset : nullptr;
  }
};

// Loads and caches shipped assets by their path below assets/, without the extension. A path always gives the same
// object, including changes made to it, until it is unreferenced and ReleaseUnused is called.
class Resources : public Service {
 public:
  using Service::Service;
  static Resources& Current() { return Loop::Of<Resources>(); }

  // Logs an error and returns null if the asset is missing or invalid.
  template <class T>
  static std::shared_ptr<T> Load(std::string_view path) {
    std::string error;
    std::shared_ptr<T> asset = Load<T>(path, error);
    if (!asset) LogMissing(error);
    return asset;
  }
  template <class T>
  static std::shared_ptr<T> Load(std::string_view path, std::string& error) {
    return std::static_pointer_cast<T>(
        Current().Find(typeid(T), std::string(path), error, [](const std::string& path, std::string& error) {
          return std::static_pointer_cast<void>(AssetOf<T>::Read(path, error));
        }));
  }
  // Loads the asset in the next frame.
  template <class T>
  static void LoadLater(std::string path, Action<std::shared_ptr<T>> done) {
    PostToMain([path = std::move(path), done = std::move(done)] {
      if (done.IsAlive()) done(Load<T>(path));
    });
  }
  // Loads all assets in a folder and its subfolders, sorted by path.
  template <class T>
  static std::vector<std::shared_ptr<T>> LoadAll(std::string_view folder) {
    std::vector<std::shared_ptr<T>> assets;
    for (const std::string& path : List(folder, AssetOf<T>::Ending))
      if (std::shared_ptr<T> asset = Load<T>(path)) assets.push_back(std::move(asset));
    return assets;
  }

  // Returns the content of path + ".txt". Logs an error and returns nullopt if the file is missing.
  static std::optional<std::string> LoadText(std::string_view path);
  static std::vector<std::string> List(std::string_view folder, std::string_view ending);

  static void ReleaseUnused();
  // Returns the path of a loaded asset, or null for any other object.
  static const std::string* PathOf(const void* object);

 private:
  using Read = std::shared_ptr<void> (*)(const std::string& path, std::string& error);
  using Key = std::pair<std::type_index, std::string>;

  std::shared_ptr<void> Find(const std::type_info& type, std::string path, std::string& error, Read read);
  static void LogMissing(const std::string& error);

  std::map<Key, std::shared_ptr<void>> _assets;  // an entry is null while its asset is being read
  std::unordered_map<const void*, const std::string*> _paths;
};

}  // namespace Engine
