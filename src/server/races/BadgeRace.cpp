// The badge race: whoever has the most badges of a group when the event ends gets the best reward.
#include "engine/data/Record.h"
#include "server/core/Data.h"
#include "server/events/RankReward.h"
#include "server/leaderboards/Rows.h"
#include "server/races/RaceStatus.h"

namespace Server {

namespace {

// Names both the rules that are loaded and the contest that the operations open, so the two belong
// together.
constexpr const char* BadgeRace = "badge_race";

struct BadgeRank {
  int rank = 0;
  std::vector<Reward> rewards;
  BOOST_DESCRIBE_CLASS(BadgeRank, (), (rank, rewards), (), ())
};

struct BadgeRules {
  Schedule schedule;
  ContestRules contest;
  std::vector<BadgeRank> rewards;
  BOOST_DESCRIBE_CLASS(BadgeRules, (), (schedule, contest, rewards), (), ())
  static constexpr Engine::Note Notes[] = {
      {"schedule", Engine::Required}, {"contest", Engine::Required}, {"rewards", Engine::Required}};
};
const Data<BadgeRules> BadgeData(BadgeRace);

// Carries the team and the effects twice, under the short names of FriendRow and under these
// longer ones; DescribeGroup copies them across.
struct BadgeUser : FriendRow {
  int badge = 0;
  std::string teamID, teamName, teamLogo, logoFrameID, usernameEffectID;
  BOOST_DESCRIBE_CLASS(BadgeUser, (FriendRow), (badge, teamID, teamName, teamLogo, logoFrameID, usernameEffectID), (),
                       ())
};

// The answer sends the position in this list as a number, so the order must stay. StatusOf gives
// joined, rewarded, notjoined or closed.
enum class BadgeStatus { levelNotEnough, notjoined, joined, rewarded, await, closed, waitingForResult };

struct BadgeAnswer : Status {
  std::vector<BadgeUser> leaderboardUsers, prevLeaderboardUsers;
  int remainingTime = 0, userStatus = 0, eventID = 0;
  std::vector<BadgeRank> leaderboardRewards;
  BOOST_DESCRIBE_CLASS(BadgeAnswer, (Status),
                       (leaderboardUsers, prevLeaderboardUsers, remainingTime, userStatus, eventID, leaderboardRewards),
                       (), ())
};

// Without an entry the list is empty, so callers can pass the result of a lookup unchecked.
std::vector<BadgeUser> DescribeGroup(Call& call, const Contest& race, const std::optional<ContestEntry>& entry) {
  std::vector<BadgeUser> users;
  if (!entry) return users;
  for (const ContestRow& row : race.Board(*entry)) {
    BadgeUser user{AsFriend(DescribePlayer(call, row.Id)), row.Score};
    // Sets the sort value to the badges of this race, so that it agrees with the board.
    user.sortScore = static_cast<float>(row.Score);
    user.teamID = user.tID;
    user.teamName = user.tN;
    user.teamLogo = user.tL;
    user.logoFrameID = user.lFID;
    user.usernameEffectID = user.uEID;
    users.push_back(std::move(user));
  }
  return users;
}

// The last race that has ended.
std::optional<ContestEntry> FinishedEntry(const Contest& race) {
  const std::optional<ContestEntry> entry = race.Entry();
  // While the event runs, the current entry is undecided, and the one before it is the finished
  // one. After the end the current entry counts, if there is one.
  return entry && !race.Run.IsRunning() ? entry : race.PreviousEntry();
}

// A rank without a reward in the rules counts as nothing to collect, so such a player is not held
// in the rewarded state.
bool HasUnpaidReward(const Contest& race, const std::optional<ContestEntry>& finished) {
  return finished && !finished->IsPaid && HasRewardFor(race.RankOf(*finished), BadgeData->rewards);
}

BadgeStatus StatusOf(const Contest& race) {
  // Comes before the reward check, so in a running race the player is shown as joined even if an
  // older reward is unpaid. Before joining it is the other way round: the reward yields rewarded,
  // and the join is refused until it is collected.
  if (race.Run.IsRunning() && race.Entry()) return BadgeStatus::joined;
  if (HasUnpaidReward(race, FinishedEntry(race))) return BadgeStatus::rewarded;
  // Whoever has won nothing can look at the result until the next race begins.
  const std::optional<ContestEntry> entry = race.Entry();
  // After the end, an unpaid entry without a reward still gives notjoined, and closed follows if
  // there is no entry or it was paid.
  return race.Run.IsRunning() || (entry && !entry->IsPaid) ? BadgeStatus::notjoined : BadgeStatus::closed;
}

const Operation GetBadgeRace("badgeRaceAction", "leaderboard", [](Call& call) {
  const Contest race(call, BadgeRace);
  const BadgeStatus status = StatusOf(race);
  BadgeAnswer answer;
  answer.userStatus = static_cast<int>(status);
  answer.remainingTime = race.Run.SecondsLeft();
  answer.eventID = race.Run.Number;
  answer.leaderboardRewards = BadgeData->rewards;
  answer.prevLeaderboardUsers = DescribeGroup(call, race, FinishedEntry(race));
  // The game looks for the player's rank in the first list, also when a reward waits.
  answer.leaderboardUsers =
      status == BadgeStatus::joined ? DescribeGroup(call, race, race.Entry()) : answer.prevLeaderboardUsers;
  return answer;
});

const Operation JoinBadgeRace("badgeRaceAction", "join", [](Call& call) {
  Contest race(call, BadgeRace);
  // notjoined alone is not enough, since StatusOf also gives it after the end, while the result
  // can still be seen.
  const bool canJoin = race.Run.IsRunning() && StatusOf(race) == BadgeStatus::notjoined;
  if (canJoin) race.Join();
  return AcceptIf(canJoin);
});

const Operation AddBadges("badgeRaceAction", "setBadge",
                          [](Call& call) { return AcceptIf(Contest(call, BadgeRace).AddScore(call.Amount("badge"))); });

const Operation CollectBadgeReward("badgeRaceAction", "getReward", [](Call& call) {
  Contest race(call, BadgeRace);
  // The order matters: rewarded implies that a finished entry exists, so it can be dereferenced.
  // Once it is paid, the status is no longer rewarded, and a second request is refused.
  return AcceptIf(StatusOf(race) == BadgeStatus::rewarded && race.Pay(*FinishedEntry(race)));
});

}  // namespace

}  // namespace Server
