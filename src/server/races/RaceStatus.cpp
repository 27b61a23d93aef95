/*
 * Works out where a player stands in a race from his entry, the board and the event's clock, and
 * whether he may join a group; the level race and the streak voyage share these rules with
 * different numbers of winners.
 */
#include "server/races/RaceStatus.h"

namespace Server {

std::optional<ContestEntry> LastEntry(const Contest& race) {
  const std::optional<ContestEntry> entry = race.Entry();
  return entry ? entry : race.PreviousEntry();
}

RaceStatus StatusOf(const Contest& race, const std::optional<ContestEntry>& entry, int winners) {
  // Checked first, because a reward outlasts the event and also a change of run.
  if (entry && entry->FinishedAt && !entry->IsPaid && race.RankOf(*entry) <= winners) return RaceStatus::rewarded;
  if (!entry || entry->Run != race.Run.Number || entry->IsPaid)
    return race.Run.IsRunning() ? RaceStatus::notjoined : RaceStatus::closed;
  if (!race.Run.IsRunning()) return RaceStatus::lose;
  const std::vector<ContestRow> rows = race.Board(*entry);
  // The row of the last winning place decides. With 3 winners, a group of 3 is never over early,
  // since there is a place for everybody.
  const bool isOver = static_cast<int>(rows.size()) > winners && rows[winners - 1].FinishedAt;
  return isOver && race.RankOf(*entry) > winners ? RaceStatus::lose : RaceStatus::joined;
}

bool CanJoin(const Contest& race, RaceStatus status) {
  return race.Run.IsRunning() && (status == RaceStatus::notjoined || status == RaceStatus::lose);
}

}  // namespace Server
