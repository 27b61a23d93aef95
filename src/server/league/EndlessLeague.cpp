// The endless league: who has won every level plays a season of one week against a group of others.
#include "engine/data/Record.h"
#include "server/core/Data.h"
#include "server/core/Operation.h"
#include "server/events/RankReward.h"
#include "server/leaderboards/Rows.h"
#include "server/league/League.h"
#include "server/players/Player.h"

namespace Server {

namespace {

// The notes require four members. The version and the two lists of levels may be missing and are
// then empty.
struct LeagueRules {
  Schedule schedule;
  ContestRules contest;
  int league = 0;
  std::string firstLevels, leagueLevels;  // ids of levels, separated by commas; empty: the game chooses
  std::string minGameVersion;
  std::vector<RankReward> rewards;
  BOOST_DESCRIBE_CLASS(LeagueRules, (), (schedule, contest, league, firstLevels, leagueLevels, minGameVersion, rewards),
                       (), ())
  static constexpr Engine::Note Notes[] = {{"schedule", Engine::Required},
                                           {"contest", Engine::Required},
                                           {"league", Engine::Required},
                                           {"rewards", Engine::Required}};
};
const Data<LeagueRules> Rules(League);

struct LeagueTeam {
  std::string teamID, teamLogo, teamName, teamType;
  BOOST_DESCRIBE_CLASS(LeagueTeam, (), (teamID, teamLogo, teamName, teamType), (), ())
};

struct LeagueRow {
  std::string userid, userName;
  int score = 0;
  bool isBot = false;
  std::string logoFrameID, usernameEffectID;
  LeagueTeam team;
  BOOST_DESCRIBE_CLASS(LeagueRow, (), (userid, userName, score, isBot, logoFrameID, usernameEffectID, team), (), ())
};

struct BoardAnswer {
  std::vector<LeagueRow> leagueScoreList;
  int statusCode = 0;
  std::string statusMsg;
  BOOST_DESCRIBE_CLASS(BoardAnswer, (), (leagueScoreList, statusCode, statusMsg), (), ())
};

// The defaults are the answer for a player who has not won every level yet: no rows, no group and
// no rank to pay. GetBoard changes them only for somebody with an entry.
struct LeagueAnswer : BoardAnswer {
  int league = 0;
  std::string groupID;
  int seasonID = 0;
  std::string leagueLevels;
  int leagueMinLevel = 0, leagueRemainingTime = 0;
  std::vector<RankReward> leagueRewardList;
  std::string leagueStatus = "available";
  int prevLeagueRank = 0;
  std::string userStatus = "levelNotEnough", minGameVersion, firstLevels;
  BOOST_DESCRIBE_CLASS(LeagueAnswer, (BoardAnswer),
                       (league, groupID, seasonID, leagueLevels, leagueMinLevel, leagueRemainingTime, leagueRewardList,
                        leagueStatus, prevLeagueRank, userStatus, minGameVersion, firstLevels),
                       (), ())
};

// The order of the rows is the ranking, so it must stay as Board returns it. Looks and team are
// those of today, even for a season that is over.
std::vector<LeagueRow> DescribeBoard(Call& call, const Contest& league, const ContestEntry& entry) {
  std::vector<LeagueRow> rows;
  for (const ContestRow& row : league.Board(entry)) {
    const PlayerRow player = DescribePlayer(call, row.Id);
    rows.push_back({.userid = row.Id,
                    .userName = row.Name,
                    .score = row.Score,
                    .isBot = row.Rival != nullptr,
                    .logoFrameID = player.lFID,
                    .usernameEffectID = player.uEID,
                    .team = {player.tID, player.tL, player.tN, ""}});
  }
  return rows;
}

// The player's rank in the last season he has played, if its reward has not been collected; otherwise 0.
int RankToPay(const Contest& league) {
  const std::optional<ContestEntry> last = league.PreviousEntry();
  // Only the last season he joined counts. If he played seasons 8 and 9 and now it is 12, season 9
  // is looked at and 8 no longer.
  if (!last || last->IsPaid) return 0;
  const int rank = league.RankOf(*last);
  // If there are rewards for the ranks 1 to 3, rank 3 returns 3 and rank 4 returns 0, so a season
  // without a prize does not keep him from joining the next.
  return HasRewardFor(rank, Rules->rewards) ? rank : 0;
}

// Joins the season for a player who has won every level. A reward that waits has to be collected first.
const Operation GetBoard("endlessLeagueAction", "getLeaderBoard", [](Call& call) {
  Contest league(call, League);
  const LeagueRules& rules = *Rules;
  LeagueAnswer answer;
  answer.league = rules.league;
  answer.seasonID = league.Run.Number;
  answer.minGameVersion = rules.minGameVersion;
  // A player on the last level still has to win it. If that is level 100, the league opens at 101.
  answer.leagueMinLevel = Population::Of(call)->LastLevel + 1;
  answer.leagueRemainingTime = league.Run.SecondsLeft();
  answer.leagueRewardList = rules.rewards;
  answer.prevLeagueRank = RankToPay(league);

  std::optional<ContestEntry> entry;
  // Comes before the level check, so the player sees the old board and does not join yet. Once the
  // reward has been collected, the same request takes him into the current season.
  if (answer.prevLeagueRank > 0) {
    answer.userStatus = "rewarded";
    // Cannot be empty here, as RankToPay returns a rank above 0 only for an entry that exists.
    entry = league.PreviousEntry();
  } else if (call.Records.Get<Player>(call.PlayerId).Level() >= answer.leagueMinLevel) {
    answer.userStatus = "joined";
    // Every later request of the season comes through here too and keeps the group, because
    // joining again changes nothing.
    entry = league.Join();
  }
  if (entry) {
    answer.leagueLevels = rules.leagueLevels;  // not for other players, whose games would read all these levels
    answer.firstLevels = rules.firstLevels;
    // Uses the run of the entry, not the current one. While a reward from season 11 waits during
    // season 12, the group is 11/PLAYER although seasonID is 12. The player's id makes it unique,
    // since his rivals are all simulated.
    answer.groupID = Engine::Format("{}/{}", entry->Run, call.PlayerId);
    answer.leagueScoreList = DescribeBoard(call, league, *entry);
  }
  return answer;
});

const Operation AddPoints("endlessLeagueAction", "setScore", [](Call& call) {
  // The points go to the current season, and AddScore does not join it. So the game has to ask for
  // the board first, or it gets the refusal below.
  if (Contest(call, League).AddScore(call.Amount("score"))) return Status();
  return Status{.statusCode = 1078, .statusMsg = "Not in this season", .available = false};
});

// Shows the last season he joined whether or not its reward was collected, and changes nothing.
// Without such a season the list is empty and the status is 1078.
const Operation GetPreviousBoard("endlessLeagueAction", "getPrevLeaderBoard", [](Call& call) {
  const Contest league(call, League);
  const std::optional<ContestEntry> last = league.PreviousEntry();
  if (!last) return BoardAnswer{.statusCode = 1078, .statusMsg = "No season before this one"};
  return BoardAnswer{DescribeBoard(call, league, *last)};
});

const Operation CollectLeagueReward("endlessLeagueAction", "getReward", [](Call& call) {
  Contest league(call, League);
  // The order matters: the rank check proves that there is an entry to dereference, and Pay then
  // marks it. A repeated request finds it paid and is refused. The answer names no prize; the game
  // knows it from prevLeagueRank and leagueRewardList.
  if (RankToPay(league) > 0 && league.Pay(*league.PreviousEntry())) return Status();
  return Status{.statusCode = 1078, .statusMsg = "No reward waits", .available = false};
});

}  // namespace

}  // namespace Server
