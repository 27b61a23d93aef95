/*
 * Plays every configured connect level by touch until its missions are completed, and checks that
 * an impossible layout yields no trail.
 */
#include "board/connect_items/ConnectItemsGameModeRemoteSettings.h"
#include "engine/base/Text.h"
#include "support/LevelRows.h"
#include "support/PlayTest.h"

namespace {

class ConnectLevelsTest : public PlayTest {};

TEST_F(ConnectLevelsTest, EveryLevelIsSolvedByTouch) {
  const auto entries = Engine::Split(ConnectItemsGameModeRemoteSettings::ConnectLevelInfo, ',');
  EXPECT_EQ(entries.size(), 23u);
  for (const std::string_view entry : entries) {
    // The id is the part after the first underscore. Without one, find returns npos, and npos + 1
    // wraps to 0, so the whole entry is taken.
    const std::string id(entry.substr(entry.find('_') + 1));
    const Level& level = Start(id);
    ASSERT_EQ(level.id, id);
    ASSERT_TRUE(Wait()) << id;
    while (!level.IsAllMissionsCompleted() && level.RemainingMoveCount() > 0) ASSERT_TRUE(Player->Move()) << id;
    EXPECT_TRUE(level.IsAllMissionsCompleted()) << id;
  }
}

TEST_F(ConnectLevelsTest, PairsThatMustCrossHaveNoSolution) {
  // The R pair needs the middle column and the B pair the middle row, so both would have to use
  // the centre cell.
  LevelJson level = LevelFromRows({"N R N", "B N B", "N R N"}, "2_R,2_B");
  level.difficulty = "CI";
  Start(level);
  EXPECT_THAT(Strategies::NextTrail(), testing::IsEmpty());
}

}  // namespace
