/*
 * Turns players and teams, simulated or stored, into the rows that the boards send. DescribePlayer
 * looks for an id in the population first and takes it for a stored player if it is not there.
 * AddPlayers and AddTeams fill a sorted set in steps: the first one brings in everybody simulated,
 * and each step then reads some stored records and remembers in `last` how far it came. The caller
 * has to repeat them with the same `last` and the same set until they return false. IsBetter
 * defines both the order of that set and which rows it regards as equal.
 */
#include "server/leaderboards/Rows.h"

#include <algorithm>
#include <tuple>

#include "server/league/League.h"
#include "server/players/Player.h"
#include "server/season_pass/SeasonPass.h"
#include "server/teams/Teams.h"

namespace Server {

namespace {

// Levels behind the last one are rounds of the endless league.
int LevelOnBoards(int levels, const Population& population) { return std::clamp(levels, 1, population.LastLevel + 1); }

PlayerRow DescribeSimulated(const Population& population, Engine::DateTime now, const Contest& league,
                            const SimulatedPlayer& player) {
  PlayerRow row;
  row.uID = player.Id;
  row.u = player.Name;
  // With 100 as the last level, 40 stays 40, but 101 and 250 both become 101. Among those players
  // the league score decides the order.
  row.l = LevelOnBoards(player.LevelsAt(now), population);
  row.eS = row.l > population.LastLevel ? league.ScoreOf(player.Id) : 0;
  // A negative index means that he has no team; the team fields then stay empty.
  if (player.Team >= 0) {
    const SimulatedTeam& team = population.Teams[static_cast<std::size_t>(player.Team)];
    row.tID = team.Id;
    row.tL = team.Logo;
    row.tN = team.Name;
  }
  return row;
}

// Takes the record from the caller, so that AddPlayers does not read each player a second time.
PlayerRow DescribeReal(Call& call, const Population& population, const Contest& league, const std::string& id,
                       const Player& player) {
  PlayerRow row;
  row.uID = id;
  row.u = player.Username;
  row.fbID = PersonOf(player.SocialId);
  row.l = LevelOnBoards(player.Level(), population);
  row.eS = league.ScoreOf(id);
  if (HasPremium(call, id)) row.lFID = row.uEID = PremiumLook();
  Teams teams(call);
  row.tID = teams.TeamOf(id);
  // If the team is not found, the row keeps its id but has neither logo nor name.
  if (const std::optional<Team> team = row.tID.empty() ? std::nullopt : teams.Find(row.tID)) {
    row.tL = team->Logo;
    row.tN = team->Name;
  }
  return row;
}

// The leader can be simulated or stored, so his country comes from the population or from his
// record. A team without a leader belongs to no country.
bool IsTeamOf(Call& call, Teams& teams, const std::string& id, const std::string& country) {
  const auto population = Population::Of(call);
  return std::ranges::any_of(teams.MembersOf(id), [&](const auto& member) {
    if (member.second.Role != LeaderRole) return false;
    const SimulatedPlayer* player = population->FindPlayer(member.first);
    return player ? player->LivesIn(country) : call.Records.Get<Player>(member.first).Country == country;
  });
}

TeamRow DescribeTeam(Teams& teams, const std::string& id, const Team& team) {
  const TeamView view = teams.View(id, team);
  TeamRow row;
  row.tID = id;
  row.tL = team.Logo;
  row.tN = team.Name;
  row.c = view.capacity;
  row.mC = view.max_capacity;
  row.tS = view.teamScore;
  return row;
}

}  // namespace

// Cuts at the last underscore, since the person's part may contain some itself: 7_b_x gives 7_b.
// Without an underscore the whole text is returned, because substr then gets npos as its length.
std::string PersonOf(const std::string& socialId) { return socialId.substr(0, socialId.rfind('_')); }

PlayerRow DescribePlayer(Call& call, const std::string& id) {
  const auto population = Population::Of(call);
  const Contest league(call, League);
  const SimulatedPlayer* player = population->FindPlayer(id);
  return player ? DescribeSimulated(*population, call.Now, league, *player)
                : DescribeReal(call, *population, league, id, call.Records.Get<Player>(id));
}

bool IsBetter(const PlayerRow& a, const PlayerRow& b) {
  // Level and score are compared with a and b swapped, so the higher ones come first: level 40
  // with score 0 beats level 39 with 9000. The id settles ties; without it the set would drop one
  // of two players with equal level and score.
  return std::tie(b.l, b.eS, a.uID) < std::tie(a.l, a.eS, b.uID);
}

// The id comes last for the same reason: two teams may share both score and name.
bool IsBetter(const TeamRow& a, const TeamRow& b) { return std::tie(b.tS, a.tN, a.tID) < std::tie(a.tS, b.tN, b.tID); }

bool AddPlayers(Call& call, const std::optional<std::string>& country, std::string& last, SetOfRows<PlayerRow>& rows) {
  const auto population = Population::Of(call);
  const Contest league(call, League);
  if (last.empty())
    for (const SimulatedPlayer& player : population->Players)
      if (player.HasJoined(call.Now) && (!country || player.LivesIn(*country)))
        rows.insert(DescribeSimulated(*population, call.Now, league, player));
  // A step ends after 20 records at the latest, so that the caller can look at its time limit in
  // between.
  for (int i = 0; i < 20; ++i) {
    const auto next = call.Records.Next<Player>(last);
    if (!next) return false;
    const auto& [id, player] = *next;
    if (!player.Username.empty() && (!country || player.Country == *country))
      rows.insert(DescribeReal(call, *population, league, id, player));
    // Also moves on behind players who were left out; otherwise the next round would read the same
    // record again.
    last = id;
  }
  return true;
}

bool AddTeams(Call& call, const std::optional<std::string>& country, std::string& last, SetOfRows<TeamRow>& rows) {
  Teams teams(call);
  const auto add = [&](const std::string& id, const Team& team) {
    if (!country || IsTeamOf(call, teams, id, *country)) rows.insert(DescribeTeam(teams, id, team));
  };
  if (last.empty())
    for (const auto& [id, team] : teams.AllSimulated()) add(id, team);
  // Only one stored team a step, as a single one can need a look at all its members.
  const auto next = call.Records.Next<Team>(last);
  if (!next) return false;
  add(next->first, next->second);
  last = next->first;
  return true;
}

std::optional<TeamRow> DescribeOwnTeam(Call& call, const std::optional<std::string>& country) {
  Teams teams(call);
  const std::string id = teams.TeamOf(call.PlayerId);
  const std::optional<Team> team = id.empty() ? std::nullopt : teams.Find(id);
  // The same test as in AddTeams, so a player whose team belongs to another country gets no row of
  // his own on this board.
  if (!team || (country && !IsTeamOf(call, teams, id, *country))) return std::nullopt;
  return DescribeTeam(teams, id, *team);
}

FriendRow AsFriend(const PlayerRow& player) {
  FriendRow row;
  // Copies only the part that both rows share: team, league score and looks. `score` stays 0 until
  // the weekly board sets it, together with another sortScore.
  static_cast<InfoRow&>(row) = player;
  row.userID = player.uID;
  row.username = player.u;
  row.fbID = player.fbID;
  row.level = player.l;
  row.sortScore = static_cast<float>(player.l);
  return row;
}

}  // namespace Server
