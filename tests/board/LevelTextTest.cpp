/*
 * Turns the text of level records into levels and back, and checks what comes out. Well-formed
 * text goes through DeserializeLevelFromLevelJson, or for cells alone through
 * DeserializeBoardCellMeta, and is written again, so that the two directions are held against each
 * other. Faulty text meets one of three fates: reading the JSON fails, building the level throws
 * with a reason, or the faulty part is replaced by a default or dropped. Most rejections start
 * from the valid record of Small and spoil one field. The last test reads level files from a
 * folder, where a board may be a list of rows.
 */
#include "board/LevelTest.h"
#include "board/level/BonusLevel.h"
#include "engine/data/Json.h"
#include "guidance/tutorials/TutorialMetas.h"
#include "support/AssetFolder.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class LevelTextTest : public LevelTest {
 protected:
  // The items of the cells, column by column.
  static std::string Cells(const std::string& text, Vec2Int size) {
    // A cell is stored at column times height plus row, so the result is in column order whichever
    // way the text ran. In a board of 2 x 2, "!2/G,X,-1" puts G at (0,0) and (1,0), which are
    // places 0 and 2, then X at place 1 and -1 at place 3: "G X G -1 ".
    std::vector<std::string> tokens(static_cast<std::size_t>(size.x * size.y));
    for (const auto& cell : LevelJson::DeserializeBoardCellMeta(text, size))
      tokens[static_cast<std::size_t>(cell->location.x * size.y + cell->location.y)] =
          LevelJson::GenerateMetaString(*cell);
    std::string all;
    // An empty token becomes "-", which keeps an empty cell apart from the "-1" of a cell that is
    // written so. The blank follows the last token too, so the expected strings end in one.
    for (const std::string& token : tokens) all += (token.empty() ? "-" : token) + " ";
    return all;
  }

  // Gives the message of the exception, or an empty string if the record is accepted. A test that
  // looks for a reason therefore also fails when nothing was thrown.
  static std::string WhyRefused(const LevelJson& json) {
    try {
      LevelJson::DeserializeLevelFromLevelJson(json);
      return "";
    } catch (const std::exception& error) {
      return error.what();
    }
  }
};

TEST_F(LevelTextTest, Cells) {
  struct Case {
    const char* Text;
    Vec2Int Size;
    const char* Cells;
  };
  // The writer has one preferred form, so text may come back changed. The number 1001 returns as
  // the code G while 3003 stays a number, a default health or a "ceH" of 0 is left out, and the
  // light panel key "3" becomes "TopRight". A curtain is the opposite: given only its width, it is
  // written with all its fields. Commas inside the braces must not split a cell.
  for (
      const Case& c : std::vector<Case>{
          {"2/G,X,-1", {2, 2}, "G G X -1 "},                   // column by column
          {"!2/G,X,-1", {2, 2}, "G X G -1 "},                  // row by row
          {"3/,g", {2, 2}, "- - - - "},                        // empty cells; a code in the wrong case is one too
          {"0/G,-5/G,R", {1, 1}, "R "},                        // runs of length zero
          {"1001,3003,OB%3,Pr%9", {2, 2}, "G 3003 OB Pr%9 "},  // the default health is not written
          {"OB%2_SBu|SC%2", {1, 1}, "OB%2_SBu|SC%2 "},
          {"G%0,OB%-1_SC%0,Pr%2147483647", {1, 3}, "G OB_SC Pr%1000 "},  // a health outside its range
          {"OCa@{\"pieceType\":1009,\"ceH\":0}%1", {1, 1}, "OCa@{\"pieceType\":1009}%1 "},
          {"OCa@{\"pieceType\":1018,\"ceH\":1}", {1, 1}, "OCa@{\"pieceType\":1018,\"ceH\":1} "},
          {R"(OLP@{"LightPanelInfoDictionary":{"3":1}})",
           {1, 1},
           R"(OLP@{"LightPanelInfoDictionary":{"TopRight":1}} )"},
          {R"(X_Scu%2@{"width":3},G@{"width":3})",
           {1, 2},
           R"(X_Scu%2@{"width":3,"height":2,"missionTargetId":1004,"missionTargetCount":20,"missionTargetPriority":0,"ShieldType":2005} G )"},
          {"X;NTI|4,G#0.5|-0.25", {1, 2}, "X;NTI|4 G#0.5|-0.25 "},
          {"G%1%2#1#2", {1, 1}, "G "}}) {  // text after a second mark of the same kind is ignored
    EXPECT_EQ(Cells(c.Text, c.Size), c.Cells) << c.Text;
  }
}

