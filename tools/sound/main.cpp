/*
 * Command line of the sound tool: it either renders recipes into a folder or prints a table of
 * measurements for the clips in one. Options come as name and value pairs, and exactly one of
 * --out and --measure must be given. The exit code is 2 for wrong usage, 1 when the work throws
 * and 0 otherwise.
 */
#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <iostream>
#include <map>
#include <set>
#include <string>

#include "Build.h"
#include "Finish.h"
#include "Ogg.h"

namespace {

constexpr const char* Usage =
    "sound --out DIR [--recipes assets/sound]\n"
    "    renders the sounds whose recipe changed\n"
    "sound --measure DIR\n"
    "    lists length, peak and loudness of the rendered sounds\n";

void Measure(const std::string& folder) {
  // The set sorts the files, since a directory is listed in no particular order.
  std::set<std::filesystem::path> files;
  for (const auto& entry : std::filesystem::directory_iterator(folder))
    if (entry.path().extension() == ".ogg") files.insert(entry.path());
  std::printf("%-36s %8s %6s %9s %6s\n", "", "seconds", "peak", "loudness", "step");
  for (const auto& file : files) {
    std::vector<Sound::Samples> channels = Sound::ReadOgg(file);
    // The step is the largest jump between neighbouring samples, where a click would show. It
    // starts with the first sample, which is a jump from silence.
    float peak = 0, step = std::abs(channels[0][0]);
    for (const Sound::Samples& channel : channels)
      for (std::size_t i = 0; i < channel.size(); ++i) {
        peak = std::max(peak, std::abs(channel[i]));
        if (i > 0) step = std::max(step, std::abs(channel[i] - channel[i - 1]));
      }
    std::printf("%-36s %8.2f %6.2f %9.1f %6.2f\n", file.stem().c_str(), double(channels[0].size()) / Sound::Rate, peak,
                Sound::Loudness(channels, channels.size() == 1 ? 0.15 : 3), step);
  }
}

}  // namespace

int main(int count, char** arguments) {
  std::map<std::string, std::string> options{{"--recipes", "assets/sound"}, {"--out", ""}, {"--measure", ""}};
  for (int i = 1; i < count; i += 2) {
    // An unknown name, or a last name without a value, ends in the usage text.
    if (!options.contains(arguments[i]) || i + 1 == count) {
      std::cerr << Usage;
      return 2;
    }
    options[arguments[i]] = arguments[i + 1];
  }
  // Equal means that both are missing or both are given.
  if (options["--out"].empty() == options["--measure"].empty()) {
    std::cerr << Usage;
    return 2;
  }
  try {
    if (!options["--measure"].empty()) {
      Measure(options["--measure"]);
      return 0;
    }
    auto start = std::chrono::steady_clock::now();
    Sound::Report report = Sound::Build(options["--recipes"], options["--out"]);
    std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
    std::cout << "sound: " << report.Clips << " clips (" << report.Rendered << " rendered), " << time.count() << " s\n";
  } catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
  }
}
