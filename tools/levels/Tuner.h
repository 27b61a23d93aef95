#pragma once
#include <optional>
#include <string>
#include <vector>

#include "Plan.h"
#include "Results.h"
#include "engine/frame/Loop.h"

namespace Levels {

// Plays level files on a board of its own to find and check their move counts. Each function returns one line for the
// progress display, and throws when the level cannot be brought into its range.
class Tuner {
 public:
  explicit Tuner(int games);

  // Composes the level if its file is missing, with a rough move count.
  std::string ComposeMissing(const LevelPlan& plan);
  // Replaces a composed level by the one from its next good seed, with a rough move count.
  std::string Redo(const LevelPlan& plan);
  // Sets the move count. A composed level that has no good one is composed again.
  std::string Tune(const LevelPlan& plan);
  std::string Check(const LevelPlan& plan);
  std::string CheckAtFullRate(const LevelPlan& plan);
  // Also draws the connect-items level of the same number, if there is one.
  std::string Photograph(const LevelPlan& plan);

 private:
  using MoveCounts = std::vector<int>;  // what each game needed; Unfinished if that was more than the limit

  void Load(const std::string& text);
  // Adds games until there are `games`. Throws when one of them stalls or logs an error.
  void Play(const LevelPlan& plan, Run run, int games, int moveLimit, MoveCounts& counts);
  int Estimate(const LevelPlan& plan);
  std::string ComposeFrom(const LevelPlan& plan, int firstSeed);
  std::string WriteComposed(const LevelPlan& plan, int firstSeed);
  Measurement FindMoves(const LevelPlan& plan, int guess);
  std::string Measure(const LevelPlan& plan, Run run);
  void Shoot(const std::string& id);

  Engine::Loop _world;
  int _games;
  std::uint64_t _textHash = 0;  // of the loaded level
  std::string _error;
};

}  // namespace Levels
