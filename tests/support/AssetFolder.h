#pragma once
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <string>

#include "engine/base/Folders.h"
#include "engine/text/Font.h"

// Redirects the asset folder to a temporary one during its lifetime.
class AssetFolder {
 public:
  AssetFolder() {
    Engine::Font();                        // fonts are read once, from the assets of the game
    std::filesystem::remove_all(_folder);  // a killed process with the same id may have left one
    Engine::UseAssetRoot(_folder);
  }
  ~AssetFolder() {
    Engine::UseAssetRoot(_before);
    std::filesystem::remove_all(_folder);
  }
  void Write(const std::string& file, const std::string& text) const {
    std::filesystem::create_directories((_folder / file).parent_path());
    std::ofstream(_folder / file) << text;
  }

 private:
  static inline int _count = 0;  // a name is never used again, because the texts of a folder are cached
  std::filesystem::path _before = Engine::AssetRoot();
  std::filesystem::path _folder = std::filesystem::temp_directory_path() /
                                  ("knotwell-assets-" + std::to_string(getpid()) + "-" + std::to_string(++_count));
};
