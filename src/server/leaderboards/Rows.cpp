#include "server/leaderboards/Rows.h"

#include <algorithm>
#include <tuple>

#include "server/events/Contest.h"
#include "server/players/Player.h"
#include "server/season_pass/SeasonPass.h"
#include "server/teams/Teams.h"

namespace Server {

namespace {

constexpr const char* League = "endless_league";

// Levels behind the last one are rounds of the endless league.
int LevelOnBoards(int levels, const Population& population) { return std::clamp(levels, 1, population.LastLevel + 1); }

// The rounds of a simulated player since the season has begun, one point each.
int SimulatedLeagueScore(const Population& population, Engine::DateTime now, const EventRun& season,
                         const SimulatedPlayer& player) {
  const auto rounds = [&](Engine::DateTime time) { return std::max(player.LevelsAt(time) - population.LastLevel, 1); };
  return rounds(now) - rounds(now - (season.Now - season.Start));
}

PlayerRow DescribeSimulated(const Population& population, Engine::DateTime now, const EventRun& season,
                            const SimulatedPlayer& player) {
  PlayerRow row;
  row.uID = player.Id;
  row.u = player.Name;
  row.l = LevelOnBoards(player.LevelsAt(now), population);
  row.eS = SimulatedLeagueScore(population, now, season, player);
  if (player.Team >= 0) {
    const SimulatedTeam& team = population.Teams[static_cast<std::size_t>(player.Team)];
    row.tID = team.Id;
    row.tL = team.Logo;
    row.tN = team.Name;
  }
  return row;
}

}  // namespace

std::string PersonOf(const std::string& socialId) { return socialId.substr(0, socialId.rfind('_')); }

PlayerRow DescribePlayer(Call& call, const std::string& id) {
  const auto population = Population::Of(call);
  if (const SimulatedPlayer* player = population->FindPlayer(id))
    return DescribeSimulated(*population, call.Now, call.Event(League), *player);
  const Player player = call.Records.Get<Player>(id);
  PlayerRow row;
  row.uID = id;
  row.u = player.Username;
  row.fbID = PersonOf(player.SocialId);
  row.l = LevelOnBoards(player.Level(), *population);
  row.eS = Contest::ScoreOf(call, League, id);
  if (HasPremium(call, id)) row.lFID = row.uEID = PremiumLook();
  Teams teams(call);
  row.tID = teams.TeamOf(id);
  if (const std::optional<Team> team = row.tID.empty() ? std::nullopt : teams.Find(row.tID)) {
    row.tL = team->Logo;
    row.tN = team->Name;
  }
  return row;
}

std::vector<PlayerRow> AllPlayers(Call& call, bool onlyOwnCountry) {
  const std::string country = call.Records.Get<Player>(call.PlayerId).Country;
  const auto population = Population::Of(call);
  const EventRun season = call.Event(League);
  std::vector<PlayerRow> rows;
  for (const SimulatedPlayer& player : population->Players)
    if (player.HasJoined(call.Now) && (!onlyOwnCountry || player.LivesIn(country)))
      rows.push_back(DescribeSimulated(*population, call.Now, season, player));
  for (const auto& [id, player] : call.Records.List<Player>()) {
    const bool isShown = !player.Username.empty() || id == call.PlayerId;  // others would see a row without a name
    if (isShown && (!onlyOwnCountry || player.Country == country)) rows.push_back(DescribePlayer(call, id));
  }
  std::sort(rows.begin(), rows.end(), [](const PlayerRow& a, const PlayerRow& b) {
    return std::tuple(-a.l, -a.eS, a.u, a.uID) < std::tuple(-b.l, -b.eS, b.u, b.uID);
  });
  return rows;
}

// The teams of a country are those whose leader lives there.
std::vector<TeamRow> AllTeams(Call& call, bool onlyOwnCountry) {
  const auto population = Population::Of(call);
  const std::string country = call.Records.Get<Player>(call.PlayerId).Country;
  const auto livesHere = [&](const std::string& id) {
    const SimulatedPlayer* player = population->FindPlayer(id);
    return player ? player->LivesIn(country) : call.Records.Get<Player>(id).Country == country;
  };
  Teams teams(call);
  std::vector<TeamRow> rows;
  for (const auto& [id, team] : teams.All()) {
    const Teams::Members members = onlyOwnCountry ? teams.MembersOf(id) : Teams::Members();
    const bool isLocal = std::any_of(members.begin(), members.end(), [&](const auto& member) {
      return member.second.Role == LeaderRole && livesHere(member.first);
    });
    if (onlyOwnCountry && !isLocal) continue;
    const TeamView view = teams.View(id, team);
    TeamRow& row = rows.emplace_back();
    row.tID = id;
    row.tL = team.Logo;
    row.tN = team.Name;
    row.c = view.capacity;
    row.mC = view.max_capacity;
    row.tS = view.teamScore;
  }
  std::sort(rows.begin(), rows.end(), [](const TeamRow& a, const TeamRow& b) {
    return std::tuple(-a.tS, a.tN, a.tID) < std::tuple(-b.tS, b.tN, b.tID);
  });
  return rows;
}

FriendRow AsFriend(const PlayerRow& player) {
  FriendRow row;
  static_cast<InfoRow&>(row) = player;
  row.userID = player.uID;
  row.username = player.u;
  row.fbID = player.fbID;
  row.level = player.l;
  row.sortScore = static_cast<float>(player.l);
  return row;
}

}  // namespace Server
