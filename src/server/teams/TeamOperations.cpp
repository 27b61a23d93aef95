// The operations of teams: reading, founding, joining and ruling them.
#include <algorithm>

#include "engine/data/Record.h"
#include "engine/text/Characters.h"
#include "server/core/Operation.h"
#include "server/leaderboards/Rows.h"
#include "server/players/Player.h"
#include "server/players/WordFilter.h"
#include "server/teams/TeamChat.h"
#include "server/teams/TeamMates.h"
#include "server/teams/Teams.h"

namespace Server {

namespace {

constexpr int MostListedTeams = 30;
// The logo is cut to NameLength as well.
constexpr int NameLength = 20, DescriptionLength = 80;

// The numbers are part of the answer: TeamAnswer sends them as text in statusCode, so NoTeam goes
// out as "1045".
enum class Code { Success = 0, NotAllowed = 1001, NoTeam = 1045, JoinRefused = 1052, BadWord = 1061 };

// Refusals of team operations are mostly returned as such an answer instead of thrown. The default
// statusCode "0" equals Code::Success, so TeamAnswer() means that the operation worked.
struct TeamAnswer {
  std::string msg_id, statusCode = "0", statusMsg;

  TeamAnswer() = default;
  TeamAnswer(Code code, std::string message)
      : statusCode(std::to_string(static_cast<int>(code))), statusMsg(std::move(message)) {}
  BOOST_DESCRIBE_CLASS(TeamAnswer, (), (msg_id, statusCode, statusMsg), (), ())
};

struct MemberView {
  std::string user_id, username;
  int role = 0, endlessLeagueScore = 0, helpCount = 0, level = 0, status = 0;
  std::string logoFrameID, usernameEffectID, fbID;

