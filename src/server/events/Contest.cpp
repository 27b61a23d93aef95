/*
 * Lets a player compete with simulated rivals during one run of an event. Joining stores an entry
 * with the ids of the rivals, and SetScore changes only the player's own score in it. The rivals'
 * scores are never stored: RivalRow computes them from a repeatable random course and the time
 * that has passed. Board puts both together in order, and RankOf finds the player there.
 */
#include "server/events/Contest.h"

#include <cmath>

#include "engine/data/Record.h"
#include "server/core/Data.h"
#include "server/players/Player.h"

ENGINE_RECORD(Server::ContestEntry);

namespace Server {

namespace {

struct ContestFile {
  ContestRules contest;
  BOOST_DESCRIBE_CLASS(ContestFile, (), (contest), (), ())
};

// The moment, to about a minute in a week, at which a rival reaches the target. The course never falls.
Engine::DateTime TimeOfTarget(const Engine::RandomSource& course, int total, int target, const ContestEntry& entry) {
  // Halves the span 14 times, to 1/16384, which is 37 seconds of a week. The score at `after`
  // always reaches the target, because callers ask only about rivals who have reached it.
  double before = 0, after = 1;
  for (int step = 0; step < 14; ++step) {
    const double middle = (before + after) / 2;
    (ScoreAt(course, middle, total) >= target ? after : before) = middle;
  }
  return entry.JoinedAt +
         std::chrono::duration_cast<Engine::DateTime::duration>((entry.EndsAt - entry.JoinedAt) * after);
}

}  // namespace

Contest::Contest(Call& call, const std::string& event) : Contest(call, event, ReadData<ContestFile>(event).contest) {}

Contest::Contest(Call& call, const std::string& event, const ContestRules& rules)
    : Run(call.Event(event)), Rules(rules), _call(call), _event(event), _population(Population::Of(call)) {}

std::string Contest::KeyOf(const std::string& playerId, int run) const {
  return Engine::Format("{}/{}/{}", _event, playerId, run);
}

int Contest::ScoreOf(const std::string& playerId) const {
  const SimulatedPlayer* rival = _population->FindPlayer(playerId);
  if (!rival) return _call.Records.Get<ContestEntry>(KeyOf(playerId, Run.Number)).Score;
  // A rival is scored here as if over the whole run. With common scores this equals his score on
  // the boards of this run.
  return RivalRow(*rival, {.Run = Run.Number, .JoinedAt = Run.Start, .EndsAt = Run.End}).Score;
}

// The name chooses the rivals and, without common scores, also seeds their courses. Another
// attempt therefore meets a new group, and a changed format would change scores in contests under
// way.
std::string Contest::GroupOf(const ContestEntry& entry) const {
  return entry.Attempt == 0 ? KeyOf(entry.Run) : Engine::Format("{}/{}", KeyOf(entry.Run), entry.Attempt);
}

std::vector<std::pair<std::string, ContestEntry>> Contest::Entries() const {
  // The slash at the end keeps the entries of a player "P10" out of the list of "P1".
  return _call.Records.List<ContestEntry>(Engine::Format("{}/{}/", _event, _call.PlayerId));
}

std::optional<ContestEntry> Contest::Entry() const { return _call.Records.Find<ContestEntry>(KeyOf(Run.Number)); }

std::optional<ContestEntry> Contest::PreviousEntry() const {
  std::optional<ContestEntry> latest;
  for (const auto& [key, entry] : Entries())
    if (entry.Run < Run.Number && (!latest || entry.Run > latest->Run)) latest = entry;
  return latest;
}

ContestEntry Contest::Join() {
  const auto known = Entry();
  return known ? *known : JoinGroup(0);
}

// The new entry replaces the old one under the same key, so the score starts anew.
ContestEntry Contest::JoinAgain() {
  const auto known = Entry();
  return JoinGroup(known ? known->Attempt + 1 : 0);
}

ContestEntry Contest::JoinGroup(int attempt) {
  if (!Run.IsRunning()) throw Refusal("The event " + _event + " is over");
  const std::optional<ContestEntry> previous = PreviousEntry();
  // With entries of runs 3, 4 and 5 in run 6, only 5 stays. `previous` has a value whenever the
  // first condition holds, because it comes from the same entries.
  for (const auto& [key, entry] : Entries())  // nobody asks for older ones
    if (entry.Run < Run.Number && entry.Run != previous->Run) _call.Records.Remove<ContestEntry>(key);
  ContestEntry entry;
  entry.Run = Run.Number;
  entry.Attempt = attempt;
  entry.JoinedAt = Rules.rivalsStartWithRun ? Run.Start : Run.Now;
  entry.EndsAt = Run.End;
  const int level = _call.Records.Get<Player>(_call.PlayerId).Level();
  // The player takes one place of the group himself.
  for (const SimulatedPlayer* rival : _population->Rivals(_call, GroupOf(entry), level, Rules.groupSize - 1))
    entry.RivalIds.push_back(rival->Id);
  _call.Records.Put(KeyOf(Run.Number), entry);
  return entry;
}

bool Contest::SetScore(int score) {
  std::optional<ContestEntry> entry = Entry();
  if (!entry || entry->FinishedAt || !Run.IsRunning()) return false;
  // With a target of 100, a score of 130 is stored as 100 and finishes the contest, and later
  // calls change nothing. A target of 0 means there is none.
  entry->Score = Rules.target > 0 ? std::min(score, Rules.target) : score;
  if (Rules.target > 0 && score >= Rules.target) entry->FinishedAt = Run.Now;
  _call.Records.Put(KeyOf(Run.Number), *entry);
  return true;
}

bool Contest::AddScore(int score) {
  const std::optional<ContestEntry> entry = Entry();
  return entry && SetScore(SumOfPoints(entry->Score, score));
}

// Only marks the entry, and returns true the first time. The whole entry passed in is written
// back, so it must be up to date.
bool Contest::Pay(ContestEntry entry) {
  if (std::exchange(entry.IsPaid, true)) return false;
  _call.Records.Put(KeyOf(entry.Run), entry);
  return true;
}

ContestRow Contest::RivalRow(const SimulatedPlayer& rival, const ContestEntry& entry) const {
  // The same seed gives the same course at every request. The order of draws matters too: the
  // strength comes first, and ScoreAt goes on from there.
  Engine::RandomSource course =
      _call.RandomFor(Rules.hasCommonScores ? KeyOf(rival.Id, entry.Run) : GroupOf(entry) + rival.Id);
  const double strength = std::pow(course.Unit(), 2);
  // The rivals of a late joiner have less time too. They begin with a session, as he does, so their scores shrink more
  // slowly than the time.
  const Engine::DateTime begin = Rules.hasCommonScores ? entry.EndsAt - (Run.End - Run.Start) : entry.JoinedAt;
  const std::chrono::duration<double> left = entry.EndsAt - begin, whole = Run.End - Run.Start;
  const double pace = std::sqrt(std::clamp(left / whole, 0.0, 1.0));
  // With scores from 100 to 500, a strength of 0.25 gives 200. If a quarter of the time is left,
  // the pace is 0.5 and the total 100.
  const int total =
      static_cast<int>((Rules.lowestScore + (Rules.highestScore - Rules.lowestScore) * strength) * pace + 0.5);
  const EventRun part{entry.Run, begin, entry.EndsAt, Run.Now};
  ContestRow row{rival.Id, rival.Name, ScoreAt(course, part.PartDone(), total), std::nullopt, &rival};
  if (Rules.target <= 0 || row.Score < Rules.target) return row;
  row.Score = Rules.target;
  row.FinishedAt = TimeOfTarget(course, total, Rules.target, entry);
  return row;
}

std::vector<ContestRow> Contest::Board(const ContestEntry& entry) const {
  std::vector<ContestRow> rows{
      {_call.PlayerId, _call.Records.Get<Player>(_call.PlayerId).Username, entry.Score, entry.FinishedAt, nullptr}};
  for (const std::string& id : entry.RivalIds)
    if (const SimulatedPlayer* rival = _population->FindPlayer(id)) rows.push_back(RivalRow(*rival, entry));
  // The player comes before rivals with the same score.
  std::stable_sort(rows.begin(), rows.end(), [](const ContestRow& a, const ContestRow& b) {
    // Those who reached the target come first, the earliest at the top. The others follow by
    // score.
    if (a.FinishedAt && b.FinishedAt) return *a.FinishedAt < *b.FinishedAt;
    return a.FinishedAt || b.FinishedAt ? a.FinishedAt.has_value() : a.Score > b.Score;
  });
  return rows;
}

int Contest::RankOf(const ContestEntry& entry) const {
  const std::vector<ContestRow> rows = Board(entry);
  return 1 +
         static_cast<int>(std::find_if(rows.begin(), rows.end(), [](auto& row) { return !row.Rival; }) - rows.begin());
}

}  // namespace Server