// The texts are already in the writer's preferred form, so comparing whole strings also checks the
// order of the fields and that absent ones stay absent.
TEST_F(LevelTextTest, ReadingAndWritingRoundTrips) {
  for (
      const char* text :
      {R"({"i":"A","d":"N","s":"2,2","mo":20,"mi":"9_R,2_OB","dW":"G:10,Y:5:1","me":"!2/G,X,-1","cR":"1,1"})",
       R"({"i":"B","d":"VH","s":"2,1","mo":9,"mi":"","dW":"","lSW":"3/G:10,B:10","me":"OT@{\"dynamites\":[1004,0]},OBH@{\"bottles\":[1001,1005]}","ex":"G,R:2_","cR":"G:5/B:5:1|R:1,N:0"})",
       R"({"i":"C","d":"B","s":"1,3","mo":9,"mi":"0_CP","dW":"CP:1","me":"ORB@{\"length\":2,\"direction\":2},2/OSo@{\"soilGroupId\":7}","cR":"1","tR":"1","nB":"1-2,6-2","eR":"2/1001,1002_3/1005","fbm":[{"pt":1009,"lc":{"x":3,"y":4}}],"fwm":[{"pt":1006,"lc":{"x":0,"y":0}}]})",
       R"({"i":"D","d":"CI","s":"1,2","mo":9,"mi":"2_R","dW":"","me":"OLP@{\"LightPanelInfoDictionary\":{\"BottomLeft\":2,\"TopRight\":1}},X_Scu@{\"width\":4,\"height\":2,\"missionTargetId\":1001,\"missionTargetCount\":9,\"missionTargetPriority\":1,\"ShieldType\":2005}","cR":"1","t":[{"$type":"PropellerTM","useDynamicCellPosition":true,"cellPosition":{"x":1,"y":2},"propellerTargetCellPosition":{"x":-1,"y":-1}},{"$type":"TargetPanelTM","ctK":"Key"}]})"}) {
    LevelJson json;
    std::string error;
    ASSERT_TRUE(Engine::ReadJson(text, json, error)) << error;
    const auto level = LevelJson::DeserializeLevelFromLevelJson(json);
    // The writer is told the direction, so it is taken from the leading mark. Reading the first
    // character is possible because each text here has a cell list that is not empty.
    const auto direction = (*json.boardCellMetas)[0] == '!' ? BoardCellCompressDirection::Horizontal
                                                            : BoardCellCompressDirection::Vertical;
    EXPECT_EQ(Engine::WriteJson(LevelJson::SerializeLevelToLevelJson(*level, direction)), text);
  }
}

TEST_F(LevelTextTest, ARejectedLevelGivesTheReason) {
  struct Case {
    // The field to spoil, as a pointer to a member. A Text without a value stands for a field that
    // is missing from the record.
    std::optional<std::string> LevelJson::*Member;
    std::optional<std::string> Text;
    const char* Reason;
  };
  // The runs of the third cell list add up to 2147483647 + 2147483647 + 6 = 4294967300. A 32-bit
  // sum would wrap to 4, exactly the cells of a 2 x 2 board, so the count must be wider than that.
  // The curtains show the defaults as well: with only the width given the height is 2, and with
  // only the height given the width is 4.
  for (const Case& c :
       std::vector<Case>{{&LevelJson::boardSize, {}, "\"s\" is missing"},
                         {&LevelJson::boardSize, "2;2", "no pair"},
                         {&LevelJson::boardSize, "2,0", "2 x 0"},
                         {&LevelJson::boardSize, "21,2", "21 x 2"},
                         {&LevelJson::boardCellMetas, "", "\"me\" is missing"},
                         {&LevelJson::boardCellMetas, "999999999/G", "999999999 are there"},
                         {&LevelJson::boardCellMetas, "2147483647/G,2147483647/G,6/G", "4294967300 are there"},
                         {&LevelJson::boardCellMetas, "3/G", "3 are there"},
                         {&LevelJson::boardCellMetas, "x/G,3/G", "length of a run"},
                         {&LevelJson::boardCellMetas, "G%a,3/G", "health"},
                         {&LevelJson::boardCellMetas, "G;Q,3/G", "teleport"},
                         {&LevelJson::boardCellMetas, "G#a|1,3/G", "offset"},
                         {&LevelJson::boardCellMetas, "G_OB,3/G", "nothing is known of the shield"},
                         {&LevelJson::boardCellMetas, "G_q%1,3/G", "shield"},
                         {&LevelJson::boardCellMetas, "OSo@{\"soilGroupId\":[]},3/G", "soilGroupId"},
                         {&LevelJson::boardCellMetas, "G_Scu@{\"width\":2000000000},3/G", "curtain of 2000000000 x 2"},
                         {&LevelJson::boardCellMetas, "G_Scu@{\"height\":0},3/G", "curtain of 4 x 0"},
                         {&LevelJson::missions, "9", "lacks its item"},
                         {&LevelJson::missions, "x_R", "count of a mission"},
                         {&LevelJson::missions, "9_5900", "5900"},
                         {&LevelJson::defaultPieceWeights, "g:10", "unknown code"},
                         {&LevelJson::defaultPieceWeights, "G:-1", "a weight is -1"},
                         {&LevelJson::defaultPieceWeights, "G:2147483647,R:1", "too large"},
                         {&LevelJson::loseStreakPieceWeights, "3", "losing streak"},
                         {&LevelJson::columnRules, {}, "\"cR\" is missing"},
                         {&LevelJson::columnRules, "1", "1 are there"},
                         {&LevelJson::columnRules, "G,1", "lacks its weight"},
                         {&LevelJson::nonBoosterAndWinStreakPlaceableCells, "3", "lacks its row"},
                         {&LevelJson::excludedRandomsDict, "2", "lacks its colours"},
                         {&LevelJson::excludedRandomsDict, "2/1_2/3", "twice"}}) {
    LevelJson json = Small();
    json.*c.Member = c.Text;
    EXPECT_THAT(WhyRefused(json), HasSubstr(c.Reason)) << c.Text.value_or("-");
    // The message must also carry the id of the level, to lead from the error to the record.
    EXPECT_THAT(WhyRefused(json), HasSubstr("T1"));
  }
}

