#include "board/grid/BoardAudit.h"
#include "board/level/LevelInfos.h"
#include "board/level/LevelManager.h"
#include "engine/data/Resources.h"
#include "support/BoardTest.h"

namespace {

class LevelBoardsTest : public BoardTest {};

// Every shipped level can be built and starts with nothing left to fall.
TEST_F(LevelBoardsTest, EveryLevelCanBeBuiltAndStartsAtRest) {
  const int audits = BoardAudit::Count();
  const auto infos = Engine::Resources::Load<LevelInfos>(LevelManager::LevelInfosAssetPath);
  for (const auto& [id, json] : infos->LevelIdToLevelJsonDictionary) {
    SCOPED_TRACE(id);
    Build(LevelJson::DeserializeLevelFromLevelJson(json));
    const std::vector<std::string> rows = Rows();
    EXPECT_TRUE(Settle());
    EXPECT_EQ(Rows(), rows);
    if (json.difficulty == "CI") continue;  // its cells are empty on purpose
    for (const std::string& row : rows) EXPECT_EQ(row.find_first_of(".?"), std::string::npos) << row;
  }
  EXPECT_GT(BoardAudit::Count(), audits);
}

}  // namespace
