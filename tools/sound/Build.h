#pragma once

#include <filesystem>
#include <string>

#include "Recipe.h"

namespace Sound {

struct Report {
  int Clips = 0;
  int Rendered = 0;  // the others had not changed
};

// Renders one clip: one side for effects, two for music. The name decides what chance brings.
std::vector<Samples> Render(const Sound& sound, const Instruments& instruments, const std::string& name);

// Turns the recipes of a folder into .ogg files. Throws with one line for each broken recipe.
Report Build(const std::filesystem::path& recipes, const std::filesystem::path& out);

}  // namespace Sound
