// The team's progressive event: team mates collect pins, three chests open at rising team scores, and the best members
// get a reward for their rank.
#include <algorithm>

#include "engine/data/Record.h"
#include "server/core/Data.h"
#include "server/core/Operation.h"
#include "server/events/RankReward.h"
#include "server/leaderboards/Rows.h"
#include "server/teams/TeamContest.h"

namespace Server {

namespace {

// Adds up pins for the player's team, tells the standing of the current and the previous run, and
// pays out chests and rank rewards. Each operation builds a PinEvent for its call. Pins go through
// the contest to the board of the team, and the board gives the team score, the chests it opens
// and the rank of each member. IsOpen decides whether a reward can be had, both for what is shown
// and for what is collected, while the player's part tells what has been paid.
constexpr const char* TeamProgressive = "team_progressive";
constexpr int NoTeamStatus = 1045;
constexpr int RankRewardNumber = 0;  // the chests have the numbers from 1

struct PinChest {
  std::vector<RankReward> rewards;
  // The chest number is also the one under which a part notes it as paid, so renumbering chests
  // changes which of them count as opened.
  int chest = 0, target = 0;
  BOOST_DESCRIBE_CLASS(PinChest, (), (rewards, chest, target), (), ())
  static constexpr Engine::Note Notes[] = {{"chest", 0, Between<1, 3>}, {"target", 0, Between<1, 1'000'000>}};
};

struct PinRules {
  Schedule schedule;
  int secondsUntilResults = 0;  // after the end of a run
  std::vector<PinChest> chests;
  std::vector<RankReward> ranks;
  BOOST_DESCRIBE_CLASS(PinRules, (), (schedule, secondsUntilResults, chests, ranks), (), ())
  static constexpr Engine::Note Notes[] = {{"schedule", Engine::Required},
                                           {"secondsUntilResults", Engine::Required, Between<0, 86'400>},
                                           {"chests", Engine::Required, NotEmpty},
                                           {"ranks", Engine::Required}};
};
const Data<PinRules> Rules(TeamProgressive);

struct PinUser {
  std::string userID, username;
  int pin = 0;
  std::string logoFrameID, usernameEffectID, fbID;
  BOOST_DESCRIBE_CLASS(PinUser, (), (userID, username, pin, logoFrameID, usernameEffectID, fbID), (), ())
};

struct OpenedChests {
  bool chest_1 = false, chest_2 = false, chest_3 = false;
  BOOST_DESCRIBE_CLASS(OpenedChests, (), (chest_1, chest_2, chest_3), (), ())
};

// One run as the player sees it.
struct PinResult {
  std::string eventID, teamName, teamLogo;
  std::vector<PinUser> leaderboardUsers;
  int teamScore = 0;
  OpenedChests chestCollect;
  std::string userStatus;
  BOOST_DESCRIBE_CLASS(PinResult, (),
                       (eventID, teamName, teamLogo, leaderboardUsers, teamScore, chestCollect, userStatus), (), ())
};

struct PinAnswer : PinResult {
  std::vector<PinChest> chestRewards;
  std::vector<RankReward> leaderboardRewards;
  std::optional<PinResult> prev;
  int remainingTime = 0, remainingRewardedTime = 0, statusCode = 0;
  std::string statusMsg, userEventStatus;
  BOOST_DESCRIBE_CLASS(PinAnswer, (PinResult),
                       (chestRewards, leaderboardRewards, prev, remainingTime, remainingRewardedTime, statusCode,
                        statusMsg, userEventStatus),
                       (), ())
};

struct PinTotal {
  int lastTeamScore = 0, statusCode = 0;
  std::string statusMsg;
  BOOST_DESCRIBE_CLASS(PinTotal, (), (lastTeamScore, statusCode, statusMsg), (), ())
};

class PinEvent {
 public:
  explicit PinEvent(Call& call) : _call(call), _contest(call, TeamProgressive) {}

  PinAnswer Describe() {
    const EventRun& run = _contest.Run;
    const std::optional<TeamPart> part = _contest.Part(), previous = PreviousPart();
    PinAnswer answer;
    answer.remainingTime = run.SecondsLeft();
    if (_contest.TeamId.empty()) {
      // Who is owed something needs a team to collect it.
      const bool isInvited = run.IsRunning() || (part && Owes(*part)) || (previous && Owes(*previous));
      // Between runs and with nothing owed, having no team is no error, and the code stays 0.
      if (isInvited) answer.statusCode = NoTeamStatus;
      return answer;
    }
    // The result is that of the team for which the player has collected.
    const bool showsResult = part && !run.IsRunning();
    // Assigns just the base, so remainingTime from above is kept. While the event runs, the
    // present team is shown even if the player has collected for another.
    static_cast<PinResult&>(answer) = Result(showsResult ? part->Team : _contest.TeamId, run, part);
    answer.chestRewards = Rules->chests;
    answer.leaderboardRewards = Rules->ranks;
    if (previous) {
      answer.prev = Result(previous->Team, previous->RunAt(run.Now), previous);
      _contest.NoteShown(*previous);
    }
    // Stays 0 until the results are known, which can be some time after the end of the run.
    if (AreResultsKnown(run)) answer.remainingRewardedTime = EventRun{0, run.End, run.Next, run.Now}.SecondsLeft();
    answer.userEventStatus = showsResult || _contest.TakesPart() ? "valid" : "otherTeam";
    return answer;
  }

