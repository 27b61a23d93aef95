/*
 * Creates a repeatable cast of simulated players and teams from a seed and a creation time, and
 * works out their progress from the time that has passed. Population::Of keeps the latest cast and
 * builds another when the seed or creation time differs. The constructor makes the players first,
 * because the teams are filled by their levels and write a team index back into them. Both steps
 * draw from one generator, so adding, removing or reordering a draw changes what comes after it.
 * Lookups and rivals then read the finished lists and return pointers into them.
 */
#include "server/population/Population.h"

#include <algorithm>
#include <cmath>
#include <mutex>
#include <numeric>
#include <unordered_set>

#include "engine/base/Text.h"
#include "engine/data/Record.h"
#include "server/core/Data.h"
#include "server/core/Identity.h"

namespace Server {

namespace {

// "simteam3" also begins with the player prefix, but "team3" is no number, so FindPlayer does not
// take a team for a player.
constexpr std::string_view PlayerPrefix = "sim", TeamPrefix = "simteam";
constexpr int CountryShare = 6;        // one in six players lives in any given country
constexpr double EndlessShare = 0.05;  // of the players never slow down, and reach the endless league
// So far away that the curve in LevelsAt stays almost straight: at 4 levels a day, ten years give
// 14,600 levels less about 11.
constexpr double NoGoal = 1e7;

struct PopulationData {
  int players = 0, teams = 0, lastLevel = 0, logos = 0;
  int daysBefore = 0, daysAfter = 0;  // when the players join, around the first start of the server
  std::vector<std::string> names, nameEndings, teamBeginnings, teamEndings, teamDescriptions;
  BOOST_DESCRIBE_CLASS(PopulationData, (),
                       (players, teams, lastLevel, logos, daysBefore, daysAfter, names, nameEndings, teamBeginnings,
                        teamEndings, teamDescriptions),
                       (), ())
  static constexpr Engine::Note Notes[] = {{"players", Engine::Required, Between<1, 20'000>},
                                           {"teams", Engine::Required, Between<1, 2000>},
                                           {"lastLevel", Engine::Required, Between<1, 100'000>},
                                           {"logos", Engine::Required, Between<1, 1000>},
                                           {"daysBefore", Engine::Required, Between<0, 10'000>},
                                           {"daysAfter", Engine::Required, Between<0, 10'000>},
                                           {"names", Engine::Required, NotEmpty},
                                           {"nameEndings", Engine::Required, NotEmpty},
                                           {"teamBeginnings", Engine::Required, NotEmpty},
                                           {"teamEndings", Engine::Required, NotEmpty},
                                           {"teamDescriptions", Engine::Required, NotEmpty}};
};
const Data<PopulationData> AllData("population");

// The number in an id is its index in the list, so nothing is searched. Comparing the whole id
// afterwards turns away other spellings: "sim007" parses as 7, but that player is "sim7". The
// pointer holds as long as the list does.
template <class List>
auto FindNumbered(const List& list, std::string_view prefix, std::string_view id) -> decltype(list.data()) {
  if (!id.starts_with(prefix)) return nullptr;
  const auto index = Engine::ParseNumber<std::size_t>(id.substr(prefix.size()));
  const bool isKnown = index && *index < list.size() && list[*index].Id == id;  // with more zeros it is another id
  return isKnown ? &list[*index] : nullptr;
}

// Keeps fractions of a day, and is negative if `then` is still to come.
double DaysSince(Engine::DateTime then, Engine::DateTime now) {
  return std::chrono::duration<double, std::ratio<86400>>(now - then).count();
}

std::vector<SimulatedPlayer> MakePlayers(const PopulationData& data, Engine::RandomSource& random,
                                         Engine::DateTime created) {
  std::vector<SimulatedPlayer> players(static_cast<std::size_t>(data.players));
  std::unordered_set<std::string> taken;
  for (std::size_t i = 0; i < players.size(); ++i) {
    SimulatedPlayer& player = players[i];
    player.Id = Engine::Format("{}{}", PlayerPrefix, i);
    const std::string& name = OneOf(data.names, random);
    player.Name = name + OneOf(data.nameEndings, random);
    // A taken name loses its ending and gets a number instead. For player 5 the first try is 10 +
    // 5 % 90 = 15, the next 10 + 42 % 100 = 52. The range grows by ten with each try, so a free
    // number turns up. No random draw is used here, so a clash does not shift the values of later
    // players.
    for (std::size_t tries = 0; !taken.insert(player.Name).second; ++tries)
      player.Name = name + Engine::ToText(10 + (i + 37 * tries) % (90 + 10 * tries));
    player.JoinedAt = created + std::chrono::hours(random.Range(-24 * data.daysBefore, 24 * data.daysAfter));
    // One draw sets both speed and goal, so fast players also get far. At 0.5 a player starts with
    // about 0.63 levels a day and, with 1000 levels, heads for 520. Above 0.95 he gets the goal
    // that is never near.
    const double keenness = random.Unit();
    player.LevelsPerDay = 0.1 * std::pow(40, keenness);
    player.Goal = keenness > 1 - EndlessShare ? NoGoal : 20 + data.lastLevel * keenness;
  }
  return players;
}

// Players of similar levels make a team. Those who join later go to the teams of beginners.
std::vector<SimulatedTeam> MakeTeams(const PopulationData& data, Engine::RandomSource& random,
                                     std::vector<SimulatedPlayer>& players, Engine::DateTime created) {
  // A generator of its own, so that these draws leave the shared sequence as it is.
  Engine::RandomSource spreads(data.players);
  std::vector<double> ranks;
  for (const SimulatedPlayer& player : players) {
    const double spread = std::pow(2, 1 - 2 * spreads.Unit());  // from half to double
    // Whoever has not joined has a level of 0 or less and gets no spread; whoever has joined has
    // at least 1, and so a rank of at least 0.5. Sorting by rank therefore puts all absent players
    // before all present ones, which the partition_point below relies on.
    ranks.push_back(player.LevelsAt(created) * (player.HasJoined(created) ? spread : 1));
  }
  std::vector<int> order(players.size());
  std::iota(order.begin(), order.end(), 0);
  // Stable, so that players of equal rank keep the order of their indices and the teams come out
  // the same each time.
  std::ranges::stable_sort(order, {}, [&](int player) { return ranks[player]; });
  const auto firstPresent =
      std::partition_point(order.begin(), order.end(), [&](int player) { return !players[player].HasJoined(created); });
  // Writes both directions of the link; Team and Members must agree.
  const auto joinTeam = [&](std::vector<SimulatedTeam>& teams, int player, int team) {
    players[player].Team = team;
    teams[team].Members.push_back(player);
  };

  std::vector<SimulatedTeam> teams(static_cast<std::size_t>(data.teams));
  // Spreads the present players evenly over the teams in order of rank: 3 players and 2 teams give
  // 0, 0.67 and 1.33, so teams 0, 0 and 1. With nobody present the loop does not run, and nothing
  // is divided by zero.
  const auto present = static_cast<double>(order.end() - firstPresent);
  for (auto player = firstPresent; player != order.end(); ++player)
    if (random.Chance(0.85f))
      joinTeam(teams, *player, static_cast<int>((player - firstPresent) / present * data.teams));
  // Low ranks filled the low indices above, so the first half of the teams holds the beginners.
  for (auto player = order.begin(); player != firstPresent; ++player)
    if (random.Chance(0.85f)) joinTeam(teams, *player, random.Range(0, data.teams / 2));

  const int endings = static_cast<int>(data.teamEndings.size());
  const int pairs = endings * static_cast<int>(data.teamBeginnings.size());
  for (int i = 0; i < data.teams; ++i) {
    SimulatedTeam& team = teams[i];
    const int pair = i * 7 % pairs;  // 7 does not divide the number of pairs, so no name comes twice
    team.Id = Engine::Format("{}{}", TeamPrefix, i);
    // The pair number holds both parts: with 4 endings, pair 7 is beginning 1 and ending 3.
    team.Name = data.teamBeginnings[pair / endings] + ' ' + data.teamEndings[pair % endings];
    team.Description = OneOf(data.teamDescriptions, random);
    team.Logo = Engine::ToText(random.Range(0, data.logos));
    team.IsOpen = random.Chance(0.7f);
    // Starting from the last level keeps a team of endless players from asking for more than that.
    // A team in which nobody has joined yet asks for the last level, rounded down.
    int lowest = data.lastLevel;
    for (const int member : team.Members)
      if (players[member].HasJoined(created)) lowest = std::min(lowest, players[member].LevelsAt(created));
    // Rounded down to tens, 47 to 40 and 9 to 0, so that the members already present meet it.
    team.RequiredLevel = lowest / 10 * 10;
    // Present members were added from the lowest rank upwards, and the first one leads. Without
    // this swap the weakest of them would be the leader.
    if (!team.Members.empty())
      std::swap(team.Members.front(), team.Members[random.Range(0, static_cast<int>(team.Members.size()))]);
  }
  return teams;
}

}  // namespace

// Approaches Goal along 1 - e^(-x), with LevelsPerDay as the slope at the start. With goal 100 and
// 1 level a day, 100 days give 63.2, so level 64. expm1 stays exact for the tiny exponents of a
// huge goal. Before JoinedAt the product is negative, and the result is 0 or less.
int SimulatedPlayer::LevelsAt(Engine::DateTime now) const {
  return 1 + static_cast<int>(std::floor(-Goal * std::expm1(-DaysSince(JoinedAt, now) * LevelsPerDay / Goal)));
}

bool SimulatedPlayer::LivesIn(std::string_view country) const {
  return std::accumulate(country.begin(), country.end(), Name.size() + static_cast<std::size_t>(LevelsPerDay * 1000),
                         [](std::size_t sum, char c) { return sum * 31 + static_cast<unsigned char>(c); }) %
             CountryShare ==
         0;
}

std::shared_ptr<const Population> Population::Of(Call& call) {
  static std::mutex mutex;
  static std::shared_ptr<const Population> latest;
  static Identity latestIdentity;
  const Identity identity = IdentityOf(call.Records);
  // Held while a new population is built, so that simultaneous calls do not build it twice; the
  // others wait.
  const std::lock_guard lock(mutex);
  if (!latest || latestIdentity.Seed != identity.Seed || latestIdentity.CreatedAt != identity.CreatedAt) {
    // Callers who still hold the previous population keep it alive through their own pointer. If
    // building throws, the old one and its identity both stay. The constructor is private, so
    // make_shared could not reach it.
    latest.reset(new Population(identity.Seed, identity.CreatedAt));
    latestIdentity = identity;
  }
  return latest;
}

Population::Population(std::int64_t seed, Engine::DateTime created) {
  Engine::RandomSource random(static_cast<std::uint64_t>(seed));
  LastLevel = AllData->lastLevel;
  Players = MakePlayers(*AllData, random, created);
  Teams = MakeTeams(*AllData, random, Players, created);
}

const SimulatedPlayer* Population::FindPlayer(const std::string& id) const {
  return FindNumbered(Players, PlayerPrefix, id);
}
const SimulatedTeam* Population::FindTeam(const std::string& id) const { return FindNumbered(Teams, TeamPrefix, id); }

// The pointers lead into Players, so the caller must keep the population while he uses them.
std::vector<const SimulatedPlayer*> Population::Rivals(Call& call, std::string_view subject, int level,
                                                       int count) const {
  std::vector<const SimulatedPlayer*> rivals;
  for (const SimulatedPlayer& player : Players)
    if (player.HasJoined(call.Now) && (level <= LastLevel || player.LevelsAt(call.Now) > LastLevel))
      rivals.push_back(&player);
  const auto distance = [&](const SimulatedPlayer* player) { return std::abs(player->LevelsAt(call.Now) - level); };
  // A few times more than needed, so that each race has others.
  const auto close = std::min(rivals.size(), static_cast<std::size_t>(count) * 8);
  // Equal distances are settled by address, which follows the order in Players, so the candidates
  // are in a definite order before the shuffle.
  std::partial_sort(rivals.begin(), rivals.begin() + static_cast<std::ptrdiff_t>(close), rivals.end(),
                    [&](auto* a, auto* b) { return std::pair(distance(a), a) < std::pair(distance(b), b); });
  rivals.resize(close);
  call.RandomFor(subject).Shuffle(rivals);
  // Fewer than `count` come back if too few players qualify.
  rivals.resize(std::min(close, static_cast<std::size_t>(count)));
  return rivals;
}

// Adds up twelve playing sessions of random place, length and weight. The generator comes by
// value, so a later call with an equal one sees the same sessions, and the score can only rise
// with partDone.
int ScoreAt(Engine::RandomSource random, double partDone, int total) {
  constexpr int Sessions = 12;
  double reached = 0, all = 0;
  for (int session = 0; session < Sessions; ++session) {
    const double begin = random.Unit(), length = 0.02 + 0.05 * random.Unit(), weight = 0.2 + random.Unit();
    // Shifts the session so that it ends by 1: begin 1 and length 0.05 start at 0.95. Without
    // this, some would be unfinished when partDone is 1, and the total would not be reached.
    const double start = begin * (1 - length);
    reached += weight * std::clamp((partDone - start) / length, 0.0, 1.0);
    all += weight;
  }
  // The small addition keeps a rounding error from turning a full total into one less.
  return static_cast<int>(std::floor(total * reached / all + 1e-9));
}

}  // namespace Server
