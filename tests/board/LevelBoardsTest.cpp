/*
 * Builds the game's own levels from their stored records. One test checks that a fresh board stays
 * as it is when left to settle, the other that building a board does not change the goals written
 * in its record.
 */
#include "board/grid/BoardAudit.h"
#include "board/level/LevelInfos.h"
#include "board/level/LevelManager.h"
#include "engine/assets/Resources.h"
#include "support/BoardTest.h"

namespace {

class LevelBoardsTest : public BoardTest {};

// The long tests start all other levels.
TEST_F(LevelBoardsTest, TheFirstLevelsCanBeBuiltAndStartAtRest) {
  // The growing count proves that the audit ran along with these builds.
  const int audits = BoardAudit::Count();
  const auto infos = Engine::Resources::Load<LevelInfos>(LevelManager::LevelInfosAssetPath);
  for (int number = 1; number <= 20; ++number) {
    SCOPED_TRACE(number);
    Build(LevelJson::DeserializeLevelFromLevelJson(*infos->Find(Format("DL{}", number))));
    const std::vector<std::string> rows = Rows();
    EXPECT_TRUE(Settle());
    // A difference means that something fell or changed before the first move.
    EXPECT_EQ(Rows(), rows);
    for (const std::string& row : rows) EXPECT_EQ(row.find_first_of(".?"), std::string::npos) << row;
  }
  EXPECT_GT(BoardAudit::Count(), audits);
}

// The popup before a level shows the goals of its file, but the board counts bottles and dynamites itself.
TEST_F(LevelBoardsTest, LevelFilesNameTheGoalsOfTheirBoards) {
  const auto infos = Engine::Resources::Load<LevelInfos>(LevelManager::LevelInfosAssetPath);
  for (int number = 1; number <= 650; ++number) {
    const std::shared_ptr<Level> level = LevelJson::DeserializeLevelFromLevelJson(*infos->Find(Format("DL{}", number)));
    const auto goals = [&level] {
      std::vector<int> counts;
      for (const auto& mission : level->missions) counts.push_back(mission->count);
      return counts;
    };
    // Read before Build, which may rewrite the counts in this same level.
    const std::vector<int> shown = goals();
    Build(level);
    EXPECT_EQ(goals(), shown) << "DL" << number;
  }
}

}  // namespace
