#pragma once
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "server/teams/Teams.h"

namespace Server {

// What a real player has collected for a team in one run of an event, by "EVENT/PLAYER/RUN". It begins with the first
// points. All times are on the event's clock.
struct TeamPart {
  static constexpr auto Table = "team_parts";
  std::string Team;
  int Run = 0;
  Engine::DateTime Start, End;  // of the run
  std::vector<int> Rewards;     // that the player has got; the event numbers them
  std::string Name, Logo;       // of the team, which can end before the player sees the result
  bool IsShown = false;         // whether the game has got the result as that of the previous run

  bool Has(int reward) const;
  EventRun RunAt(Engine::DateTime now) const { return {Run, Start, End, now}; }
  BOOST_DESCRIBE_CLASS(TeamPart, (), (Team, Run, Start, End, Rewards, Name, Logo, IsShown), (), ())
};

// Who has been in a team during a run, by "EVENT/TEAM/RUN". Only teams with real players need one.
struct TeamRoster {
  static constexpr auto Table = "team_rosters";
  struct Stay {
    int Points = 0;                         // those of simulated players are computed and added
    Engine::DateTime Since;                 // the run's start, or when they joined later
    std::optional<Engine::DateTime> Until;  // when they left
    BOOST_DESCRIBE_CLASS(Stay, (), (Points, Since, Until), (), ())
  };
  std::map<std::string, Stay> Stays;  // by player id
  BOOST_DESCRIBE_CLASS(TeamRoster, (), (Stays), (), ())
};

// An event in which the members of a team collect points together, such as pins or maps. Simulated members do so over
// time. The points of somebody who leaves stay with the team, and so does the right to the rewards at the end: a player
// collects for one team in each run.
class TeamContest {
 public:
  TeamContest(Call& call, const std::string& event);

  const EventRun Run;
  const std::string TeamId;  // the calling player's team; empty without one

  // The player's part in this run, and in the first one before it that still owes him something, or else the last one.
  std::optional<TeamPart> Part() const;
  std::optional<TeamPart> PreviousPart(const std::function<bool(const TeamPart&)>& isOwed) const;
  void NoteShown(TeamPart part);
  // Whether the player's points count for the team that he is in.
  bool TakesPart() const;
  // Returns false if they do not, or the run is over.
  bool AddPoints(int points);
  // Notes that the player gets a reward. Returns false if he had it before. A previous run pays only once it was shown:
  // the requests do not name the run, and one that comes late must not use up the reward of the next one.
  bool Pay(TeamPart part, int reward);

  struct Row {
    std::string PlayerId;
    int Points = 0;  // -1: collects for another team in this run
  };
  // The members, and those who have left points behind; the highest first.
  std::vector<Row> Board(const std::string& teamId, const EventRun& run);
  static int Sum(const std::vector<Row>& board);
  int PointsOf(const std::string& teamId, const EventRun& run) { return Sum(Board(teamId, run)); }

  // Gives points to the player's team as if a team mate had collected them.
  void AddPointsOfMate(int points);

 private:
  std::vector<TeamPart> PreviousParts() const;  // the oldest first
  std::string PartKey(const std::string& playerId, int run) const;
  std::string RosterKey(const std::string& teamId, int run) const;
  TeamRoster RosterOf(const std::string& teamId, const EventRun& run);
  int SimulatedPoints(const std::string& playerId, const TeamRoster::Stay& stay, const EventRun& run) const;

  Call& _call;
  const std::string _event;
  Teams _teams;
  const std::shared_ptr<const Population> _population;
};

}  // namespace Server
