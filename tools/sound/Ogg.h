#pragma once

#include <filesystem>
#include <string>

#include "Curve.h"

namespace Sound {

// The key says what the file was made from and stands in its comments.
void WriteOgg(const std::filesystem::path& path, const std::vector<Samples>& sides, const std::string& key);
std::string ReadKey(const std::filesystem::path& path);
std::vector<Samples> ReadOgg(const std::filesystem::path& path);

}  // namespace Sound
