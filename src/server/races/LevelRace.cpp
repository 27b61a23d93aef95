// The level race: the first three of a group who win enough levels share the rewards. Whoever has finished or lost can
// join another group until the event ends.
#include "engine/data/Record.h"
#include "server/core/Data.h"
#include "server/events/RankReward.h"
#include "server/leaderboards/Rows.h"
#include "server/races/RaceStatus.h"

namespace Server {

namespace {

constexpr const char* Race = "level_race";
// Must match the number of winner fields in LevelRaceWinners, to which GetRace points one by one.
constexpr int Winners = 3;

// HasTarget turns away rules with a target of 0, as nobody could then finish in a meaningful way.
struct LevelRaceRules {
  Schedule schedule;
  ContestRules contest;
  std::vector<RankReward> rewards;
  BOOST_DESCRIBE_CLASS(LevelRaceRules, (), (schedule, contest, rewards), (), ())
  static constexpr Engine::Note Notes[] = {
      {"schedule", Engine::Required}, {"contest", Engine::Required, HasTarget}, {"rewards", Engine::Required}};
};
const Data<LevelRaceRules> RaceData(Race);

struct LevelRaceUser {
  std::string userID, fbID, username, teamID, teamLogo, teamName;
  int score = 0;
  BOOST_DESCRIBE_CLASS(LevelRaceUser, (), (userID, fbID, username, teamID, teamLogo, teamName, score), (), ())
};

struct LevelRaceRewards {
  std::vector<RankReward> rewards;
  int target = 0, groupSize = 0;
  BOOST_DESCRIBE_CLASS(LevelRaceRewards, (), (rewards, target, groupSize), (), ())
};

// Separate fields instead of a list; places that nobody has finished in yet stay empty.
struct LevelRaceWinners {
  std::string winner1, winner2, winner3;
  BOOST_DESCRIBE_CLASS(LevelRaceWinners, (), (winner1, winner2, winner3), (), ())
};

struct LevelRaceAnswer : Status {
  std::string groupID;
  LevelRaceRewards leaderboardRewards;
  std::vector<LevelRaceUser> leaderboardUsers;
  int remainingTime = 0, userStatus = 0, userWinCount = 0;
  LevelRaceWinners winnerUsers;
  int eventID = 0;
  BOOST_DESCRIBE_CLASS(LevelRaceAnswer, (Status),
                       (groupID, leaderboardRewards, leaderboardUsers, remainingTime, userStatus, userWinCount,
                        winnerUsers, eventID),
                       (), ())
};

const Operation GetRace("levelRaceAction", "leaderboard", [](Call& call) {
  const Contest race(call, Race);
  // Falls back to the previous entry, so that a result or reward from an ended event is still
  // shown.
  const std::optional<ContestEntry> entry = LastEntry(race);
  const RaceStatus status = StatusOf(race, entry, Winners);
  LevelRaceAnswer answer;
  // Filled in before the early return below, so that a player without a group also sees the
  // rewards, the target and the group size.
  answer.leaderboardRewards = {RaceData->rewards, race.Rules.target, race.Rules.groupSize};
  answer.remainingTime = race.Run.SecondsLeft();
  answer.userStatus = static_cast<int>(status);
  answer.eventID = race.Run.Number;
  // An entry can exist here and still not be shown, for example one that was paid or an older one
  // without a reward.
  if (!entry || status == RaceStatus::notjoined || status == RaceStatus::closed) return answer;

  // Made of run, attempt and player, such as "4/2/sim7". It changes with each new attempt, and
  // members of the same group get different ones.
  answer.groupID = Engine::Format("{}/{}/{}", entry->Run, entry->Attempt, call.PlayerId);
  answer.userWinCount = entry->Score;
  // Lets the loop below fill the named fields by rank.
  std::string* winner[Winners] = {&answer.winnerUsers.winner1, &answer.winnerUsers.winner2,
                                  &answer.winnerUsers.winner3};
  std::size_t rank = 0;
  for (const ContestRow& row : race.Board(*entry)) {
    const PlayerRow player = DescribePlayer(call, row.Id);
    answer.leaderboardUsers.push_back({row.Id, player.fbID, row.Name, player.tID, player.tL, player.tN, row.Score});
    // The rank counts rows that have not finished too, so a name lands in the field of its place
    // on the board. The row must also have reached the target, or the leader of an undecided race
    // would be named as winner.
    if (row.FinishedAt && rank < Winners) *winner[rank] = row.Id;
    ++rank;
  }
  return answer;
});

const Operation JoinRace("levelRaceAction", "join", [](Call& call) {
  Contest race(call, Race);
  // A waiting reward gives rewarded, which CanJoin refuses, so it has to be collected before the
  // next group.
  const bool canJoin = CanJoin(race, StatusOf(race, LastEntry(race), Winners));
  if (canJoin) race.JoinAgain();
  return AcceptIf(canJoin);
});

const Operation AddWins("levelRaceAction", "setScore", [](Call& call) {
  Contest race(call, Race);
  const int wins = call.Amount("score");
  // Wins count only while the group is undecided for this player: once he has finished, lost or
  // been paid, the status is another one and AddScore is not called.
  return AcceptIf(StatusOf(race, race.Entry(), Winners) == RaceStatus::joined && race.AddScore(wins));
});

const Operation CollectRaceReward("levelRaceAction", "getReward", [](Call& call) {
  Contest race(call, Race);
  const std::optional<ContestEntry> entry = LastEntry(race);
  // rewarded is given only for an existing entry, so the dereference after it holds. The same
  // entry is judged and paid.
  return AcceptIf(StatusOf(race, entry, Winners) == RaceStatus::rewarded && race.Pay(*entry));
});

}  // namespace

}  // namespace Server
