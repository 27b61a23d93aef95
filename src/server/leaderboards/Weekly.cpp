// The weekly board: who of the player's friends and neighbours wins the most levels in a week.
#include <algorithm>
#include <cmath>
#include <tuple>

#include "engine/data/Record.h"
#include "server/core/Data.h"
#include "server/core/Operation.h"
#include "server/events/RankReward.h"
#include "server/leaderboards/Rows.h"
#include "server/players/Player.h"

namespace Server {

namespace {

struct WeeklyRules {
  Schedule schedule;
  int neighbours = 0;
  std::vector<RankReward> rewards;
  BOOST_DESCRIBE_CLASS(WeeklyRules, (), (schedule, neighbours, rewards), (), ())
  static constexpr Engine::Note Notes[] = {
      {"schedule", Engine::Required}, {"neighbours", Engine::Required, Between<1, 100>}, {"rewards", Engine::Required}};
};
const Data<WeeklyRules> Rules("weekly");

constexpr int LevelsOfAWeek = 6;  // that even a slow player wins; a race makes everybody play more

// One player's part in one week, by "PLAYER/WEEK".
struct WeekRecord {
  static constexpr auto Table = "weekly_boards";
  std::vector<std::string> Neighbours;  // chosen at the first request of the week
  int FirstLevel = 1, Level = 1;        // at the start of the week, and now or at its end
  bool IsClaimed = false;
  bool IsShown = false;  // whether the game has asked for the board, which it does from some level on
  bool IsResultShown = false;
  BOOST_DESCRIBE_CLASS(WeekRecord, (), (Neighbours, FirstLevel, Level, IsClaimed, IsShown, IsResultShown), (), ())
};

struct WeeklyAnswer {
  int eventID = 0;
  std::vector<FriendRow> friendList;
  int remainingTime = 0;
  std::vector<RankReward> rewards;
  BOOST_DESCRIBE_CLASS(WeeklyAnswer, (), (eventID, friendList, remainingTime, rewards), (), ())
};

std::string KeyOf(const Call& call, int week) { return Engine::Format("{}/{}", call.PlayerId, week); }

// The player takes part from the first request or won level on.
WeekRecord CurrentWeek(Call& call, int week, int firstLevel) {
  if (const auto record = call.Records.Find<WeekRecord>(KeyOf(call, week))) return *record;
  WeekRecord record{.FirstLevel = firstLevel, .Level = firstLevel};
  for (const SimulatedPlayer* player :
       Population::Of(call)->Rivals(call, "week " + KeyOf(call, week), firstLevel, Rules->neighbours))
    record.Neighbours.push_back(player->Id);
  for (const auto& [key, old] : call.Records.List<WeekRecord>(call.PlayerId + "/"))
    if (std::stoi(key.substr(call.PlayerId.size() + 1)) < week - KeptWeeks) call.Records.Remove<WeekRecord>(key);
  call.Records.Put(KeyOf(call, week), record);
  return record;
}

const LevelObserver WeeklyLevels([](Call& call, int before, int after) {
  const int week = call.Event("weekly").Number;
  WeekRecord record = CurrentWeek(call, week, before);
  record.Level = after;
  call.Records.Put(KeyOf(call, week), record);
});

WeeklyAnswer DescribeWeek(Call& call, int week, const WeekRecord& record, double partDone) {
  WeeklyAnswer answer{.eventID = week, .rewards = Rules->rewards};
  const auto add = [&](FriendRow row, int score) {
    row.score = score;
    row.sortScore = static_cast<float>(score);
    answer.friendList.push_back(std::move(row));
  };
  const auto scoreOf = [&](const std::string& id) {
    const SimulatedPlayer* player = Population::Of(call)->FindPlayer(id);
    if (!player) {
      const auto other = call.Records.Get<WeekRecord>(Engine::Format("{}/{}", id, week));
      return other.Level - other.FirstLevel;
    }
    Engine::RandomSource random = call.RandomFor(Engine::Format("week {} {}", week, id));
    const double levels = (LevelsOfAWeek + 14 * player->LevelsPerDay) * random.Range(0.5f, 1.5f);
    return ScoreAt(random, partDone, static_cast<int>(std::lround(levels)));
  };
  add(AsFriend(DescribePlayer(call, call.PlayerId)), record.Level - record.FirstLevel);
  std::vector<std::string> known;
  for (FriendRow& row : FriendsOf(call)) {
    known.push_back(row.userID);
    add(row, scoreOf(row.userID));
  }
  for (const std::string& id : record.Neighbours)
    if (std::find(known.begin(), known.end(), id) == known.end()) add(AsFriend(DescribePlayer(call, id)), scoreOf(id));
  std::sort(answer.friendList.begin(), answer.friendList.end(), [](const FriendRow& a, const FriendRow& b) {
    return std::tie(b.score, b.eS, a.username, a.userID) < std::tie(a.score, a.eS, b.username, b.userID);
  });
  return answer;
}

bool HasWon(const Call& call, const WeeklyAnswer& week) {
  const auto own = std::ranges::find(week.friendList, call.PlayerId, &FriendRow::userID);
  return own != week.friendList.end() &&
         HasRewardFor(static_cast<int>(own - week.friendList.begin()) + 1, week.rewards);
}

// The first week whose reward waits, or else the last one. A week in which the player did not take part has no board.
WeeklyAnswer PreviousWeek(Call& call, WeekRecord& record) {
  const int last = call.Event("weekly").Number - 1;
  WeeklyAnswer board;
  for (int week = last + 1 - KeptWeeks; week <= last; ++week) {
    record = call.Records.Get<WeekRecord>(KeyOf(call, week));
    if (week < last && !record.IsShown) continue;
    board = {.eventID = week, .rewards = Rules->rewards};
    if (!record.Neighbours.empty()) board = DescribeWeek(call, week, record, 1);
    if (!record.IsClaimed && HasWon(call, board)) break;
  }
  return board;
}

const Operation Weekly("leaderboardAction", "weeklyLeaderboard", [](Call& call) {
  const EventRun run = call.Event("weekly");
  const int level = call.Records.Get<Player>(call.PlayerId).LevelAndRounds();
  WeekRecord record = CurrentWeek(call, run.Number, level);
  if (!std::exchange(record.IsShown, true)) call.Records.Put(KeyOf(call, run.Number), record);
  WeeklyAnswer answer = DescribeWeek(call, run.Number, record, run.PartDone());
  answer.remainingTime = run.SecondsLeft();
  return answer;
});

const Operation WeeklyPrevious("leaderboardAction", "weeklyLeaderboardPrev", [](Call& call) {
  WeekRecord record;
  const WeeklyAnswer week = PreviousWeek(call, record);
  if (HasWon(call, week) && !std::exchange(record.IsResultShown, true))
    call.Records.Put(KeyOf(call, week.eventID), record);
  return week;
});

// The request does not name the week. One that comes late must not use up the reward of the next week, which the player
// has not seen yet.
const Operation WeeklyGetReward("leaderboardAction", "weeklyGetReward", [](Call& call) {
  WeekRecord record;
  const WeeklyAnswer week = PreviousWeek(call, record);
  if (record.IsClaimed || !record.IsResultShown || !HasWon(call, week))
    return Status{.statusCode = 1078, .statusMsg = "No reward waits", .available = false};
  record.IsClaimed = true;
  call.Records.Put(KeyOf(call, week.eventID), record);
  return Status();
});

}  // namespace

}  // namespace Server
