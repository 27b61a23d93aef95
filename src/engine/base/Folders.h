#pragma once
#include <filesystem>

namespace Engine {

// The folders of the source assets and of the assets that the build generates (atlas pages, sounds).
const std::filesystem::path& AssetRoot();
const std::filesystem::path& GeneratedRoot();

// Tests use these to read assets from their own folders.
void UseAssetRoot(std::filesystem::path folder);
void UseGeneratedRoot(std::filesystem::path folder);

}  // namespace Engine
