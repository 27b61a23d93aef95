/*
 * Reads the command line as pairs of name and value and runs one of three jobs. A preview takes
 * precedence, then a single sprite, which needs --out as well, and then the full build. The exit
 * code is 0 on success, 1 after an exception and 2 for a wrong command line.
 */
#include <chrono>
#include <cstdlib>
#include <iostream>
#include <map>
#include <string>

#include "Art.h"
#include "Build.h"
#include "Picture.h"
#include "Preview.h"

namespace {

constexpr const char* Usage =
    "atlas --out DIR [--art assets/art]\n"
    "    draws all sprites and packs them into pages with an index\n"
    "atlas --preview OUT.png [--art assets/art] [--match PREFIX] [--columns N] [--scale S] [--background \"#2c7b90\"]\n"
    "    draws a labelled sheet of the sprites whose names start with PREFIX\n"
    "atlas --single NAME --out OUT.png [--art assets/art]\n"
    "    draws one sprite on a transparent ground\n";

}  // namespace

int main(int count, char** arguments) {
  // Holds the defaults and is also the list of known names, so a new option must be entered here
  // to be accepted.
  std::map<std::string, std::string> options{
      {"--art", "assets/art"}, {"--out", ""},      {"--preview", ""}, {"--match", ""},
      {"--single", ""},        {"--columns", "0"}, {"--scale", "1"},  {"--background", "#2c7b90"}};
  for (int i = 1; i < count; i += 2) {
    // A name at the very end has no value: with "atlas --out" i is 1 and count is 2. If a name is
    // repeated, its last value counts.
    if (!options.contains(arguments[i]) || i + 1 == count) {
      std::cerr << Usage;
      return 2;
    }
    options[arguments[i]] = arguments[i + 1];
  }
  try {
    auto start = std::chrono::steady_clock::now();
    if (!options["--preview"].empty()) {
      int sprites = Atlas::Preview(options["--art"], options["--preview"],
                                   {options["--match"], std::atoi(options["--columns"].c_str()),
                                    std::atof(options["--scale"].c_str()), options["--background"]});
      std::cout << options["--preview"] << ": " << sprites << " sprites\n";
    } else if (!options["--single"].empty() && !options["--out"].empty()) {
      const std::vector<Atlas::Drawing> drawings = Atlas::ReadArt(options["--art"], options["--single"]);
      // A drawing can carry an error instead of a usable picture, so this comes before the first
      // one is rendered.
      Atlas::ThrowErrors(drawings);
      if (drawings.empty()) throw std::runtime_error("there is no sprite " + options["--single"]);
      // Uses the default scale of 1; --scale is for the preview alone.
      Atlas::WritePng(Atlas::Render(drawings[0]), options["--out"]);
    } else if (!options["--out"].empty()) {
      Atlas::Report report = Atlas::Build(options["--art"], options["--out"]);
      std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
      std::cout << "atlas: " << report.Sprites << " sprites (" << report.Drawn << " drawn), " << report.Pages
                << " pages (" << report.PagesWritten << " written), " << time.count() << " s\n";
    } else {
      std::cerr << Usage;
      return 2;
    }
  } catch (const std::exception& error) {
    // The message may have several lines, as a build reports each broken file on its own line.
    std::cerr << error.what() << '\n';
    return 1;
  }
}