// These fail one step earlier than the rejected levels: the JSON itself has a wrong type or an
// unknown "$type". ReadJson reports that by returning false, so nothing is caught here.
TEST_F(LevelTextTest, MalformedRecordsAreRejected) {
  for (const char* text : {R"({"i":null})", R"({"i":3})", R"({"mo":"many"})", R"({"t":[{"$type":"Other"}]})",
                           R"({"t":[{"cL":[]}]})", R"({"fbm":{}})"}) {
    LevelJson json;
    std::string error;
    EXPECT_FALSE(Engine::ReadJson(text, json, error)) << text;
  }
}

// One record holds many faults at once, so each must be absorbed without spoiling the parts after
// it.
TEST_F(LevelTextTest, LenientPartsNeverFail) {
  LevelJson json = Small("3/G,what");
  json.difficulty = "hard";
  json.maxMoveCount = 2147483647;
  json.missions = "9_what,3_g";
  json.defaultPieceWeights = "G,R:5";
  json.extraPieces = "G,R:2_what,B:x";
  json.columnRules = ",G:5|what/R:3//";
  json.nonBoosterAndWinStreakPlaceableCells = "a,1-b,1-0";
  json.excludedRandomsDict = "A/1001_2/1001,x";
  json.canReverseLinkOnTutorial = "true";
  const Ref<Level> level = Play(json);
  EXPECT_EQ(level->difficulty, LevelDifficulty::N);
  // A number of moves above the limit is lowered to it and does not refuse the level.
  EXPECT_EQ(level->maxMoveCount, Level::MostMoves);
  EXPECT_EQ(level->missions[0]->metaId, 0);
  EXPECT_EQ(level->defaultPieceWeights.size(), 1u);
  ASSERT_EQ(level->extraPiecesList.size(), 2u);
  // Columns are split at "_" and pieces at ",", with the health after ":". The first column keeps
  // G and R, the second only one of its two entries, with health 0.
  EXPECT_EQ(level->extraPiecesList[0][1].Health, 2);
  EXPECT_EQ(level->extraPiecesList[1].size(), 1u);
  EXPECT_EQ(level->extraPiecesList[1][0].Health, 0);
  EXPECT_FALSE(level->columnRules[0].useDefault);
  EXPECT_EQ(level->columnRules[1].loseStreakPieceWeights.size(), 3u);  // two of them nothing
  // Of "a,1-b,1-0" only the last names both a column and a row as numbers.
  EXPECT_THAT(level->nonBoosterAndWinStreakPlaceableCellLocations, ElementsAre(Vec2Int{1, 0}));
  // An unreadable colour stays in the list as 0, unlike the unreadable cells above, which are
  // dropped.
  EXPECT_THAT(level->excludedRandomsDict.at(2).values, ElementsAre(1001, 0));
  EXPECT_FALSE(level->canReverseLinkOnTutorial);
}

// The list needs an entry for each column. "G,R:2" has no "_" and so describes one column, while
// the board has two; the whole list is then left out.
TEST_F(LevelTextTest, ScriptedPiecesForASingleColumnAreIgnored) {
  LevelJson json = Small();
  json.extraPieces = "G,R:2";
  EXPECT_TRUE(Play(json)->extraPiecesList.empty());
}

TEST(LevelInfosTest, ALevelFileCanListItsBoardAsRows) {
  const Engine::Loop loop;
  const AssetFolder assets;
  assets.Write("Some/A.json", R"({"i": "A", "s": "2,2", "me": [".  OCa@{\"pieceType\":1009,\"ceH\":1}", "X  R"]})");
  assets.Write("Some/B.json", R"({"i": "B", "me": "4/X"})");
  std::string error;
  const auto infos = Engine::AssetOf<LevelInfos>::Read("Some", error);
  // The rows are drawn from the top, but row 0 is the bottom one, so the last string comes first
  // in the text. The leading "!" marks it as row by row, and "." becomes -1.
  EXPECT_EQ(infos->Find("A")->boardCellMetas, "!X,R,-1,OCa@{\"pieceType\":1009,\"ceH\":1}");
  EXPECT_EQ(infos->Find("B")->boardCellMetas, "4/X");
}

}  // namespace
