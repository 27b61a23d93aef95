/*
 * Holds both folders in local statics that start with the compiled-in paths on first use, so other
 * static objects may ask for them during their construction.
 */
#include "engine/base/Folders.h"

namespace Engine {

namespace {
std::filesystem::path& Assets() {
  static std::filesystem::path folder = KNOTWELL_ASSETS;
  return folder;
}
std::filesystem::path& Generated() {
  static std::filesystem::path folder = KNOTWELL_GENERATED;
  return folder;
}
}  // namespace

const std::filesystem::path& AssetRoot() { return Assets(); }
const std::filesystem::path& GeneratedRoot() { return Generated(); }
// Assigns in place, so references returned earlier by AssetRoot show the new folder.
void UseAssetRoot(std::filesystem::path folder) { Assets() = std::move(folder); }
void UseGeneratedRoot(std::filesystem::path folder) { Generated() = std::move(folder); }

}  // namespace Engine