  BOOST_DESCRIBE_CLASS(MemberView, (),
                       (user_id, username, role, endlessLeagueScore, helpCount, level, status, logoFrameID,
                        usernameEffectID, fbID),
                       (), ())
};

struct OwnView {
  std::int64_t nextHealthRequestTime = 0;
  BOOST_DESCRIBE_CLASS(OwnView, (), (nextHealthRequestTime), (), ())
};

struct TeamResponse {
  TeamLimits configs;
  std::optional<TeamView> team;
  std::vector<MemberView> users;
  OwnView user;
  BOOST_DESCRIBE_CLASS(TeamResponse, (), (configs, team, users, user), (), ())
};

// If Find yields no team, the answer still carries the limits and the time of the next request for
// lives. That lets getMyTeam use it for a player without a team. Members who wait are listed too,
// with their status.
TeamResponse Describe(Call& call, const std::string& teamId) {
  Teams teams(call);
  TeamResponse response{Teams::Limits(), {}, {}, {teams.NextLivesRequest()}};
  const std::optional<Team> team = teams.Find(teamId);
  if (!team) return response;
  response.team = teams.View(teamId, *team);
  for (const auto& [id, member] : teams.MembersOf(teamId))
    // Who was removed learns why he cannot join.
    if (member.Status != BannedStatus || (id == call.PlayerId && teams.HasRefused(teamId, *team))) {
      const PlayerRow player = DescribePlayer(call, id);
      response.users.push_back({id, player.u, member.Role, player.eS, member.Helps, player.l, member.Status,
                                player.lFID, player.uEID, player.fbID});
    }
  return response;
}

// RequestedTeams returns a copy, so the loop goes on undisturbed when a team accepts the player
// and Enter clears his requests. TeamOf is read again afterwards because the loop may have given
// him a team.
const Operation GetMyTeam("getMyTeam", [](Call& call) {
  Teams teams(call);
  if (teams.TeamOf(call.PlayerId).empty())  // one of them may accept the player
    for (const std::string& requested : teams.RequestedTeams(call.PlayerId)) LetTeamMatesAct(call, requested);
  const std::string teamId = teams.TeamOf(call.PlayerId);
  if (!teamId.empty()) LetTeamMatesAct(call, teamId);
  return Describe(call, teamId);
});

const Operation GetTeam("getTeam", [](Call& call) {
  const auto teamId = call.Argument<std::string>("team_id");
  if (!Teams(call).Find(teamId)) throw Refusal("There is no such team");
  // The team acts before Describe reads it, so that the answer shows what has just happened.
  LetTeamMatesAct(call, teamId);
  return Describe(call, teamId);
});

// Teams of real players come first, so that these meet, then those that ask for the most of this player's level.
const Operation GetTeamSuggest("getTeamSuggest", [](Call& call) {
  const int level = call.Argument<int>("required_level");
  Teams teams(call);
  auto all = teams.All();
  std::erase_if(all, [&](const auto& entry) { return entry.second.RequiredLevel > level; });
  // Smaller keys come first: false sorts before true, and the negated level puts higher ones in
  // front. At level 50, teams with messages that require 40 and 20 come before one without
  // messages that requires 50. A multimap keeps teams whose keys are equal.
  std::multimap<std::tuple<bool, int, int>, std::string> sorted;
  for (const auto& [id, team] : all) {
    // Computed teams have LastMessage 0, as FindSimulated leaves it unset.
    const bool isReal = team.LastMessage > 0;
    const int lot = call.RandomFor(id + " " + call.PlayerId).Range(0, 1 << 20);
    sorted.emplace(std::tuple(!isReal, -team.RequiredLevel, lot), id);
  }
  std::vector<TeamView> suggested;
  for (const auto& [rank, id] : sorted) {
    const TeamView view = teams.View(id, all.at(id));
    // View counts approved members in capacity, so this skips teams that are empty, such as those
    // whose simulated members have yet to join, and teams that are full.
    if (view.capacity > 0 && view.capacity < view.max_capacity && !teams.HasRefused(id, all.at(id)))
      suggested.push_back(view);
    if (static_cast<int>(suggested.size()) == MostListedTeams) break;
  }
  return suggested;
});

// Matches part of the name in either case. An empty search matches each name and yields the first
// teams by id, up to the limit. Full teams are found too.
const Operation GetTeamSearch("getTeamSearch", [](Call& call) {
  const std::string searched = Engine::ToLower(call.Argument<std::string>("s"));
  Teams teams(call);
  std::vector<TeamView> found;
  for (const auto& [id, team] : teams.All())
    if (Engine::ToLower(team.Name).find(searched) != std::string::npos) {
      found.push_back(teams.View(id, team));
      if (static_cast<int>(found.size()) == MostListedTeams) break;
    }
  return found;
});

// Takes the settings from the arguments. Returns an answer if they are refused.
std::optional<TeamAnswer> ReadSettings(Call& call, Team& team) {
  team.Name = CutText(call.Argument<std::string>("name"), NameLength);
  team.Description = CutText(call.Argument<std::string>("description"), DescriptionLength);
  team.Logo = CutText(call.Argument<std::string>("logo"), NameLength);
  team.IsOpen = call.Argument<std::string>("team_type") == "open";
  // Nobody can be asked for more than the last level: with a LastLevel of 3000, a required level
  // of 5000 is stored as 3000. LevelOf can return LastLevel + 1, so whoever has finished the game
  // meets each requirement.
  team.RequiredLevel = std::clamp(call.Argument<int>("required_level"), 0, Population::Of(call)->LastLevel);
  if (team.Name.empty()) return TeamAnswer(Code::NotAllowed, "The team needs a name");
  try {
    // The space keeps the end of the name and the start of the description from forming a word
    // together.
    CheckWords(team.Name + ' ' + team.Description);
  } catch (const Refusal& refusal) {
    return TeamAnswer(Code::BadWord, refusal.what());
  }
  return {};
}

const Operation TeamCreate("teamCreate", [](Call& call) {
  Teams teams(call);
  if (!teams.TeamOf(call.PlayerId).empty()) return TeamAnswer(Code::NotAllowed, "The player has a team");
  Team team;
  if (const auto refusal = ReadSettings(call, team)) return *refusal;
  // Comes after the checks, so that a refused name does not use up one of the 20 attempts.
  call.LimitRate("new team", 20, std::chrono::hours(1));  // each leaves something on the disk
  team.LivedUntil = teams.Now();
  const std::string teamId = call.NewId();
  teams.Put(teamId, team);
  teams.Enter(teamId, call.PlayerId, LeaderRole);
  // Must follow Enter, which clears the notices of the player who enters.
  teams.AllowNotice(TeamMessageTypes::Join);
  return TeamAnswer();
});

// The player's team and role, for operations that members carry out.
struct Actor {
  std::string Team;
  // This lies below BasicRole, so a player without a membership fails each check of the role.
  int Role = -1;  // none

