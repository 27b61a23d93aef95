#pragma once
#include <filesystem>

namespace Engine {

// Where the game finds what it ships: the assets as their authors wrote them, and what the build made of them (atlas
// pages, sounds).
const std::filesystem::path& AssetRoot();
const std::filesystem::path& GeneratedRoot();

// Tests read from folders of their own.
void UseAssetRoot(std::filesystem::path folder);
void UseGeneratedRoot(std::filesystem::path folder);

}  // namespace Engine
