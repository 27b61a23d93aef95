/*
 * Lays out items by their codes on a board, starts it as a level and compares a picture of the
 * window with the one of the given name. The tests differ only in their rows and missions, and all
 * of them go through ExpectBoardLooksLike. The board has to come to rest before the picture is
 * taken.
 */
#include "app/game/GameManager.h"
#include "engine/base/Format.h"
#include "engine/base/Random.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/Window.h"
#include "foundation/signals/GameFlowSignals.h"
#include "meta/scenes/MetaSceneManager.h"
#include "support/LevelRows.h"
#include "support/PictureTest.h"
#include "support/PlayTest.h"

namespace {

// Samplers that show every kind of item at each of its healths.
class ItemPicturesTest : public PlayTest {
 protected:
  void ExpectBoardLooksLike(const std::string& name, const std::vector<std::string>& rows,
                            const std::string& missions) {
    Engine::Drawing::Current().drawsOnlyWhenNeeded = true;
    Object::New("scenes").Add<MetaSceneManager>();
    // Random visuals would differ from run to run and spoil the comparison; a fixed seed repeats
    // them.
    Engine::VisualRandom().Seed(1);
    Start(LevelFromRows(rows, missions));
    // The test does not come through the menu, so it announces the change to gameplay itself.
    Signals::Get<GameStateChanged>().Dispatch(GameState::Menu, GameState::Gameplay);
    ASSERT_TRUE(Wait());
    World->Run(1);  // special pieces grow in
    ExpectLooksLike(name, Engine::Drawing::Current().Shoot());
  }

  // As a member, the window exists before a test body runs and lasts until the fixture is
  // destroyed.
  Engine::Window Window{"Knotwell", {540, 960}, true};
};

// clang-format off
TEST_F(ItemPicturesTest, PiecesAndShields) {
  // In a code, % is followed by a health, _ adds a shield and @ introduces the extra data of the
  // item as JSON.
  ExpectBoardLooksLike("items-pieces",
                       {"N N Bi Pr RV RH Bo RB CP",
                        "LB N CBG CBY CBB CBR CBP CBC C",
                        "Ba BG BY BB BR BP SB SB%1 CPU",
                        "LBu LBG LBY LBB LBR LBP EP EP%1 BSP",
                        "LBu%1 LBG%1 LBY%1 LBB%1 LBR%1 LBP%1 SP SP%2 SP%1",
                        "OSP PBG PBY PBB PBR PBP G_SBu G_SG G_SG%1",
                        "G G G Y B R P Y_SC Y_SC%2",
                        "G G G G G G G G Y_SC%1",
                        R"(G_SLC G G_SLC%2 G G_SLC%1 G G_Scu@{"width":2,"height":2} G G)"},
                       "1_C");
}

TEST_F(ItemPicturesTest, SmallObstacles) {
  // Neighbouring literals without a comma join into one row. The space at the end of the first OCa
  // literal keeps its last code apart from the next one.
  ExpectBoardLooksLike(
      "items-obstacles",
      {"OB OB%2 OB%1 OS OS%2 OS%1 OH ODCT 3003",
       "OCBG OCBY OCBB OCBR OCBP OCM OCM%2 OCM%1 OI",
       "OCBG%1 OCBY%1 OCBB%1 OCBR%1 OCBP%1 OPS OPS%2 OPS%1 OI",
       R"(OCa@{"pieceType":1004} OCa@{"pieceType":1009}%1 OCa@{"pieceType":3001} OCa@{"pieceType":1015}%1 )"
       R"(OCa@{"pieceType":1028}%1 ORS ORS%2 ORS%1 OCa)",
       R"(ORB@{"length":3,"direction":0} N N N N N ORB@{"length":2,"direction":1} ORB@{"length":3,"direction":3} N)",
       "OSo OSo OSo G OSo%2 OSo%2 G N N",
       "OSo G OSo G OSo%2 OSo%2 G N N",
       R"(OSo OSo OSo G G G OSo%1 N ORB@{"length":3,"direction":2})"},
      "5_OH,5_ODCT,1_OI");
}

TEST_F(ItemPicturesTest, LargeObstacles) {
  // The pattern leaves its brace open, and this closes it after the colours. These run from 1001
  // to 1005 and start again: a count of 6 ends in 1005,1001. The code after the rack fills its
  // second column, so five racks make a row of ten.
  const auto rack = [](const char* pattern, int count) {
    std::string colors = "1001";
    for (int i = 1; i < count; ++i) colors += Format(",{}", 1001 + i % 5);
    return std::string(pattern) + "[" + colors + "]} N ";
  };
  const auto bottles = [&](int count) { return rack(R"(OBH@{"bottles":)", count); };
  const auto dynamites = [&](int count) { return rack(R"(OT@{"dynamites":)", count); };
  // A large item reaches up from the cell that names it, so each row of them needs a row above
  // that leaves those cells to it.
  const std::string upper = "N N N N N N N N N N";
  ExpectBoardLooksLike(
      "items-large",
      {upper, "OLB N OLB%3 N OLB%2 N OLB%1 N OLP N",
       upper, R"(OV N OV%3 N OV%2 N OV%1 N OLP@{"LightPanelInfoDictionary":{"TopLeft":2,"BottomRight":1}} N)",
       upper, bottles(6) + bottles(5) + bottles(4) + bottles(3) + bottles(2),
       upper, bottles(1) + dynamites(8) + dynamites(7) + dynamites(6) + dynamites(5),
       "N N N N N N N N G G", dynamites(4) + dynamites(3) + dynamites(2) + dynamites(1) + "G G"},
      "1_C");
}
// clang-format on

}  // namespace
