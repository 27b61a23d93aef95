#pragma once
#include <algorithm>
#include <optional>
#include <string>
#include <vector>

#include "server/population/Population.h"

namespace Server {

// How the groups of a contest are made, as the member "contest" of the event's data file.
struct ContestRules {
  int groupSize = 5;     // the player included
  int target = 0;        // the score at which somebody has finished; 0: the highest score at the end wins
  int lowestScore = 0;   // what the weakest rival reaches in a whole run; less when the player joins late
  int highestScore = 0;  // and the strongest one; most are nearer to the weakest
  // A rival has one score for all, which other boards can show too. Otherwise he plays at the pace of each group.
  bool hasCommonScores = false;
  bool rivalsStartWithRun = false;  // whenever the player joins; otherwise they start together with him
  BOOST_DESCRIBE_CLASS(ContestRules, (),
                       (groupSize, target, lowestScore, highestScore, hasCommonScores, rivalsStartWithRun), (), ())
  static constexpr Engine::Note Notes[] = {{"groupSize", 0, Between<2, 100>},
                                           {"target", 0, Between<0, 1'000'000>},
                                           {"lowestScore", 0, Between<0, 1'000'000>},
                                           {"highestScore", 0, Between<1, 1'000'000>}};
};

// A player's part in one run of an event. All times are on the event's clock.
struct ContestEntry {
  static constexpr auto Table = "contest_entries";
  int Run = 0, Score = 0;
  int Attempt = 0;  // counts the groups that the player has joined in the run before this one
  // The rivals collect their scores between these two.
  Engine::DateTime JoinedAt, EndsAt;
  std::optional<Engine::DateTime> FinishedAt;  // when the target was reached
  bool IsPaid = false;
  std::vector<std::string> RivalIds;
  BOOST_DESCRIBE_CLASS(ContestEntry, (), (Run, Score, Attempt, JoinedAt, EndsAt, FinishedAt, IsPaid, RivalIds), (), ())
};

// Adds to the points of an event, up to more than anybody collects in one run. So sums of them cannot overflow.
inline int SumOfPoints(int points, int more) { return std::min(points + more, 1'000'000); }

// One member of a group.
struct ContestRow {
  std::string Id, Name;
  int Score = 0;
  std::optional<Engine::DateTime> FinishedAt;
  const SimulatedPlayer* Rival = nullptr;  // null for the player
};

// An event in which the calling player competes with a group of simulated rivals. Races and leagues are made of it: the
// group is formed when the player joins, and the rivals' scores rise until the run ends.
class Contest {
 public:
  // The event's data file has a "schedule" and the "contest" rules.
  Contest(Call& call, const std::string& event);
  // With other rules, for an event that has several stages.
  Contest(Call& call, const std::string& event, const ContestRules& rules);

  const EventRun Run;
  const ContestRules Rules;

  // The player's entry in this run, and in the last one before it that he has joined.
  std::optional<ContestEntry> Entry() const;
  std::optional<ContestEntry> PreviousEntry() const;

  // Joins the current run. Throws Refusal if it is over; joining again changes nothing.
  ContestEntry Join();
  // Joins a new group in place of the one before. Throws Refusal if the run is over.
  ContestEntry JoinAgain();
  // Sets the score of the current run. Returns false if the player has not joined, has finished, or the run is over.
  bool SetScore(int score);
  bool AddScore(int score);
  // Marks the reward of an entry as paid. Returns false if it was paid before.
  bool Pay(ContestEntry entry);

  // The group as it stands now or stood at the end: finishers first, then by score. The rank is the position.
  std::vector<ContestRow> Board(const ContestEntry& entry) const;
  int RankOf(const ContestEntry& entry) const;  // of the player, from 1

  // The score of anybody in the current run; 0 if he has not joined. Simulated players need common scores.
  int ScoreOf(const std::string& playerId) const;

 private:
  std::string KeyOf(const std::string& playerId, int run) const;
  std::string KeyOf(int run) const { return KeyOf(_call.PlayerId, run); }
  std::string GroupOf(const ContestEntry& entry) const;  // the seed of its rivals
  ContestEntry JoinGroup(int attempt);
  std::vector<std::pair<std::string, ContestEntry>> Entries() const;
  ContestRow RivalRow(const SimulatedPlayer& rival, const ContestEntry& entry) const;

  Call& _call;
  const std::string _event;
  const std::shared_ptr<const Population> _population;
};

}  // namespace Server
