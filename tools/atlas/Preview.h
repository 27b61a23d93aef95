#pragma once

#include <filesystem>
#include <string>

namespace Atlas {

// The options of `atlas --preview`.
struct PreviewOptions {
  std::string Match;
  int Columns = 0;  // 0 chooses a number that gives a roughly square sheet
  double Scale = 1;
  std::string Background = "#2c7b90";
};

// Draws all matching sprites with their names and sizes on one sheet; returns how many there are.
int Preview(const std::filesystem::path& art, const std::filesystem::path& out, const PreviewOptions& options);

}  // namespace Atlas
