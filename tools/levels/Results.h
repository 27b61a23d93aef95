#pragma once
#include <cmath>
#include <optional>
#include <string>

namespace Levels {

inline int Percent(double rate) { return static_cast<int>(std::lround(rate * 100)); }

// How often the automatic player won one version of a level file.
struct Measurement {
  int Moves = 0, Games = 0, Wins = 0;

  double Rate() const { return Games > 0 ? static_cast<double>(Wins) / Games : 0; }
  double StandardError() const;
};

// Each plays seeds of its own, but the last two share those of the tuning and the casual check. FullRate repeats the
// check at the frame rate of the game.
enum class Run { Tuning, Check, CasualCheck, FullRate, HelpTuning, HelpCheck };
constexpr int SeedRuns = 4;
inline bool HasHelp(Run run) { return run == Run::HelpTuning || run == Run::HelpCheck; }

// Measurements are kept in the build folder under a hash of the file, so an interrupted run goes on where it stopped
// and an edited level is measured again. Other help changes only the runs that have it.
void SaveMeasurement(Run run, const std::string& levelText, const Measurement& measurement);
std::optional<Measurement> FindMeasurement(Run run, const std::string& levelText);

// Writes the plot and the table into docs/ and prints a summary.
void WriteReport();

}  // namespace Levels
