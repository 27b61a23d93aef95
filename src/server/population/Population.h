#pragma once
#include <memory>
#include <string>
#include <vector>

#include "server/core/Call.h"

namespace Server {

// A simulated player. What he has done follows from the time that has passed, so nothing about him is stored.
struct SimulatedPlayer {
  std::string Id, Name;
  int Team = -1;              // index in Population::Teams; -1: none
  Engine::DateTime JoinedAt;  // may lie in the future
  double LevelsPerDay = 0;    // at the beginning: from 0.1, which is seldom, to 4
  double Goal = 0;            // the level that he comes closer to ever more slowly

  // All levels won so far, those of the endless league included; below 1 if he has not joined yet.
  int LevelsAt(Engine::DateTime now) const;
  bool HasJoined(Engine::DateTime now) const { return JoinedAt <= now; }
  // Every country has a part of the simulated players, different ones in each.
  bool LivesIn(std::string_view country) const;
};

// A team of simulated players.
struct SimulatedTeam {
  std::string Id, Name, Description, Logo;
  bool IsOpen = true;
  int RequiredLevel = 0;
  std::vector<int> Members;  // indices in Population::Players; the first one leads
};

// The simulated players and teams that boards, teams and races draw from. They depend only on the server's seed, and
// new players join over the years.
class Population {
 public:
  static std::shared_ptr<const Population> Of(Call& call);

  std::vector<SimulatedPlayer> Players;
  std::vector<SimulatedTeam> Teams;
  int LastLevel = 0;  // the endless league follows it

  // These return null if the id is not that of a simulated one.
  const SimulatedPlayer* FindPlayer(const std::string& id) const;
  const SimulatedTeam* FindTeam(const std::string& id) const;

  // Chooses players who have joined and whose level is close to the given one; for somebody who has won every level,
  // only others who have. Store their ids for as long as you need the same ones, because later others are close.
  std::vector<const SimulatedPlayer*> Rivals(Call& call, std::string_view subject, int level, int count) const;

 private:
  Population(std::int64_t seed, Engine::DateTime created);
};

// The part of `total` that somebody has reached who plays from time to time: it begins at 0, never falls and ends at
// `total`. Equal generators give the same course.
int ScoreAt(Engine::RandomSource random, double partDone, int total);

template <class T>
const T& OneOf(const std::vector<T>& list, Engine::RandomSource& random) {
  return list[static_cast<std::size_t>(random.Range(0, static_cast<int>(list.size())))];
}

}  // namespace Server
