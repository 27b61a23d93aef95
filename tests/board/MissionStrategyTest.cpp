/*
 * Sets up small boards and asks a strategy for its next move, without playing it. Start builds the
 * board and Wait lets it settle, because a move is chosen from the pieces at rest. The move comes
 * back as a list of cells in the order in which they are linked.
 */
#include "support/LevelRows.h"
#include "support/PlayTest.h"

namespace {

class MissionStrategyTest : public PlayTest {};

// Of two equal moves the strategy takes the lower one, or else the left one. In each case the other one is better.
TEST_F(MissionStrategyTest, PrefersTheMoveThatAdvancesAMission) {
  struct Case {
    const char* What;
    std::vector<std::string> Rows;
    const char* Missions;
    // Column first, then row, counted from the bottom, although Rows starts at the top. In the
    // case of the bird the lower string is row 0, so {5, 0} is the middle B.
    Vec2Int Expected;  // a cell of the move
  };
  // clang-format off
  const Case cases[] = {
      {"a wanted colour", {"R R R . B B B"}, "9_B", {5, 0}},
      {"grass", {"R R R . B B_SG B"}, "1_SG", {5, 0}},
      {"the column of a bird", {". . . . . Bi .", "R R R . B B B"}, "1_Bi", {5, 0}},
      {"the colour of a box", {"R R R . B B B", ". OCBB . . . OCBB ."}, "2_OCBB", {5, 1}},
      {"a lit bulb", {"R R R . B B B", ". LBu . . . LBu%1 ."}, "2_LBu", {5, 1}},
      {"a caged target", {"R R R . B B B", R"(. OCa@{"pieceType":1001} . . . OCa@{"pieceType":1044} .)"}, "1_C", {5, 1}},
      {"a hive's block", {"R R R . B B B", ". SB . . . OSP ."}, "1_3003", {5, 1}},
      {"a cloud over a target", {"R R R . B B B", ". G_SC . . . C_SC ."}, "1_C", {5, 1}},
      {"an invader", {"R R R . B B B", ". OB . . . OI ."}, "1_OB,1_OI", {5, 1}},
      {"the colour of a bottle", {"R R R B B B", ". . N N . .", R"(. . OBH@{"bottles":[1003]} N . .)"}, "1_OBH", {4, 2}},
      {"a lamp that is left", {"R R R B B B", ". . N N . .",
                               R"(. . OLP@{"LightPanelInfoDictionary":{"TopLeft":0,"TopRight":1}} N . .)"}, "1_OLP", {4, 2}},
      {"two boxes over one large one", {"R R R . B B B", "N N . . OB OB .", "OLB N . . . . ."}, "1_OLB,2_OB", {5, 2}},
      {"a curtain's colour", {R"(R R R . B B B . G_Scu@{"width":1,"height":1,"missionTargetId":1003})"}, "9_G", {5, 0}},
      {"a rocket that reaches boxes", {"R R R . RH . OB OB"}, "2_OB", {4, 0}},
      {"the colour for a rainbow blaster", {"R R R G RB B . B"}, "9_B", {5, 0}},
  };
  // clang-format on
  for (const Case& each : cases) {
    Start(LevelFromRows(each.Rows, each.Missions));
    ASSERT_TRUE(Wait()) << each.What;
    EXPECT_THAT(Strategies::ForTheMissions(8)(), testing::Contains(each.Expected)) << each.What;
  }
}

TEST_F(MissionStrategyTest, ACasualPlayerDrawsOneUnplannedWayThroughAGroup) {
  Start(LevelFromRows({". . R . . .", ". . R . . .", "R R R R R OB"}, "1_OB"));
  ASSERT_TRUE(Wait());
  EXPECT_THAT(Strategies::ForTheMissions(8)(), testing::Contains(Vec2Int(4, 0)));
  // The group has the shape of an upturned T, and one link cannot branch. The casual way starts at
  // the left, turns up at column 2 and leaves out (3,0) and (4,0), the latter beside the box. The
  // planned move above must contain that cell.
  EXPECT_THAT(Strategies::Casual()(),
              testing::ElementsAre(Vec2Int(0, 0), Vec2Int(1, 0), Vec2Int(2, 0), Vec2Int(2, 1), Vec2Int(2, 2)));
}

}  // namespace
