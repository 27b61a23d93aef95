// The battle between teams: groups of teams that collect maps against each other.
#include <algorithm>
#include <cmath>

#include "engine/data/Record.h"
#include "server/core/Data.h"
#include "server/core/Operation.h"
#include "server/events/RankReward.h"
#include "server/leaderboards/Rows.h"
#include "server/teams/TeamContest.h"

namespace Server {

// Runs the battle: finds rivals for a team, counts maps, ranks teams and members, and pays what a
// player has won. A request builds one TeamBattle, which joins the contest's points with the
// stored group. AddMaps forms the group and then adds points, GetTeamBattle shows the standing,
// and CollectBattleRewards pays what Unpaid finds. The points live in the contest; the group just
// keeps who the rivals are, until the first look after the end fixes their maps too.
struct BattleTeam {
  std::string tID, tL, tN;
  int map = 0;
  BOOST_DESCRIBE_CLASS(BattleTeam, (), (tID, tL, tN, map), (), ())
};

// The teams that a team meets in one battle, by "TEAM/RUN". The names are kept because a team can end before its
// members see the result.
struct BattleGroup {
  static constexpr auto Table = "team_battle_groups";
  // Up to the end, the stored maps are out of date and Group replaces them; once IsFinal is set,
  // they are the result.
  std::vector<BattleTeam> Teams;
  bool IsFinal = false;  // the battle is over, and the maps are counted
  BOOST_DESCRIBE_CLASS(BattleGroup, (), (Teams, IsFinal), (), ())
};

}  // namespace Server

ENGINE_RECORD(Server::BattleGroup);

namespace Server {

namespace {

constexpr int NoTeam = 1045, TooFewMembers = 1076, NotNow = 1078;  // status codes
constexpr int RewardOfBattle = 0;                                  // the only one that a part notes as paid

struct BattleRules {
  Schedule schedule;
  // Counts the team itself, so a size of 10 means nine rivals.
  int groupSize = 0;
  int fewestMembers = 0;
  // One rank may have several entries, and a rank without one wins nothing.
  std::vector<RankReward> teamRewards, memberRewards;
  BOOST_DESCRIBE_CLASS(BattleRules, (), (schedule, groupSize, fewestMembers, teamRewards, memberRewards), (), ())
  static constexpr Engine::Note Notes[] = {{"schedule", Engine::Required},
                                           {"groupSize", Engine::Required, Between<2, 50>},
                                           {"fewestMembers", Engine::Required, Between<1, 50>},
                                           {"teamRewards", Engine::Required},
                                           {"memberRewards", Engine::Required}};
};
const Data<BattleRules> Rules("team_battle");

struct BattleUser {
  std::string userID, fbID, username;
  int level = 0, map = 0;
  std::string logoFrameID, usernameEffectID;
  BOOST_DESCRIBE_CLASS(BattleUser, (), (userID, fbID, username, level, map, logoFrameID, usernameEffectID), (), ())
};

struct BattleResult {
  std::vector<BattleTeam> groupLeaderboard;
  std::vector<BattleUser> teamUserleaderboard;
  int teamScore = 0;
  std::string eventID, userStatus;
  BOOST_DESCRIBE_CLASS(BattleResult, (), (groupLeaderboard, teamUserleaderboard, teamScore, eventID, userStatus), (),
                       ())
};

struct BattleRewards : Status {
  // Used in two ways: Unpaid puts in just what the player has won, GetTeamBattle the whole tables
  // from the rules.
  std::vector<RankReward> leaderboardRewards, userRankRewards;
  BOOST_DESCRIBE_CLASS(BattleRewards, (Status), (leaderboardRewards, userRankRewards), (), ())
};

struct BattleAnswer : BattleRewards {
  std::vector<BattleTeam> groupLeaderboard;
  std::vector<BattleUser> teamUserleaderboard;
  int teamScore = 0;
  std::string eventID, userStatus;
  std::optional<BattleResult> prev;
  int minTeamUserCount = Rules->fewestMembers;
  int remainingTime = 0, remainingRewardedTime = 0;
  BOOST_DESCRIBE_CLASS(BattleAnswer, (BattleRewards),
                       (groupLeaderboard, teamUserleaderboard, teamScore, eventID, userStatus, prev, minTeamUserCount,
                        remainingTime, remainingRewardedTime),
                       (), ())
};

struct MapsAnswer : Status {
  int lastTeamScore = 0;
  BOOST_DESCRIBE_CLASS(MapsAnswer, (Status), (lastTeamScore), (), ())
};

std::string BattleId(const EventRun& run) { return Engine::Format("team_battle_{}", run.Number); }

std::vector<RankReward> RewardsOf(const std::vector<RankReward>& rewards, int rank) {
  std::vector<RankReward> won;
  std::ranges::copy_if(rewards, std::back_inserter(won),
                       [rank](const RankReward& reward) { return reward.rank == rank; });
  return won;
}

class TeamBattle {
 public:
  explicit TeamBattle(Call& call) : Contest(call, "team_battle"), _call(call), _teams(call) {}

  TeamContest Contest;

