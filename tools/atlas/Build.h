#pragma once

#include <filesystem>

namespace Atlas {

// The counts of an atlas build.
struct Report {
  int Sprites = 0;
  int Drawn = 0;  // the others came from the cache
  int Pages = 0;
  int PagesWritten = 0;
};

// Turns the art folder into pageN.png and atlas.json. Throws with one line for each broken file.
Report Build(const std::filesystem::path& art, const std::filesystem::path& out);

}  // namespace Atlas
