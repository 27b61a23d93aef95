#pragma once
#include <optional>
#include <string>
#include <vector>

#include "Plan.h"
#include "Results.h"
#include "app/debug/autoplay/LevelTrials.h"
#include "engine/frame/Loop.h"

namespace Levels {

// Plays level files on a board of its own to find and check their move counts. Each function returns one line for the
// progress display, and throws when the level cannot be brought into its range.
class Tuner {
 public:
  Tuner(int games, bool draws);

  // Composes the level if its file is missing, with a rough move count.
  std::string ComposeMissing(const LevelPlan& plan);
  // Replaces a composed level by the one from its next good seed, with a rough move count.
  std::string Redo(const LevelPlan& plan);
  // Sets the move count and the help after losses. A composed level that has no good count is composed again.
  std::string Tune(const LevelPlan& plan);
  std::string Check(const LevelPlan& plan);
  std::string CheckAtFullRate(const LevelPlan& plan);
  // Also draws the connect-items level of the same number, if there is one.
  std::string Photograph(const LevelPlan& plan);

 private:
  using Games = std::vector<LevelTrials::Result>;

  void Load(const std::string& text);
  // Adds games until there are `count`. Throws when one of them stalls or logs an error.
  void Play(const LevelPlan& plan, Run run, int count, int moveLimit, Games& games,
            const Strategies::Strategy& strategy);
  // Lets the goal for a colour end about together with the others.
  std::string WithColorGoal(const LevelPlan& plan, const std::string& text);
  int Estimate(const LevelPlan& plan);
  std::string ComposeFrom(const LevelPlan& plan, int firstSeed);
  std::string WriteComposed(const LevelPlan& plan, int firstSeed);
  Measurement FindMoves(const LevelPlan& plan, int guess, Games& games);
  std::string TuneMoves(const LevelPlan& plan);
  std::string TuneHelp(const LevelPlan& plan);
  // Says what would bore or annoy a player of a composed level, or nothing.
  std::string FindFault(const LevelPlan& plan, int moves, const Games& games);
  std::string Measure(const LevelPlan& plan, Run run);
  void Shoot(const std::string& id);

  Engine::Loop _world;
  int _games;
  std::uint64_t _textHash = 0;  // of the loaded level, without its help
  std::string _error;
};

}  // namespace Levels