  // Looks at the members of this moment, so callers exempt players who already have a part: a team
  // that shrinks during a battle does not shut them out.
  bool IsTeamLargeEnough() { return _teams.CountMembers(Contest.TeamId) >= Rules->fewestMembers; }

  // Best first. The group is formed at the first look.
  std::vector<BattleTeam> Group(const std::string& teamId, const EventRun& run) {
    // Each team has a group of its own, so the rivals in it need not have this team in theirs.
    const std::string key = Engine::Format("{}/{}", teamId, run.Number);
    const auto known = _call.Records.Find<BattleGroup>(key);
    BattleGroup group = known ? *known : FormGroup(teamId, run);
    if (group.IsFinal) return group.Teams;
    for (BattleTeam& team : group.Teams) team.map = Contest.PointsOf(team.tID, run);
    std::ranges::stable_sort(group.Teams, std::greater(), &BattleTeam::map);
    group.IsFinal = !run.IsRunning();
    // Written at two moments: when the group is new, to keep the rivals the same from then on, and
    // at the first look after the end, to fix the maps. Looks in between write nothing.
    if (!known || group.IsFinal) _call.Records.Put(key, group);
    return group.Teams;
  }

  BattleResult Result(const std::string& teamId, const EventRun& run) {
    BattleResult result{Group(teamId, run), {}, 0, BattleId(run), ""};
    // The order of the board is the rank: Unpaid takes a member's place in this list for it.
    for (const TeamContest::Row& row : Contest.Board(teamId, run)) {
      const PlayerRow player = DescribePlayer(_call, row.PlayerId);
      result.teamUserleaderboard.push_back(
          {row.PlayerId, player.fbID, player.u, player.l, row.Points, player.lFID, player.uEID});
    }
    for (const BattleTeam& team : result.groupLeaderboard)
      if (team.tID == teamId) result.teamScore = team.map;
    return result;
  }

  // What the player has won in a battle that is over and has not got yet.
  BattleRewards Unpaid(const std::optional<TeamPart>& part) {
    BattleRewards rewards;
    // A running battle, a paid one and none at all give the same empty rewards, so callers need
    // only IsEmpty.
    if (!part || part->RunAt(Contest.Run.Now).IsRunning() || part->Has(RewardOfBattle)) return rewards;
    // This can form the group or make it final, so even asking what is owed may write a record.
    const BattleResult result = Result(part->Team, part->RunAt(Contest.Run.Now));
    const auto rankIn = [](const auto& list, auto id, const std::string& own) {
      return static_cast<int>(std::ranges::find(list, own, id) - list.begin()) + 1;
    };
    rewards.leaderboardRewards =
        RewardsOf(Rules->teamRewards, rankIn(result.groupLeaderboard, &BattleTeam::tID, part->Team));
    rewards.userRankRewards =
        RewardsOf(Rules->memberRewards, rankIn(result.teamUserleaderboard, &BattleUser::userID, _call.PlayerId));
    return rewards;
  }
  static bool IsEmpty(const BattleRewards& rewards) {
    return rewards.leaderboardRewards.empty() && rewards.userRankRewards.empty();
  }
  std::optional<TeamPart> PreviousPart() {
    return Contest.PreviousPart([this](const TeamPart& part) { return !IsEmpty(Unpaid(part)); });
  }

 private:
  double StrengthOf(const std::string& teamId) {
    double levelsPerDay = 0;
    for (const auto& [id, member] : _teams.MembersOf(teamId)) {
      // Null for a member that is not simulated, who counts as 4 levels a day: one of those with
      // simulated members of 10 and 6 makes a strength of 20.
      const SimulatedPlayer* simulated = _population->FindPlayer(id);
      levelsPerDay += simulated ? simulated->LevelsPerDay : 4;
    }
    return levelsPerDay;
  }

  // The team meets others that are about as strong.
  BattleGroup FormGroup(const std::string& teamId, const EventRun& run) {
    // The logarithm compares by ratio: strengths 9 and 19 are as far apart as 99 and 199. Adding 1
    // keeps a strength of 0 finite.
    const double strength = std::log(StrengthOf(teamId) + 1);
    std::vector<std::pair<double, std::string>> rivals;
    for (const SimulatedTeam& team : _population->Teams)
      if (team.Id != teamId) rivals.emplace_back(std::abs(std::log(StrengthOf(team.Id) + 1) - strength), team.Id);
    const std::size_t count = std::min(rivals.size(), static_cast<std::size_t>(Rules->groupSize - 1));
    std::ranges::sort(rivals);
    // Only the closest stay in the draw, four for each place: for a group of 10, nine places and
    // up to 36 rivals. This needs the sort before it.
    rivals.resize(std::min(rivals.size(), 4 * count));
    Engine::RandomSource random = _call.RandomFor(Engine::Format("team_battle {} {}", run.Number, teamId));
    std::vector<std::string> ids{teamId};  // it comes before rivals with the same maps
    // Ends with count rivals after the team's own id. There are at least count rivals to start
    // with, so the list cannot run out, and with none the loop does not start.
    while (ids.size() <= count) {
      const auto chosen = rivals.begin() + random.Range(0, static_cast<int>(rivals.size()));
      // Has to come before the erase, which removes the element that chosen points to. The erase
      // keeps a rival from being drawn twice.
      ids.push_back(chosen->second);
      rivals.erase(chosen);
    }
    BattleGroup group;
    for (const std::string& id : ids)
      if (const auto team = _teams.Find(id)) group.Teams.push_back({id, team->Logo, team->Name, 0});
    return group;
  }

