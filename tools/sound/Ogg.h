#pragma once

#include <filesystem>
#include <string>

#include "Curve.h"

namespace Sound {

// The key is a hash of the recipe. It is stored in the file's comments.
void WriteOgg(const std::filesystem::path& path, const std::vector<Samples>& channels, const std::string& key);
std::string ReadKey(const std::filesystem::path& path);
std::vector<Samples> ReadOgg(const std::filesystem::path& path);

}  // namespace Sound