  PinTotal Add(int pins) {
    if (_contest.TeamId.empty()) return {0, NoTeamStatus, "No team"};
    if (!_contest.AddPoints(pins)) return {0, AcceptIf(false).statusCode, AcceptIf(false).statusMsg};
    return {_contest.PointsOf(_contest.TeamId, _contest.Run)};
  }

  Status Collect(bool isPrevious, int reward) {
    const std::optional<TeamPart> part = isPrevious ? PreviousPart() : _contest.Part();
    // Even a reward earned in an earlier team needs a present one.
    if (_contest.TeamId.empty()) return {.statusCode = NoTeamStatus, .statusMsg = "No team", .available = false};
    // Pay comes last, so it is not reached for a missing part or a reward that is not open. IsOpen
    // does not look at what is already paid, so a second claim gets as far as Pay.
    return AcceptIf(part && IsOpen(*part, reward) && _contest.Pay(*part, reward));
  }

 private:
  static bool AreResultsKnown(const EventRun& run) {
    // The first moment counts: with 600 seconds and an end at 12:00:00, results are known from
    // 12:10:00 on.
    return run.Now >= run.End + std::chrono::seconds(Rules->secondsUntilResults);
  }

  // Whether the player may have the reward, unless he has got it.
  bool IsOpen(const TeamPart& part, int reward) {
    const EventRun run = part.RunAt(_contest.Run.Now);
    const std::vector<TeamContest::Row> board = _contest.Board(part.Team, run);
    if (reward == RankRewardNumber) {
      const auto own = std::ranges::find(board, _call.PlayerId, &TeamContest::Row::PlayerId);
      // The place on the board plus one: index 1 is rank 2, which wins if the rules list a rank 2.
      // This reward waits for the results, unlike the chests below.
      const int rank = static_cast<int>(own - board.begin()) + 1;
      return AreResultsKnown(run) && std::ranges::find(Rules->ranks, rank, &RankReward::rank) != Rules->ranks.end();
    }
    const auto chest = std::ranges::find(Rules->chests, reward, &PinChest::chest);
    // Reaching the target exactly is enough. During a run, a player who has left the team cannot
    // open its chests; after the end, the present team no longer matters.
    return chest != Rules->chests.end() && TeamContest::Sum(board) >= chest->target &&
           (part.Team == _contest.TeamId || !run.IsRunning());
  }

  bool Owes(const TeamPart& part) {
    // Tries the rank reward and then the chests by count: 0, 1, 2 and 3 for three chests. So the
    // chests have to be numbered from 1 without a gap.
    for (int reward = RankRewardNumber; reward <= std::ssize(Rules->chests); ++reward)
      if (!part.Has(reward) && IsOpen(part, reward)) return true;
    return false;
  }

  std::optional<TeamPart> PreviousPart() {
    return _contest.PreviousPart([this](const TeamPart& part) { return Owes(part); });
  }

  PinResult Result(const std::string& teamId, const EventRun& run, const std::optional<TeamPart>& part) {
    PinResult result;
    result.eventID = Engine::ToText(run.Number);
    const std::optional<Team> team = Teams(_call).Find(teamId);
    // A team that can no longer be found is still shown by the name kept in the part.
    result.teamName = team ? team->Name : part ? part->Name : "";
    result.teamLogo = team ? team->Logo : part ? part->Logo : "";
    const std::vector<TeamContest::Row> board = _contest.Board(teamId, run);
    for (const TeamContest::Row& row : board) {
      const PlayerRow player = DescribePlayer(_call, row.PlayerId);
      result.leaderboardUsers.push_back({row.PlayerId, player.u, row.Points, player.lFID, player.uEID, player.fbID});
    }
    result.teamScore = TeamContest::Sum(board);
    // Chests opened with one team do not show as opened for another.
    if (part && part->Team == teamId) result.chestCollect = {part->Has(1), part->Has(2), part->Has(3)};
    // The rank reward is not open until the results are known, so a running event says
    // notRewarded, as does a rank without a reward or one already paid.
    const bool isOwed = part && !part->Has(RankRewardNumber) && IsOpen(*part, RankRewardNumber);
    result.userStatus = isOwed ? "rewarded" : "notRewarded";
    return result;
  }

  Call& _call;
  TeamContest _contest;
};

const Operation GetPins("teamProgressiveEventLeaderboard", [](Call& call) { return PinEvent(call).Describe(); });

const Operation AddPins("teamProgressiveEventSetPin",
                        [](Call& call) { return PinEvent(call).Add(call.Amount("pin")); });

const Operation CollectPinRankReward("teamProgressiveEventGetReward", [](Call& call) {
  return PinEvent(call).Collect(call.Argument<bool>("prev"), RankRewardNumber);
});

const Operation OpenPinChest("teamProgressiveEventGetChest", [](Call& call) {
  // Number 0 would be the rank reward, so this operation refuses it, and negative numbers, before
  // it builds a PinEvent.
  const int chest = call.Argument<int>("chest");
  return chest > RankRewardNumber ? PinEvent(call).Collect(call.Argument<bool>("prev"), chest) : AcceptIf(false);
});

}  // namespace

}  // namespace Server