  Call& _call;
  Teams _teams;
  // Initialised from _call, so it must be declared after it. Holding the pointer keeps the
  // population alive for as long as this object.
  const std::shared_ptr<const Population> _population = Population::Of(_call);
};

const Operation GetTeamBattle("teamBattleLeaderboards", [](Call& call) {
  TeamBattle battle(call);
  TeamContest& contest = battle.Contest;
  const EventRun& run = contest.Run;
  const std::optional<TeamPart> part = contest.Part(), previous = battle.PreviousPart();
  BattleAnswer answer;
  answer.remainingTime = run.SecondsLeft();
  // Later, the rewards wait as those of the previous battle.
  answer.remainingRewardedTime = EventRun{0, run.Start, run.Next, run.Now}.SecondsLeft();
  // Replaces just the Status part, so the times set above stay in the answer.
  const auto refuse = [&](int code, const char* reason) {
    static_cast<Status&>(answer) = {.statusCode = code, .statusMsg = reason, .available = false};
    return answer;
  };
  const bool isPreviousUnpaid = !TeamBattle::IsEmpty(battle.Unpaid(previous));
  const bool isUnpaid = !TeamBattle::IsEmpty(battle.Unpaid(part));
  if (contest.TeamId.empty()) {  // who is owed something needs a team to collect it
    if (run.IsRunning() || isUnpaid || isPreviousUnpaid) return refuse(NoTeam, "The player has no team");
    return refuse(NotNow, "No battle runs");
  }
  // A part from earlier in the battle makes up for a team that is now too small, but not for a
  // battle that is over.
  const bool canCollectMaps = run.IsRunning() && contest.TakesPart() && (part || battle.IsTeamLargeEnough());
  // With rewards of the previous battle still waiting, the answer goes on to include prev instead
  // of being refused.
  if (run.IsRunning() && !part && !canCollectMaps && !isPreviousUnpaid)
    return refuse(TooFewMembers, "The team is too small");
  if (!canCollectMaps) answer.remainingTime = 0;

  answer.eventID = BattleId(run);
  if (part || run.IsRunning()) {
    // The part's team comes first, because the player may have moved to another since collecting.
    BattleResult result = battle.Result(part ? part->Team : contest.TeamId, run);
    answer.groupLeaderboard = std::move(result.groupLeaderboard);
    answer.teamUserleaderboard = std::move(result.teamUserleaderboard);
    answer.teamScore = result.teamScore;
  }
  answer.leaderboardRewards = Rules->teamRewards;
  answer.userRankRewards = Rules->memberRewards;
  if (previous) {
    answer.prev = battle.Result(previous->Team, previous->RunAt(run.Now));
    answer.prev->userStatus = isPreviousUnpaid ? "rewarded" : "finished";
    contest.NoteShown(*previous);
  }
  // The game looks at the previous battle only when this status is none that it knows.
  if (isPreviousUnpaid)
    answer.userStatus = "previousRewarded";
  else if (canCollectMaps || !part)
    answer.userStatus = part ? "joined" : "notJoined";
  else if (run.IsRunning() || part->Has(RewardOfBattle))  // or the player has changed the team
    answer.userStatus = "finished";
  else
    answer.userStatus = isUnpaid ? "rewarded" : "notRewarded";
  return answer;
});

const Operation AddMaps("teamBattleSetMap", [](Call& call) {
  const int maps = call.Amount("map");
  TeamBattle battle(call);
  TeamContest& contest = battle.Contest;
  const auto refuse = [](int code) { return MapsAnswer{{.statusCode = code, .available = false}}; };
  if (contest.TeamId.empty()) return refuse(NoTeam);
  if (!contest.Part() && !battle.IsTeamLargeEnough()) return refuse(TooFewMembers);
  battle.Group(contest.TeamId, contest.Run);  // forms it while the battle runs
  if (!contest.AddPoints(maps)) return refuse(NotNow);
  return MapsAnswer{{}, contest.PointsOf(contest.TeamId, contest.Run)};
});

const Operation CollectBattleRewards("teamBattleGetReward", [](Call& call) {
  TeamBattle battle(call);
  const std::optional<TeamPart> part = call.Argument<bool>("prev") ? battle.PreviousPart() : battle.Contest.Part();
  BattleRewards rewards = battle.Unpaid(part);
  // Unpaid is empty without a part, so part holds a value whenever Pay is reached. The rewards go
  // out only if Pay accepts.
  if (TeamBattle::IsEmpty(rewards) || !battle.Contest.Pay(*part, RewardOfBattle))
    return BattleRewards{{.statusCode = NotNow, .available = false}};
  return rewards;
});

}  // namespace

}  // namespace Server