  explicit Actor(Call& call) : Team(Teams(call).TeamOf(call.PlayerId)) {
    if (const auto member = Teams(call).FindMember(Team, call.PlayerId)) Role = member->Role;
  }
};

// Also the answer when the other player is no member or has the wrong status or role.
const TeamAnswer NotAllowed(Code::NotAllowed, "The role does not allow this");

const Operation TeamEdit("teamEdit", [](Call& call) {
  const Actor actor(call);
  if (actor.Role < CoLeaderRole) return NotAllowed;
  // The actor was found as a member, so the team exists. Starting from its present state keeps the
  // helps, the message number and the other fields that ReadSettings does not touch.
  Team team = *Teams(call).Find(actor.Team);
  if (const auto refusal = ReadSettings(call, team)) return *refusal;
  Teams teams(call);
  teams.Put(actor.Team, team);
  // Whoever still waits can now enter an open team at once, but only without a waiting request.
  if (team.IsOpen)
    for (const auto& [id, member] : teams.MembersOf(actor.Team))
      if (member.Status == AwaitingStatus) teams.Leave(actor.Team, id);
  teams.AllowNotice(TeamMessageTypes::Edited);
  return TeamAnswer();
});

const Operation TeamUserJoin("teamUserJoin", [](Call& call) {
  const auto teamId = call.Argument<std::string>("team_id");
  Teams teams(call);
  const std::optional<Team> team = teams.Find(teamId);
  const auto member = teams.FindMember(teamId, call.PlayerId);
  // The test for a missing team must stay first, as the later ones read it. Only approved members
  // count against the capacity, and a full team takes no requests either.
  if (!team || teams.HasRefused(teamId, *team) || !teams.TeamOf(call.PlayerId).empty() ||
      teams.LevelOf(call.PlayerId) < team->RequiredLevel || teams.CountMembers(teamId) >= Teams::Limits().TeamCapacity)
    return TeamAnswer(Code::JoinRefused, "The team does not take this player");
  if (team->IsOpen) {
    teams.Enter(teamId, call.PlayerId);
    teams.AllowNotice(TeamMessageTypes::Join);
  } else if (!member || member->Status != AwaitingStatus) {
    teams.Request(teamId);
  }
  return TeamAnswer();
});

const Operation TeamUserLeave("teamUserLeave", [](Call& call) {
  const Actor actor(call);
  // The id must name the present team, so a late call for a former team does not take the player
  // out of his new one.
  if (actor.Team.empty() || actor.Team != call.Argument<std::string>("team_id"))
    return TeamAnswer(Code::NoTeam, "The player is not in this team");
  Teams(call).Leave(actor.Team, call.PlayerId);
  // Leave clears the notices and moves the id to LeftTeam, where UseNotice looks for a farewell,
  // so this must come after it.
  Teams(call).AllowNotice(TeamMessageTypes::Leave);
  return TeamAnswer();
});

const Operation TeamUserApply("teamUserApply", [](Call& call) {
  const Actor actor(call);
  const auto playerId = call.Argument<std::string>("user_id");
  Teams teams(call);
  const auto member = teams.FindMember(actor.Team, playerId);
  if (actor.Role < CoLeaderRole || !member || member->Status != AwaitingStatus) return NotAllowed;
  // Checked again here, because the team may have filled up since the player asked.
  if (teams.CountMembers(actor.Team) >= Teams::Limits().TeamCapacity)
    return TeamAnswer(Code::NotAllowed, "The team is full");
  teams.Enter(actor.Team, playerId);
  teams.AllowNotice(TeamMessageTypes::Accepted, playerId);
  return TeamAnswer();
});

// Rejects a waiting player, or removes a member with a lower role.
const Operation TeamUserDelete("teamUserDelete", [](Call& call) {
  const Actor actor(call);
  const auto playerId = call.Argument<std::string>("user_id");
  Teams teams(call);
  const auto member = teams.FindMember(actor.Team, playerId);
  // A co-leader can remove neither another co-leader nor the leader, and nobody can remove
  // himself. Waiting players have BasicRole and pass. A banned one is left alone, so his day of
  // waiting does not start anew.
  if (actor.Role < CoLeaderRole || !member || member->Status == BannedStatus || member->Role >= actor.Role)
    return NotAllowed;
  // A rejected request is deleted without a ban. HasRefused still keeps that player out of a
  // closed team for a day from when he asked, by his Asked entry.
  const bool isRemoved = member->Status == ApprovedStatus;
  teams.Leave(actor.Team, playerId, isRemoved);
  if (isRemoved) teams.AllowNotice(TeamMessageTypes::Kick, playerId);
  return TeamAnswer();
});

// Neither caller passes LeaderRole as the role to change from, so the leader cannot change his
// own. The check of the present role also refuses a repeated upgrade.
TeamAnswer ChangeRole(Call& call, int from, int to) {
  const Actor actor(call);
  const auto playerId = call.Argument<std::string>("user_id");
  Teams teams(call);
  auto member = teams.FindMember(actor.Team, playerId);
  if (actor.Role != LeaderRole || !member || member->Status != ApprovedStatus || member->Role != from)
    return NotAllowed;
  const auto members = teams.MembersOf(actor.Team);
  // The player himself is not among those counted, since his role is still BasicRole. With a
  // capacity of 3, the third co-leader is accepted and the fourth refused.
  if (to == CoLeaderRole && std::ranges::count_if(members, [](const auto& entry) {
                              return entry.second.Role == CoLeaderRole;
                            }) >= Teams::Limits().TeamCoLeaderCapacity)
    return TeamAnswer(Code::NotAllowed, "The team has enough co-leaders");
  // Changing the record that was found keeps the lives given and the time of joining.
  member->Role = to;
  teams.PutMember(actor.Team, playerId, *member);
  teams.AllowNotice(to == CoLeaderRole ? TeamMessageTypes::Upgrade : TeamMessageTypes::Downgrade, playerId);
  return TeamAnswer();
}

const Operation TeamUserUpgrade("teamUserUpgrade",
                                [](Call& call) { return ChangeRole(call, BasicRole, CoLeaderRole); });
const Operation TeamUserDowngrade("teamUserDowngrade",
                                  [](Call& call) { return ChangeRole(call, CoLeaderRole, BasicRole); });

}  // namespace

}  // namespace Server
