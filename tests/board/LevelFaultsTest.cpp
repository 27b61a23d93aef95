/*
 * Feeds small level records to FindLevelFaults and expects either no fault or exactly one, so a
 * rule that fires too often fails a case just like one that stays silent. Cases build on the sound
 * board that Framed makes and then change the rows, the missions or one field of the record.
 * ExpectOnly looks for a fragment of the fault's sentence in the result. An empty fragment stands
 * for a sound level, and such cases show how far a rule still lets a level go.
 */
#include "board/LevelFaults.h"
#include "board/LevelTest.h"
#include "engine/base/Random.h"
#include "support/LevelRows.h"

// Shows that each design rule is noticed when a level breaks it.

namespace {

class LevelFaultsTest : public LevelTest {
 protected:
  // Puts the rows at the lower left of a frame of holes, and a link of three at its upper right.
  static LevelJson Framed(std::vector<std::string> rows, const std::string& missions = "10_R") {
    // Cells are counted by the spaces between them, so JSON after a code must hold no space. "X X"
    // has one space, counts as two cells and gets six holes.
    for (std::string& row : rows)
      for (auto cells = std::ranges::count(row, ' ') + 1; cells < 8; ++cells) row += " .";
    // Together with the link's row this makes eleven rows: two given rows get eight rows of holes.
    // More than ten would wrap the unsigned difference.
    rows.insert(rows.begin(), 10 - rows.size(), ". . . . . . . .");
    // These reds keep a link on the board even when the tested rows hold none, so that rule stays
    // quiet.
    rows.insert(rows.begin(), ". . . . . R R R");
    return LevelFromRows(rows, missions, "G:10,B:10,R:10");
  }

