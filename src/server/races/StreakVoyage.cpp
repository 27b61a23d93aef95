// The streak voyage: the first of a group who wins enough levels in a row gets the reward of the stage and can go on to
// the next one, which is harder.
#include <algorithm>

#include "engine/data/Record.h"
#include "server/core/Data.h"
#include "server/events/RankReward.h"
#include "server/leaderboards/Rows.h"
#include "server/races/RaceStatus.h"

namespace Server {

namespace {

constexpr const char* Voyage = "streak_voyage";
// With one winner, the race is lost for the others as soon as the first row has finished.
constexpr int VoyageWinners = 1;

// Extends ContestRules, so that a stage can be handed to Contest as its rules.
struct VoyageStage : ContestRules {
  int step = 0;
  std::vector<Reward> rewards;
  BOOST_DESCRIBE_CLASS(VoyageStage, (ContestRules), (step, rewards), (), ())
};

// Gives the first error found. The loop accepts an empty list, so NotEmpty has to follow:
// VoyageState needs at least one stage to open.
const char* AreStages(const Engine::JsonValue& stages) {
  for (const Engine::JsonValue& stage : stages.Items())
    if (const char* error = HasTarget(stage)) return error;
  return NotEmpty(stages);
}

struct VoyageRules {
  Schedule schedule;
  std::vector<VoyageStage> stages;
  BOOST_DESCRIBE_CLASS(VoyageRules, (), (schedule, stages), (), ())
  static constexpr Engine::Note Notes[] = {{"schedule", Engine::Required}, {"stages", Engine::Required, AreStages}};
};
const Data<VoyageRules> VoyageData(Voyage);
const std::vector<VoyageStage>& Stages() { return VoyageData->stages; }

// The stage of the group that a player has joined last, by player id.
struct VoyageProgress {
  static constexpr auto Table = "streak_voyages";
  // Steps count from 1, so the stage of a step is at index Step - 1.
  int Run = 0, Step = 1;
  BOOST_DESCRIBE_CLASS(VoyageProgress, (), (Run, Step), (), ())
};

struct VoyageUser {
  std::string userID, fbID, username;
  int score = 0;
  BOOST_DESCRIBE_CLASS(VoyageUser, (), (userID, fbID, username, score), (), ())
};

struct VoyageAnswer : Status {
  std::string groupID;
  std::vector<VoyageStage> leaderboardRewards;
  std::vector<VoyageUser> leaderboardUsers;
  int remainingTime = 0, userStatus = 0, userStep = 1;
  std::string winnerUser;
  int eventID = 0;
  BOOST_DESCRIBE_CLASS(VoyageAnswer, (Status),
                       (groupID, leaderboardRewards, leaderboardUsers, remainingTime, userStatus, userStep, winnerUser,
                        eventID),
                       (), ())
};

// One request's view of the voyage.
struct VoyageState {
  // The members are set in the order of their declaration, and each needs the one before: the
  // progress picks the stage, the stage opens the group, the group gives the entry, and both give
  // the state. Moving the fields would break this.
  explicit VoyageState(Call& call)
      : Progress(ProgressOf(call)),
        Group(call, Voyage, Stages().at(Progress.Step - 1)),
        Entry(LastEntry(Group)),
        State(StatusOf(Group, Entry, VoyageWinners)) {
    const bool isNewRun = Progress.Run != Group.Run.Number;
    // In other states NextStep stays at the current step. Whoever has lost therefore joins another
    // group of the same stage.
    if (State != RaceStatus::notjoined) return;
    // notjoined within the same run means that the stage was paid, so the next one opens. With 3
    // stages, step 2 leads to 3, and step 3 closes the voyage. A new run begins again at 1,
    // whatever was reached before.
    if (isNewRun)
      NextStep = 1;
    else if (Progress.Step < static_cast<int>(Stages().size()))
      NextStep = Progress.Step + 1;
    else
      State = RaceStatus::closed;  // the last stage was won
  }

  static VoyageProgress ProgressOf(Call& call) {
    auto progress = call.Records.Get<VoyageProgress>(call.PlayerId);
    // A stored step 5 becomes 3 if there are now 3 stages; otherwise Stages().at would throw on
    // each request of this player.
    progress.Step = std::min(progress.Step, static_cast<int>(Stages().size()));  // the voyage may have had more stages
    return progress;
  }

  const VoyageProgress Progress;
  Contest Group;
  const std::optional<ContestEntry> Entry;
  RaceStatus State;
  int NextStep = Progress.Step;  // the stage that the player can join, or is in
};

const Operation GetVoyage("winStreakAction", "leaderboard", [](Call& call) {
  const VoyageState voyage(call);
  VoyageAnswer answer;
  answer.leaderboardRewards = Stages();
  answer.remainingTime = voyage.Group.Run.SecondsLeft();
  answer.userStatus = static_cast<int>(voyage.State);
  answer.userStep = voyage.NextStep;
  answer.eventID = voyage.Group.Run.Number;
  // The stages and the step are already in the answer, so a player without a current group still
  // sees what he can join.
  if (!voyage.Entry || voyage.State == RaceStatus::notjoined || voyage.State == RaceStatus::closed) return answer;

  answer.groupID = Engine::Format("{}/{}/{}", voyage.Entry->Run, voyage.Entry->Attempt, call.PlayerId);
  const std::vector<ContestRow> rows = voyage.Group.Board(*voyage.Entry);
  // Relies on the board of an entry having at least one row. The first row is named only once it
  // has finished, not while it merely leads.
  if (rows.front().FinishedAt) answer.winnerUser = rows.front().Id;
  for (const ContestRow& row : rows)
    answer.leaderboardUsers.push_back({row.Id, DescribePlayer(call, row.Id).fbID, row.Name, row.Score});
  return answer;
});

const Operation JoinVoyage("winStreakAction", "join", [](Call& call) {
  const VoyageState voyage(call);
  const bool canJoin = CanJoin(voyage.Group, voyage.State);
  if (canJoin) {
    // Opened anew with the rules of the next stage, because voyage.Group still has those of the
    // stage that the player comes from.
    Contest group(call, Voyage, Stages().at(voyage.NextStep - 1));
    group.JoinAgain();
    // Stored together with the join, so that later requests open the group with the rules of its
    // own stage. Without the run number, the next event would not start at stage 1.
    call.Records.Put(call.PlayerId, VoyageProgress{group.Run.Number, voyage.NextStep});
  }
  return AcceptIf(canJoin);
});

const Operation SetStreak("winStreakAction", "setScore", [](Call& call) {
  VoyageState voyage(call);
  const int streak = call.Amount("score");
  // Passes the streak to SetScore, where the level race adds wins with AddScore. It is refused
  // once the group is decided.
  return AcceptIf(voyage.State == RaceStatus::joined && voyage.Group.SetScore(streak));
});

const Operation CollectVoyageReward("winStreakAction", "getReward", [](Call& call) {
  VoyageState voyage(call);
  // After payment StatusOf gives notjoined while the event runs, and that is what makes
  // VoyageState offer the next stage.
  return AcceptIf(voyage.State == RaceStatus::rewarded && voyage.Group.Pay(*voyage.Entry));
});

}  // namespace

}  // namespace Server
