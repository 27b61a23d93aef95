/*
 * Reads and changes teams that come either from the records or from the simulated population. A
 * stored Team record decides which: without one, the team and its members are computed on each
 * read, and the first change goes through Store, which copies both into the records. Membership is
 * kept twice, as a TeamMember by team and player and as a TeamPlayer by player, and Enter, Leave
 * and Request keep the two in step. Leave ends with PassLeadership, which finds a new leader or
 * deletes the team. AllowNotice and UseNotice form a pair: one notes what the calling player did,
 * the other uses that up.
 */
#include "server/teams/Teams.h"

#include <algorithm>

#include "engine/data/Bytes.h"
#include "engine/data/Hash.h"
#include "engine/data/Record.h"
#include "server/core/Identity.h"
#include "server/league/League.h"
#include "server/players/Player.h"
#include "server/teams/TeamChat.h"

ENGINE_RECORD(Server::Team);
ENGINE_RECORD(Server::TeamMember);
ENGINE_RECORD(Server::TeamPlayer);
ENGINE_RECORD(Server::TeamView);
ENGINE_RECORD(Server::TeamLimits);
ENGINE_RECORD(std::vector<Server::TeamView>);

namespace Server {

namespace {

constexpr std::int64_t DayInSeconds = 86400, WeekInSeconds = 7 * DayInSeconds, MonthInSeconds = 30 * DayInSeconds;

// With an empty player id this is the prefix of a team's keys. The slash keeps the team "12" from
// matching the keys of "123".
std::string MemberKey(const std::string& teamId, const std::string& playerId) { return teamId + "/" + playerId; }

struct TeamsData {
  TeamLimits configs;
  std::vector<std::string> lines;
  BOOST_DESCRIBE_CLASS(TeamsData, (), (configs, lines), (), ())
  static constexpr Engine::Note Notes[] = {{"configs", Engine::Required}, {"lines", Engine::Required}};
};
const Data<TeamsData> AllTeams("teams");

}  // namespace

const TeamLimits& Teams::Limits() { return AllTeams->configs; }
const std::vector<std::string>& Teams::ChatLines() { return AllTeams->lines; }

std::map<std::string, Team> Teams::All() {
  std::map<std::string, Team> all;
  for (auto& [id, team] : _call.Records.List<Team>()) all.emplace(id, std::move(team));
  // merge leaves entries alone whose id is already there, so a stored team takes precedence.
  all.merge(AllSimulated());
  return all;
}

std::map<std::string, Team> Teams::AllSimulated() {
  std::map<std::string, Team> all;
  for (const SimulatedTeam& team : _population->Teams)
    if (!_call.Records.Find<Team>(team.Id)) all.emplace(team.Id, *FindSimulated(team.Id));
  return all;
}

std::optional<Team> Teams::FindSimulated(const std::string& teamId) const {
  const SimulatedTeam* simulated = _population->FindTeam(teamId);
  if (!simulated) return std::nullopt;
  Team team;
  team.Name = simulated->Name;
  team.Description = simulated->Description;
  team.Logo = simulated->Logo;
  team.IsOpen = simulated->IsOpen;
  team.RequiredLevel = simulated->RequiredLevel;
  // Week stays 0, which View takes as a count that does not expire. A draw of 5 for a team of 20
  // gives 100 helps.
  team.WeeklyHelps = _call.RandomFor(teamId).Range(3, 9) * static_cast<int>(simulated->Members.size());
  return team;
}

Teams::Members Teams::MembersOfSimulated(const std::string& teamId) const {
  Members members;
  const SimulatedTeam* simulated = _population->FindTeam(teamId);
  for (const int index : simulated ? simulated->Members : std::vector<int>())
    if (const SimulatedPlayer& player = _population->Players[index]; player.HasJoined(_call.Now)) {
      // The first in the population's list who has joined leads. There are no co-leaders.
      const int role = members.empty() ? LeaderRole : BasicRole;
      // Yields 0 to 49 percent of the levels as lives given. At 3.125 levels a day, 3125 % 50 is
      // 25, so a player at level 200 has given 50.
      const int generosity = static_cast<int>(player.LevelsPerDay * 1000) % 50;  // any property that stays
      const int helps = player.LevelsAt(_call.Now) * generosity / 100;
      // A month ago is long enough that IsOfLastDay does not hold for them.
      members[player.Id] = {role, ApprovedStatus, helps, Now() - MonthInSeconds};
    }
  return members;
}

std::optional<Team> Teams::Find(const std::string& teamId) {
  if (auto stored = _call.Records.Find<Team>(teamId)) return stored;
  return FindSimulated(teamId);
}

// Includes those who wait or are banned, so callers must look at Status.
Teams::Members Teams::MembersOf(const std::string& teamId) {
  if (!_call.Records.Find<Team>(teamId)) return MembersOfSimulated(teamId);
  Members members;
  const std::string prefix = MemberKey(teamId, "");
  for (auto& [key, member] : _call.Records.List<TeamMember>(prefix)) {
    // This corrects the returned value. With 0, a waiting player counts in Request as the one who
    // has waited for longest.
    if (member.Since > Now()) member.Since = 0;  // the clock was ahead
    members[key.substr(prefix.size())] = member;
  }
  return members;
}

std::optional<TeamMember> Teams::FindMember(const std::string& teamId, const std::string& playerId) {
  // Once the team is stored, the population is no longer asked, so a simulated member who was
  // removed does not come back.
  if (_call.Records.Find<Team>(teamId)) return _call.Records.Find<TeamMember>(MemberKey(teamId, playerId));
  const Members members = MembersOfSimulated(teamId);
  const auto found = members.find(playerId);
  return found == members.end() ? std::nullopt : std::optional(found->second);
}

int Teams::CountMembers(const std::string& teamId, TeamStatus status) {
  const Members members = MembersOf(teamId);
  return static_cast<int>(
      std::ranges::count_if(members, [&](const auto& entry) { return entry.second.Status == status; }));
}

TeamView Teams::View(const std::string& teamId, const Team& team) {
  TeamView view{
      teamId, team.Description,      team.Logo, team.Name,       team.RequiredLevel, team.IsOpen ? "open" : "closed",
      0,      Limits().TeamCapacity, 0,         team.WeeklyHelps};
  // Weeks are counted from the Unix epoch, so they change on Thursdays at 0:00 UTC. Helps of an
  // earlier week no longer count.
  if (team.Week != 0 && team.Week != Now() / WeekInSeconds) view.weeklyHelpCount = 0;
  std::optional<Contest> league;
  for (const auto& [playerId, member] : MembersOf(teamId)) {
    if (member.Status != ApprovedStatus) continue;
    ++view.capacity;
    const int level = LevelOf(playerId);
    view.teamScore += level;
    // LevelOf returns LastLevel + 1 for those who have finished, and these add their league score.
    // With 100 levels, members at 40 and 101, the latter with a score of 25, give 40 + 101 + 25 =
    // 166. The contest is opened for the first one who needs it and then reused.
    if (level <= _population->LastLevel) continue;
    if (!league) league.emplace(_call, League);
    view.teamScore += league->ScoreOf(playerId);
  }
  return view;
}

std::string Teams::NameOf(const std::string& playerId) {
  const SimulatedPlayer* simulated = _population->FindPlayer(playerId);
  return simulated ? simulated->Name : _call.Records.Get<Player>(playerId).Username;
}

int Teams::LevelOf(const std::string& playerId) {
  const SimulatedPlayer* simulated = _population->FindPlayer(playerId);
  const int level = simulated ? simulated->LevelsAt(_call.Now) : _call.Records.Get<Player>(playerId).Level();
  // One above the last level means that all levels are done; View relies on it.
  return std::clamp(level, 1, _population->LastLevel + 1);
}

void Teams::Store(const std::string& teamId) {
  if (_call.Records.Find<Team>(teamId)) return;
  auto team = FindSimulated(teamId);
  if (!team) return;  // a new one
  const Members members = MembersOfSimulated(teamId);
  // Ties the computed helps to this week, so that they expire with it. With 0 they would count
  // forever.
  team->Week = Now() / WeekInSeconds;
  _call.Records.Put(teamId, *team);
  for (const auto& [playerId, member] : members) _call.Records.Put(MemberKey(teamId, playerId), member);
}

void Teams::Put(const std::string& teamId, const Team& team) {
  // Without this, the new Team record would make MembersOf read the stored members of a simulated
  // team, of which there are none yet.
  Store(teamId);
  _call.Records.Put(teamId, team);
}

void Teams::PutMember(const std::string& teamId, const std::string& playerId, const TeamMember& member) {
  Store(teamId);
  _call.Records.Put(MemberKey(teamId, playerId), member);
}

void Teams::Enter(const std::string& teamId, const std::string& playerId, int role) {
  if (const std::string current = TeamOf(playerId); !current.empty() && current != teamId)
    return _call.Records.Remove<TeamMember>(MemberKey(teamId, playerId));  // an old request
  // Replaces a request or an old ban. Here the team's own record becomes approved, so
  // RequestedTeams leaves it out and the loop below does not delete it.
  PutMember(teamId, playerId, {role, ApprovedStatus, 0, Now()});
  // What follows updates the TeamPlayer, which is kept for real players.
  if (IsSimulated(playerId)) return;
  for (const std::string& other : RequestedTeams(playerId))
    _call.Records.Remove<TeamMember>(MemberKey(other, playerId));
  auto player = _call.Records.Get<TeamPlayer>(playerId);
  player.Team = teamId;
  player.Requested.clear();
  player.Asked.erase(teamId);  // or whoever leaves could not come back
  player.Untold.clear();
  _call.Records.Put(playerId, player);
}

// Also rejects requests. The TeamPlayer changes only if this is his present team, so a rejected
// player keeps the team he may be in.
void Teams::Leave(const std::string& teamId, const std::string& playerId, bool isBanned) {
  Store(teamId);
  if (isBanned)
    PutMember(teamId, playerId, {BasicRole, BannedStatus, 0, Now()});
  else
    _call.Records.Remove<TeamMember>(MemberKey(teamId, playerId));
  if (auto player = _call.Records.Get<TeamPlayer>(playerId); player.Team == teamId) {
    player.LeftTeam = std::exchange(player.Team, {});
    player.Untold.clear();
    _call.Records.Put(playerId, player);
  }
  PassLeadership(teamId);
}

// A team without members ends. One without a leader is led by its highest role and level.
void Teams::PassLeadership(const std::string& teamId) {
  Members members = MembersOf(teamId);
  // Or a waiting player with a high level could inherit the team.
  std::erase_if(members, [](const auto& entry) { return entry.second.Status != ApprovedStatus; });
  if (members.empty()) {
    _call.Records.Remove<Team>(teamId);
    _call.Records.RemoveAll<TeamMember>(MemberKey(teamId, ""));  // who waits or is banned
    return _call.Records.RemoveAll<TeamMessage>(MemberKey(teamId, ""));
  }
  if (std::ranges::any_of(members, [](const auto& entry) { return entry.second.Role == LeaderRole; })) return;
  // The role counts first: a co-leader at level 10 comes before a basic member at level 900. Among
  // equals, the first by id is taken.
  const auto heir = std::ranges::max_element(
      members, {}, [this](const auto& entry) { return std::pair(entry.second.Role, LevelOf(entry.first)); });
  heir->second.Role = LeaderRole;
  PutMember(teamId, heir->first, heir->second);
}

void Teams::Request(const std::string& teamId) {
  constexpr std::size_t most = 30;  // as many as the game lists
  _call.LimitRate("team request", most, std::chrono::days(1));
  // Serves to compare requests. Eight hex digits of a keyed hash are stored in place of the
  // address.
  const std::string sender =
      Engine::ToHex(Engine::Sha256(IdentityOf(_call.Records).TokenKey + _call.ClientAddress)).substr(0, 8);
  Members waiting = MembersOf(teamId);
  std::erase_if(waiting, [](const auto& entry) { return entry.second.Status != AwaitingStatus; });
  // TeamCapacity is at least 1, so there is someone to remove here.
  if (std::ssize(waiting) >= Limits().TeamCapacity) {
    // The new request counts as well. If two wait from address A and one from B, a request from C
    // displaces the older one from A. One from B makes it two against two, and the one who has
    // waited for longest goes. Since is negated so that the earliest time is the greatest.
    std::map<std::string, int> places{{sender, 1}};  // by address
    for (const auto& [id, member] : waiting) ++places[member.Sender];
    const auto first = std::ranges::max_element(
        waiting, {}, [&](const auto& entry) { return std::pair(places[entry.second.Sender], -entry.second.Since); });
    _call.Records.Remove<TeamMember>(MemberKey(teamId, first->first));
  }
  auto player = _call.Records.Get<TeamPlayer>(_call.PlayerId);
  // Older entries no longer matter to HasRefused, and the map would keep growing.
  std::erase_if(player.Asked, [this](const auto& asked) { return !IsOfLastDay(asked.second); });
  player.Asked[teamId] = Now();
  // Moves a repeated request to the end, so that the front stays the oldest.
  std::erase(player.Requested, teamId);
  player.Requested.push_back(teamId);
  if (player.Requested.size() > most) {
    // The list and the member record must go together, or the player would wait in a team that his
    // own list does not name.
    _call.Records.Remove<TeamMember>(MemberKey(player.Requested.front(), _call.PlayerId));
    player.Requested.erase(player.Requested.begin());
  }
  _call.Records.Put(_call.PlayerId, player);
  PutMember(teamId, _call.PlayerId, {BasicRole, AwaitingStatus, 0, Now(), sender});
}

// A time exactly 24 hours ago is out, and so is one in the future, so a clock that was ahead keeps
// nobody out.
bool Teams::IsOfLastDay(std::int64_t time) const { return time > Now() - DayInSeconds && time <= Now(); }

bool Teams::HasRefused(const std::string& teamId, const Team& team) {
  const auto member = _call.Records.Find<TeamMember>(MemberKey(teamId, _call.PlayerId));
  // A record decides alone: whoever waits or has an older ban is not refused.
  if (member) return member->Status == BannedStatus && IsOfLastDay(member->Since);
  const auto asked = _call.Records.Get<TeamPlayer>(_call.PlayerId).Asked;
  // Asked, but no record is left: the request was turned down or displaced. Who asked at 9:00 and
  // was rejected at 10:00 can ask again at 9:00 the next day.
  return !team.IsOpen && asked.contains(teamId) && IsOfLastDay(asked.at(teamId));
}

std::int64_t Teams::NextLivesRequest() {
  const std::int64_t next = _call.Records.Get<TeamPlayer>(_call.PlayerId).NextLivesRequest;
  // No pause ends later than 4 hours from now. At 1000, a stored 20000 exceeds 1000 + 14400 and
  // gives 0. A time that has passed is returned as it is.
  return next > Now() + LivesRequestPause ? 0 : next;  // the clock was ahead at the last one
}

std::vector<std::string> Teams::RequestedTeams(const std::string& playerId) {
  std::vector<std::string> teams = _call.Records.Get<TeamPlayer>(playerId).Requested;
  // Leave and the displacement in Request delete the member record but not the entry in Requested,
  // so the list may name teams where nobody waits any more.
  std::erase_if(teams, [&](const std::string& teamId) {
    const auto member = _call.Records.Find<TeamMember>(MemberKey(teamId, playerId));
    return !member || member->Status != AwaitingStatus;
  });
  return teams;
}

void Teams::AllowNotice(const char* type, const std::string& affectedId) {
  constexpr std::size_t most = 20;  // a game that has been closed may never tell them
  auto player = _call.Records.Get<TeamPlayer>(_call.PlayerId);
  // UseNotice builds the same text to find the entry, so both formats must change together.
  // Without an affected player it ends with a space.
  player.Untold.push_back(Engine::Format("{} {}", type, affectedId));
  if (player.Untold.size() > most) player.Untold.erase(player.Untold.begin());
  _call.Records.Put(_call.PlayerId, player);
}

bool Teams::UseNotice(const std::string& teamId, const std::string& type, const std::string& affectedId) {
  auto player = _call.Records.Get<TeamPlayer>(_call.PlayerId);
  // After leaving, Team is empty, so a farewell is checked against the team that was left.
  const std::string& team = type == TeamMessageTypes::Leave ? player.LeftTeam : player.Team;
  // An empty id would equal the empty Team of a player without one. The erase comes last, so a
  // wrong team uses nothing up. It removes equal entries together: two edits allow one notice.
  if (teamId.empty() || team != teamId || std::erase(player.Untold, Engine::Format("{} {}", type, affectedId)) == 0)
    return false;
  _call.Records.Put(_call.PlayerId, player);
  return true;
}

}  // namespace Server
