#pragma once

#include <array>
#include <filesystem>
#include <string>
#include <vector>

namespace Atlas {

// One SVG source file, with the shared definitions it uses already inserted.
struct Drawing {
  std::string Name;  // "pieces/red"
  std::string File;
  std::string Svg;
  int Width = 0;
  int Height = 0;
  std::array<int, 4> Border{};  // left, bottom, right, top
  std::array<double, 2> Pivot{0.5, 0.5};
  double PixelsPerUnit = 100;
  std::string Error;  // empty if the drawing is valid
};

// All drawings below the folder whose name starts with the prefix, sorted by name.
std::vector<Drawing> ReadArt(const std::filesystem::path& folder, const std::string& prefix = "");

// Throws the errors of all drawings as one, if there are any.
void ThrowErrors(const std::vector<Drawing>& drawings);

}  // namespace Atlas
