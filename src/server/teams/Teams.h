#pragma once
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Describe.h"
#include "server/core/Call.h"
#include "server/population/Population.h"

namespace Server {

enum TeamRole { BasicRole, CoLeaderRole, LeaderRole };
enum TeamStatus { AwaitingStatus, ApprovedStatus, BannedStatus };

struct Team {
  static constexpr auto Table = "teams";

  std::string Name, Description, Logo;
  bool IsOpen = true;
  int RequiredLevel = 0;
  std::int64_t Week = 0;  // in which WeeklyHelps were given
  int WeeklyHelps = 0;
  std::int64_t LastMessage = 0;  // the number of the newest message
  std::int64_t LivedUntil = 0;   // Unix seconds; what the simulated members did until then is stored
  // The numbers of gifts and requests for lives that a flood of messages has pushed out of the chat too early.
  std::vector<std::int64_t> KeptOffers;

  BOOST_DESCRIBE_CLASS(Team, (),
                       (Name, Description, Logo, IsOpen, RequiredLevel, Week, WeeklyHelps, LastMessage, LivedUntil,
                        KeptOffers),
                       (), ())
};

// A member, or a player who waits or was removed, by "TEAM/PLAYER".
struct TeamMember {
  static constexpr auto Table = "team_members";

  int Role = BasicRole, Status = ApprovedStatus;
  int Helps = 0;           // lives given
  std::int64_t Since = 0;  // Unix seconds
  std::string Sender;      // tells requests from the same address

  BOOST_DESCRIBE_CLASS(TeamMember, (), (Role, Status, Helps, Since, Sender), (), ())
};

// What a player's teams have to remember of them, by player id.
struct TeamPlayer {
  static constexpr auto Table = "team_players";

  std::string Team;                    // the id; empty without a team
  std::string LeftTeam;                // the last one, to which the farewell may still be sent
  std::int64_t NextLivesRequest = 0;   // Unix seconds
  std::vector<std::string> Requested;  // closed teams that have not answered yet, the latest last
  // The closed teams that were asked within the last day, by id, and when. Some of them may have answered.
  std::map<std::string, std::int64_t> Asked;
  // What the player has done in the team and not told in its chat: "TYPE PLAYER", with the type of the notice and whom
  // it affects.
  std::vector<std::string> Untold;

  BOOST_DESCRIBE_CLASS(TeamPlayer, (), (Team, LeftTeam, NextLivesRequest, Requested, Asked, Untold), (), ())
};

// A team as the game's backend describes it to clients.
struct TeamView {
  std::string team_id, description, logo, name;
  int required_level = 0;
  std::string team_type;
  int capacity = 0, max_capacity = 0, teamScore = 0, weeklyHelpCount = 0;

  BOOST_DESCRIBE_CLASS(TeamView, (),
                       (team_id, description, logo, name, required_level, team_type, capacity, max_capacity, teamScore,
                        weeklyHelpCount),
                       (), ())
};

// The limits and prices in assets/server/teams.json.
struct TeamLimits {
  int TeamCreateCost = 0, TeamCapacity = 0, TeamCoLeaderCapacity = 0, HealthStoreMax = 0, HealthHelpCoin = 0;
  BOOST_DESCRIBE_CLASS(TeamLimits, (),
                       (TeamCreateCost, TeamCapacity, TeamCoLeaderCapacity, HealthStoreMax, HealthHelpCoin), (), ())
  static constexpr Engine::Note Notes[] = {{"TeamCreateCost", Engine::Required, Between<0, 1'000'000>},
                                           {"TeamCapacity", Engine::Required, Between<1, 200>},
                                           {"TeamCoLeaderCapacity", Engine::Required, Between<0, 200>},
                                           {"HealthStoreMax", Engine::Required, Between<1, 1000>},
                                           {"HealthHelpCoin", Engine::Required, Between<0, 1'000'000>}};
};

// Teams and their members. Those of the population are computed until a real player changes them, and stored from then
// on.
class Teams {
 public:
  using Members = std::map<std::string, TeamMember>;  // by player id

  explicit Teams(Call& call) : _call(call), _population(Population::Of(call)) {}

  static constexpr std::int64_t LivesRequestPause = 4 * 3600;  // seconds
  static const TeamLimits& Limits();
  static const std::vector<std::string>& ChatLines();  // that simulated members write

  std::map<std::string, Team> All();           // by id
  std::map<std::string, Team> AllSimulated();  // those that no real player has changed
  std::optional<Team> Find(const std::string& teamId);
  Members MembersOf(const std::string& teamId);
  std::optional<TeamMember> FindMember(const std::string& teamId, const std::string& playerId);
  int CountMembers(const std::string& teamId, TeamStatus status = ApprovedStatus);
  TeamView View(const std::string& teamId, const Team& team);

  std::string TeamOf(const std::string& playerId) { return _call.Records.Get<TeamPlayer>(playerId).Team; }
  bool IsSimulated(const std::string& playerId) { return _population->FindPlayer(playerId) != nullptr; }
  std::string NameOf(const std::string& playerId);
  int LevelOf(const std::string& playerId);

  // These store a simulated team first.
  void Put(const std::string& teamId, const Team& team);
  void PutMember(const std::string& teamId, const std::string& playerId, const TeamMember& member);
  void Enter(const std::string& teamId, const std::string& playerId, int role = BasicRole);
  void Leave(const std::string& teamId, const std::string& playerId, bool isBanned = false);
  // The calling player waits for a closed team. When too many wait, those at the address with the most of them make
  // room, and of these the one who has waited for longest.
  void Request(const std::string& teamId);
  // Whether, within the last day, the team has removed the calling player or did not take him in when he asked.
  bool HasRefused(const std::string& teamId, const Team& team);
  std::vector<std::string> RequestedTeams(const std::string& playerId);  // ids of those that have not answered yet
  std::int64_t NextLivesRequest();  // when the calling player may ask for lives again, in Unix seconds

  // The game itself tells the chat what the calling player has done, but each thing only once.
  void AllowNotice(const char* type, const std::string& affectedId = {});
  bool UseNotice(const std::string& teamId, const std::string& type, const std::string& affectedId);

  std::int64_t Now() const { return std::chrono::floor<std::chrono::seconds>(_call.Now.time_since_epoch()).count(); }

 private:
  bool IsOfLastDay(std::int64_t time) const;
  std::optional<Team> FindSimulated(const std::string& teamId) const;
  Members MembersOfSimulated(const std::string& teamId) const;
  void Store(const std::string& teamId);
  void PassLeadership(const std::string& teamId);

  Call& _call;
  const std::shared_ptr<const Population> _population;
};

}  // namespace Server
