#pragma once

#include <filesystem>
#include <string>

#include "Recipe.h"

namespace Sound {

// The counts of a sound build.
struct Report {
  int Clips = 0;
  int Rendered = 0;  // the others had not changed
};

// Renders one clip: mono for effects, stereo for music. The name seeds the random generator.
std::vector<Samples> Render(const Sound& sound, const Instruments& instruments, const std::string& name);

// Turns the recipes of a folder into .ogg files. Throws with one line for each broken recipe.
Report Build(const std::filesystem::path& recipes, const std::filesystem::path& out);

}  // namespace Sound
