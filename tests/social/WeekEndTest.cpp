#include "social/leaderboards/LeaderboardManager.h"
#include "social/leaderboards/LeaderboardSaveData.h"
#include "support/GameTest.h"

namespace {

class WeekEndTest : public GameTest {};

TEST_F(WeekEndTest, AWeekHasEndedWhenItsTimeIsOverAndTheNextOneOrANewCountBegan) {
  using namespace std::chrono_literals;
  const DateTime end = std::chrono::sys_days(2026y / 3 / 9);
  const struct {
    std::optional<DateTime> Saved;
    std::chrono::hours AfterEnd;
    int Id;
    bool HasEnded;
  } cases[] = {{end, 0h, 8, true},   {end, -1h, 8, false},
               {end, 1h, 7, false},  {end, 1h, 3, true},  // the count began anew
               {end, 1h, 10, false}, {std::nullopt, 1h, 8, false}};
  for (const auto& [saved, afterEnd, id, hasEnded] : cases) {
    LeaderboardSaveData::_lastWeeklyEndDate = saved.value_or(DateTime());
    LeaderboardSaveData::_lastWeeklyEventId = 7;
    EXPECT_EQ(LeaderboardManager::HasWeekEnded(end + afterEnd, {.eventID = id}), hasEnded)
        << id << " after " << afterEnd.count() << " hours";
  }
}

}  // namespace
