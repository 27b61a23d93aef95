/*
 * Keeps the score of events in which the members of a team collect points together. A real
 * player's part says which team he collects for and which rewards he has had, while the points
 * themselves lie in the roster of that team. RosterOf brings the roster up to date with the
 * membership before it is read or added to. Board then adds what simulated members have collected
 * by now, which is computed anew on each call and not stored.
 */
#include "server/teams/TeamContest.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "engine/data/Record.h"
#include "server/core/Operation.h"
#include "server/events/Contest.h"
#include "server/events/RankReward.h"

ENGINE_RECORD(Server::TeamPart);
ENGINE_RECORD(Server::TeamRoster);

namespace Server {

namespace {

// A simulated member collects this much each day, and more with each level that he usually wins. So the teams of slow
// players reach something too.
constexpr double PointsPerDay = 0.8, PointsPerLevel = 0.4;
constexpr std::size_t MostStays = 300;  // in a team during one run; those who have left with the fewest points go first

// Parts of a day count too: 36 hours are 1.5.
double DaysOf(const EventRun& run) {
  return std::chrono::duration<double, std::ratio<86400>>(run.End - run.Start).count();
}

}  // namespace

bool TeamPart::Has(int reward) const { return std::ranges::find(Rewards, reward) != Rewards.end(); }

// Members are set up in the order of the header, where TeamId comes before _teams, so it needs a
// Teams of its own. Run and TeamId stay as they were at this moment.
TeamContest::TeamContest(Call& call, const std::string& event)
    : Run(call.Event(event)),
      TeamId(Teams(call).TeamOf(call.PlayerId)),
      _call(call),
      _event(event),
      _teams(call),
      _population(Population::Of(call)) {}

std::string TeamContest::PartKey(const std::string& playerId, int run) const {
  return Engine::Format("{}/{}/{}", _event, playerId, run);
}

std::string TeamContest::RosterKey(const std::string& teamId, int run) const {
  return Engine::Format("{}/{}/{}", _event, teamId, run);
}

std::optional<TeamPart> TeamContest::Part() const {
  return _call.Records.Find<TeamPart>(PartKey(_call.PlayerId, Run.Number));
}

std::vector<TeamPart> TeamContest::PreviousParts() const {
  std::vector<TeamPart> parts;
  for (auto& [key, part] : _call.Records.List<TeamPart>(Engine::Format("{}/{}/", _event, _call.PlayerId)))
    if (part.Run < Run.Number) parts.push_back(std::move(part));
  // By number, since as text in the keys run 10 would stand before run 9.
  std::ranges::sort(parts, {}, &TeamPart::Run);
  return parts;
}

std::optional<TeamPart> TeamContest::PreviousPart(const std::function<bool(const TeamPart&)>& isOwed) const {
  const std::vector<TeamPart> parts = PreviousParts();
  if (const auto owed = std::ranges::find_if(parts, isOwed); owed != parts.end()) return *owed;
  return parts.empty() ? std::nullopt : std::optional(parts.back());
}

void TeamContest::NoteShown(TeamPart part) {
  if (!std::exchange(part.IsShown, true)) _call.Records.Put(PartKey(_call.PlayerId, part.Run), part);
}

bool TeamContest::TakesPart() const {
  const std::optional<TeamPart> part = Part();
  return !TeamId.empty() && (!part || part->Team == TeamId);
}

bool TeamContest::AddPoints(int points) {
  if (!Run.IsRunning() || !TakesPart()) return false;
  // Nothing is stored here, so a call without points does not bind the player to this team for the
  // run.
  if (points <= 0) return true;
  if (!Part()) {
    const std::vector<TeamPart> previous = PreviousParts();
    // The latest previous part stays however old it is, because PreviousPart falls back on it.
    for (const TeamPart& part : previous)
      if (part.Run < previous.back().Run && part.End < Run.Now - std::chrono::weeks(KeptWeeks))
        _call.Records.Remove<TeamPart>(PartKey(_call.PlayerId, part.Run));
    const Team team = _teams.Find(TeamId).value_or(Team());
    _call.Records.Put(PartKey(_call.PlayerId, Run.Number),
                      TeamPart{TeamId, Run.Number, Run.Start, Run.End, {}, team.Name, team.Logo});
  }
  TeamRoster roster = RosterOf(TeamId, Run);
  int& own = roster.Stays[_call.PlayerId].Points;
  own = SumOfPoints(own, points);
  _call.Records.Put(RosterKey(TeamId, Run.Number), roster);
  return true;
}

bool TeamContest::Pay(TeamPart part, int reward) {
  // The part is written back as it was passed, so it must be fresh: a copy read before NoteShown
  // still has IsShown unset and is refused here for a previous run.
  if (part.Has(reward) || (part.Run < Run.Number && !part.IsShown)) return false;
  part.Rewards.push_back(reward);
  _call.Records.Put(PartKey(_call.PlayerId, part.Run), part);
  return true;
}

// Follows the membership, because nobody tells the events about it.
TeamRoster TeamContest::RosterOf(const std::string& teamId, const EventRun& run) {
  const std::string key = RosterKey(teamId, run.Number);
  const std::optional<TeamRoster> known = _call.Records.Find<TeamRoster>(key);
  TeamRoster roster = known.value_or(TeamRoster());
  // A finished run keeps the roster it has. If there is none yet, it is built from those who are
  // members now and joined before the end.
  if (known && !run.IsRunning()) return roster;

  Teams::Members members = _teams.MembersOf(teamId);
  std::erase_if(members, [](const auto& entry) { return entry.second.Status != ApprovedStatus; });
  // Until is the time at which a departure is first noticed here. Whoever comes back goes on with
  // the same stay and points.
  for (auto& [id, stay] : roster.Stays)
    if (members.contains(id))
      stay.Until.reset();
    else if (!stay.Until)
      stay.Until = run.Now;
  for (const auto& [id, member] : members) {
    // Since is on the clock of the teams, so only the age of the membership is carried over: at
    // 1000 there, a member since 400 joined 600 seconds before the event's now.
    const Engine::DateTime joined = run.Now - std::chrono::seconds(_teams.Now() - member.Since);
    if (joined < run.End) roster.Stays.try_emplace(id, TeamRoster::Stay{0, std::max(joined, run.Start), std::nullopt});
  }
  // Somebody with many accounts could join and leave with each of them.
  while (roster.Stays.size() > MostStays)
    roster.Stays.erase(std::ranges::min_element(
        roster.Stays, {}, [](const auto& entry) { return std::pair(!entry.second.Until, entry.second.Points); }));
  // For a team that has ended the roster is still returned, but not stored.
  if (_call.Records.Find<Team>(teamId)) _call.Records.Put(key, roster);
  return roster;
}

int TeamContest::SimulatedPoints(const std::string& playerId, const TeamRoster::Stay& stay, const EventRun& run) const {
  const SimulatedPlayer* player = _population->FindPlayer(playerId);
  if (!player || player->JoinedAt >= run.End) return 0;
  // Event, run and player name the random source, so each call finds the same diligence and total.
  Engine::RandomSource course = _call.RandomFor(Engine::Format("{} {} {}", _event, run.Number, playerId));
  const double diligence = 0.5 + course.Unit();
  // With 5 levels a day this is 0.8 + 0.4 * 5 = 2.8 points a day; over 7 days at a diligence of 1
  // that makes 19.6, rounded to 20.
  const double pointsPerDay = PointsPerDay + PointsPerLevel * player->LevelsPerDay;
  const int total = static_cast<int>(std::lround(pointsPerDay * DaysOf(run) * diligence));
  const auto pointsAt = [&](Engine::DateTime time) {
    return ScoreAt(course, EventRun{run.Number, run.Start, run.End, time}.PartDone(), total);
  };
  // If the clock was ahead, both may lie in the future.
  const Engine::DateTime since = std::min(stay.Since, run.Now), until = std::min(stay.Until.value_or(run.Now), run.Now);
  return pointsAt(until) - pointsAt(since);
}

std::vector<TeamContest::Row> TeamContest::Board(const std::string& teamId, const EventRun& run) {
  std::vector<Row> rows;
  for (const auto& [id, stay] : RosterOf(teamId, run).Stays) {
    Row row{id, stay.Points + SimulatedPoints(id, stay, run)};
    const auto part = _call.Records.Find<TeamPart>(PartKey(id, run.Number));
    if (part && part->Team != teamId) row.Points = -1;
    // Members stay on the board even with 0 or -1 points, those who have left only with more than
    // 0.
    if (row.Points > 0 || !stay.Until) rows.push_back(std::move(row));
  }
  std::ranges::stable_sort(rows, std::greater(), &Row::Points);
  return rows;
}

int TeamContest::Sum(const std::vector<Row>& board) {
  int sum = 0;
  for (const Row& row : board) sum += std::max(row.Points, 0);
  return sum;
}

void TeamContest::AddPointsOfMate(int points) {
  TeamRoster roster = RosterOf(TeamId, Run);
  // The first simulated player by id gets them, on top of the points that are computed for him.
  const auto mate = std::ranges::find_if(roster.Stays, [this](auto& stay) { return _teams.IsSimulated(stay.first); });
  if (mate == roster.Stays.end()) throw Refusal("The player has no simulated team mate");
  mate->second.Points = SumOfPoints(mate->second.Points, points);
  _call.Records.Put(RosterKey(TeamId, Run.Number), roster);
}

namespace {

const DebugCommand AddTeamPoints(
    "team-points", "team-points EVENT POINTS", [](Backend&, Call& call, const std::string& text) {
      // "pins 50" gives the event "pins" and, as atoi skips the space, 50 points.
      const std::size_t space = text.find(' ');
      if (space == std::string::npos) throw Refusal("The number of points is missing");
      TeamContest(call, text.substr(0, space)).AddPointsOfMate(std::atoi(text.c_str() + space));
    });

}  // namespace

}  // namespace Server