  static void ExpectOnly(const LevelJson& level, const std::string& fault) {
    const std::set<std::string> faults = FindLevelFaults(level);
    if (fault.empty())
      EXPECT_THAT(faults, testing::IsEmpty());
    else
      EXPECT_THAT(faults, testing::ElementsAre(testing::HasSubstr(fault)));
  }
};

TEST_F(LevelFaultsTest, BrokenBoardsAreNoticed) {
  // The arm covers two cells beyond its own, which is why an X in the second of them is a fault. N
  // marks an empty cell that a larger item may cover.
  const std::string arm = R"(ORB@{"length":2,"direction":0})", fourPieces = "X X X X";
  const auto panel = [](const char* bulbs) { return Format(R"(OLP@{"LightPanelInfoDictionary":{{}}} N)", bulbs); };
  const auto curtain = [](int color) { return Format(R"(X_Scu@{"width":2,"height":1,"missionTargetId":{}})", color); };
  // Rows run from top to bottom. Sixteen filled cells beside the link pass and one more X does
  // not, yet a further row of Ba and X_SC is still accepted. In the circle, what enters 1 at the
  // lower left comes out at the upper right, falls into 2 and appears above 1 again. A fourth ORS
  // is too many wherever it stands, and a Bi above a portal entrance still has no way down.
  const std::vector<std::pair<std::vector<std::string>, std::string>> cases{
      {{"X X"}, ""},
      {{"X ob"}, "code is unknown"},
      {{"X 3999"}, "code is unknown"},
      {{"X_2999%1"}, "shield is unknown"},
      {{"OB OB OB OB", fourPieces, fourPieces, fourPieces}, ""},
      {{"OB OB OB OB", fourPieces, fourPieces, fourPieces, "X"}, "too many cells"},
      {{arm + " N N OB", fourPieces, fourPieces, fourPieces, "X"}, "too many cells"},
      {{"OB OB OB OB", fourPieces, fourPieces, fourPieces, "Ba X_SC"}, ""},
      {{"OH", "X"}, "never refilled"},
      {{"OH X;NTO|1", "OH;NTI|1 X"}, "never refilled"},
      {{"N N", "OLB N"}, ""},
      {{"N X", "OLB N"}, "covers a cell that is not empty"},
      {{"N .", "OLB N"}, "covers a cell that is not empty"},
      {{arm + " N X"}, "covers a cell that is not empty"},
      {{"X X", "X_SLC X"}, ""},
      {{"X .", "X_SLC X"}, "cell without an item"},
      {{curtain(1004) + " X"}, ""},
      {{curtain(1004)}, "cell without an item"},
      {{curtain(1005) + " X"}, "curtain needs a colour"},
      {{"N N", R"(OBH@{"bottles":[]} N)"}, "1 to 6 bottles"},
      {{"N N", R"(OBH@{"bottles":[1001,1001,1001,1001,1001,1001,1001]} N)"}, "1 to 6 bottles"},
      {{"N N", R"(OBH@{"bottles":[1005]} N)"}, "rack needs a colour"},
      {{"N N", R"(OT@{"dynamites":[1001,0,0,0,0,0,0,1003]} N)"}, ""},
      {{"N N", R"(OT@{"dynamites":[0,0,0,0,0,0,0,0]} N)"}, "1 to 8 dynamites"},
      {{"N N", R"(OT@{"dynamites":[1001,1001,1001,1001,1001,1001,1001,1001,1001]} N)"}, "1 to 8 dynamites"},
      {{"N N", panel(R"("BottomLeft":2,"TopLeft":1,"BottomRight":2)")}, "four valid bulbs"},
      {{"N N", panel(R"("BottomLeft":0,"TopLeft":0,"BottomRight":0,"TopRight":0)")}, "four valid bulbs"},
      {{"X X;NTO|1", "X;NTI|1 X"}, ""},
      {{"X X;NTO|1"}, "one entrance and one exit"},
      {{"X;NTI|1 X"}, "one entrance and one exit"},
      {{"X;NTI|1 X;NTI|1 X;NTO|1"}, "one entrance and one exit"},
      {{"X X", "X;NTI|1 X;NTO|1"}, "above the exit"},
      {{"X;NTO|2 X;NTO|1", "X;NTI|1 X;NTI|2"}, "in a circle"},
      {{"Bi", "OB", "X"}, ""},
      {{"Bi", "OH"}, "no way down"},
      {{"Bi X;NTO|1", "X;NTI|1 X"}, "no way down"},
      {{"N N", "LB N", "X OH"}, "no way down"},
      {{"Bi X"}, "lowest cell"},
      {{"ORS ORS ORS"}, ""},
      {{"ORS ORS ORS ORS"}, "rocket spawners"},
      {{"ORS", "ORS", "ORS ORS"}, "rocket spawners"}};
  for (const auto& [rows, fault] : cases) {
    SCOPED_TRACE(testing::PrintToString(rows));
    ExpectOnly(Framed(rows), fault);
  }
}

TEST_F(LevelFaultsTest, BrokenMissionsAreNoticed) {
  // The board used below holds two OB, so 3_OB asks for one more than there are, and 1_OBH for an
  // item that is not there at all.
  const std::pair<const char*, const char*> cases[] = {{"2_OB,5_R,5_G,5_B", ""},
                                                       {"", "1 to 4 missions"},
                                                       {"2_OB,5_R,5_G,5_B,9_OI", "1 to 4 missions"},
                                                       {"1_BSP,5_R", "what a spawner makes"},
                                                       {"5_R,5_R", "two missions"},
                                                       {"3_OB", "does not match"},
                                                       {"5_P", "does not match"},
                                                       {"1_OBH", "does not match"},
                                                       {"0_OI", "start at 0"}};
  for (const auto& [missions, fault] : cases) {
    SCOPED_TRACE(missions);
    ExpectOnly(Framed({"OB OB OI BSP"}, missions), fault);
  }
}

TEST_F(LevelFaultsTest, BrokenRecordsAreNoticed) {
  using Member = std::optional<std::string> LevelJson::*;
  // A member pointer lets each row replace a single field. The board has 8 x 11 = 88 cells: 87/X
  // is one short, while !3/X,85/-1 fills it exactly and fails only for want of a link. A weight of
  // 0 does not count as a colour, and R_SC does not count towards a link.
  const std::tuple<Member, const char*, const char*> cases[] = {
      {&LevelJson::boardCellMetas, "87/X", "unreadable"},
      {&LevelJson::columnRules, "1,1", "unreadable"},
      {&LevelJson::defaultPieceWeights, "G:10,B:10,r:10", "unreadable"},
      {&LevelJson::defaultPieceWeights, "G:10,B:0,R:10", "three colours"},
      {&LevelJson::defaultPieceWeights, "G:10,B:10,R:10,OB:5", "not that of a piece"},
      {&LevelJson::excludedRandomsDict, "2/1001,1002,1003,1004", ""},
      {&LevelJson::excludedRandomsDict, "2/1001,1002,1003,1004,1005", "no colour left"},
      {&LevelJson::excludedRandomsDict, "7/1001", "unknown random group"},
      {&LevelJson::boardCellMetas, "!3/X,85/-1", "without a link"},
      {&LevelJson::boardCellMetas, "!2/R,R_SC,85/-1", "without a link"}};
  Engine::Random().Seed(7);
  for (const auto& [member, text, fault] : cases) {
    SCOPED_TRACE(text);
    LevelJson level = Framed({"XA XA"});
    level.*member = text;
    ExpectOnly(level, fault);
  }
  ExpectOnly(LevelFromRows({"R R R"}, "10_R", "G:10,B:10,R:10"), "8 x 11");
  for (const int moves : {12, 41}) {
    LevelJson level = Framed({"X"});
    level.maxMoveCount = moves;
    ExpectOnly(level, "13 to 40");
  }
}

TEST_F(LevelFaultsTest, BrokenHelpAfterLossesIsNoticed) {
  constexpr const char* column = "G:10/B:10/R:5|G:10/B:10/R:5/RV:1";
  // The rule for hard levels works both ways: N fails for having the help, and H fails when its
  // weights are empty though the column still has a part after the bar. The last four cases drop
  // RH, drop R, add P, or leave out the column's second part.
  const std::tuple<const char*, const char*, const char*, const char*> cases[] = {
      {"VH", "3/G:10,B:10,R:10,RH:1,Bo:1", column, ""},
      {"H", "", column, "hard levels alone"},
      {"N", "3/G:10,B:10,R:10,RH:1", column, "hard levels alone"},
      {"H", "2/G:10,B:10,R:10,RH:1", column, "after three losses"},
      {"H", "3/G:10,B:10,R:10", column, "special pieces"},
      {"H", "3/G:10,B:10,RH:1", column, "special pieces"},
      {"H", "3/G:10,B:10,R:10,P:1", column, "special pieces"},
      {"H", "3/G:10,B:10,R:10,RH:1", "G:10/B:10/R:5", "special pieces"}};
  for (const auto& [difficulty, weights, rule, fault] : cases) {
    SCOPED_TRACE(Format("{} {} {}", difficulty, weights, rule));
    LevelJson level = Framed({"X"});
    level.difficulty = difficulty;
    level.loseStreakPieceWeights = weights;
    // Seven plain rules complete the eight columns, as a record with too few rules is unreadable.
    level.columnRules = Format("{},1,1,1,1,1,1,1", rule);
    ExpectOnly(level, fault);
  }
}

TEST_F(LevelFaultsTest, BrokenConnectLevelsAreNoticed) {
  // With the three reds of the frame, the first row gives four reds and two blues, or three pairs;
  // five moves pass and four do not. Without its R, three reds remain and one has no partner.
  const std::tuple<const char*, const char*, int, const char*> cases[] = {{"R N B B", "4_R,2_B", 5, ""},
                                                                          {"R N B B", "4_R,2_B", 4, "spare"},
                                                                          {"N N B B", "3_R,2_B", 5, "no partner"},
                                                                          {"R N B N", "4_R,2_B", 5, "does not match"},
                                                                          {"R N B B", "4_R", 5, "no mission"}};
  for (const auto& [row, missions, moves, fault] : cases) {
    LevelJson level = Framed({row}, missions);
    level.difficulty = "CI";
    level.defaultPieceWeights.reset();
    level.maxMoveCount = moves;
    ExpectOnly(level, fault);
  }
}

}  // namespace
