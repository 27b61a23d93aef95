/*
 * Checks the three powers a player can aim at a cell, and the gifts that a win streak puts on the
 * board. A power is first selected and then used on a target; the tests compare the stock before
 * and after, the recorded hits with their times, and the flag that a power was used. The gift
 * tests play the animation to its end and read the gifts from the top row as a sorted string.
 */
#include "SpecialsTest.h"
#include "board/items/DamageType.h"
#include "board/level/Level.h"
#include "board/play/SuperPowerSelection.h"
#include "board/specials/win_streak/WinStreakAnimationManager.h"
#include "engine/assets/Templates.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/constants/ConstantsManager.h"
#include "player/GlobalSaveData.h"
#include "player/SuperPowerSaveData.h"
#include "support/LevelRows.h"

using testing::ElementsAre;

namespace {

class SpecialsSuperPowerTest : public SpecialsTest {
 protected:
  SpecialsSuperPowerTest() {
    // The constants have to exist before a board is built. Each power then gets a stock of three,
    // so that selecting one is not refused for want of supply.
    Object::New("constants").Add<ConstantsManager>();
    for (int type = 0; type < 3; ++type)
      SuperPowerSaveData::IncreaseSuperPowerCount(static_cast<SuperPowerType>(type), 3, DiffInfo(), false);
  }

  // Returns how many it cost.
  int Use(SuperPowerType type, Vec2Int target, bool isInTutorial = false) {
    // The stock is compared, not checked against a number, since several tests and loops draw on
    // it. Selecting must leave it unchanged; the cost falls due on use.
    const int before = SuperPowerSaveData::GetSuperPowerCount(type);
    EXPECT_TRUE(Board().SuperPowers.SuperPowerSelected(type));
    EXPECT_EQ(SuperPowerSaveData::GetSuperPowerCount(type), before);
    // Restarts the clock at the use, so the hit times are measured from here and not from an
    // earlier tap.
    StartClock();
    Board().SuperPowers.UseSuperPowerWithSelectedSuperPower(target, isInTutorial);
    while (Board().BoardState == BoardState::Shifting && SinceTap() < 10) World->Step(0.004f);
    ExpectCleanBoard();
    return before - SuperPowerSaveData::GetSuperPowerCount(type);
  }
};

// An obstacle may leave by itself while a power is aimed.
TEST_F(SpecialsSuperPowerTest, APostponedShiftDoesNotMoveThePiecesThatAPowerHolds) {
  Build({"GG", "YG", "XG"});
  ASSERT_TRUE(Board().SuperPowers.SuperPowerSelected(SuperPowerType::ColumnBreaker));
  // Leaves a gap under the yellow piece while the power is already aimed; the shift requested next
  // would normally let the column drop into it.
  Remove(0, 0);
  Board().Shift();
  Board().SuperPowers.UseSuperPowerWithSelectedSuperPower({0, 1}, false);
  // Stops before the first hit of this power, which comes at about 0.616, so the rows show whether
  // the column stayed in place.
  World->Run(0.5);
  EXPECT_THAT(Rows(), ElementsAre("GG", "YG", ".G"));
  ExpectCleanBoard();
}

TEST_F(SpecialsSuperPowerTest, EachPowerHitsItsCellsInOrderAndCostsOneButNoMove) {
  struct Case {
    SuperPowerType Power;
    DamageType Type;
    Cells Targets;
    std::vector<double> Times;
  };
  // The row advances by 0.1 per cell and the column by 0.075. A hole keeps its share of time: in
  // the row the hit due at 1.945 is missing and the next comes at 2.045; in the column 0.766 is
  // skipped and 0.841 follows.
  const Case cases[] = {
      {SuperPowerType::TileBreaker, DamageType::SuperPowerTileBreaker, {{1, 1}}, {0.75}},
      {SuperPowerType::RowBreaker, DamageType::SuperPowerRowBreaker, {{0, 1}, {1, 1}, {3, 1}}, {1.745, 1.845, 2.045}},
      {SuperPowerType::ColumnBreaker,
       DamageType::SuperPowerColumnBreaker,
       {{1, 0}, {1, 1}, {1, 3}},
       {0.616, 0.691, 0.841}}};
  for (const Case& c : cases) {
    const Level& level = Build({"GGGG", "G#GG", "GG#G", "GGGG"}, {PieceType::Green});
    EXPECT_EQ(Use(c.Power, {1, 1}), 1);
    // Compares the order in which the hits came, while HitsOf sorts them. It has to stop the test
    // on a mismatch, because the loop below indexes Times by the number of hits.
    ASSERT_EQ(Places(Hits), c.Targets);
    EXPECT_EQ(HitsOf(c.Type), c.Targets);
    for (std::size_t i = 0; i < Hits.size(); ++i) EXPECT_NEAR(Hits[i].Time, c.Times[i], 0.012);
    EXPECT_EQ(level.RemainingMoveCount(), level.maxMoveCount);
    EXPECT_TRUE(Board().IsSuperPowerUsed);
  }
}

TEST_F(SpecialsSuperPowerTest, NothingIsSpentOnAnInvalidTargetOrInATutorial) {
  for (const SuperPowerType type :
       {SuperPowerType::TileBreaker, SuperPowerType::RowBreaker, SuperPowerType::ColumnBreaker}) {
    Build({".#.#", "XXX#", "#XXX", "#GGG", "#GGG", "#GGG"}, {PieceType::Green});
    // Takes away the one box in column 0. Together with the empty top row this leaves nothing to
    // hit from {0, 5}, whether for the cell, the row or the column.
    Remove(0, 4);
    EXPECT_EQ(Use(type, {0, 5}), 0);
    EXPECT_FALSE(Board().IsSuperPowerUsed);
    // In a tutorial the power still does its work, as the hits show, but it is free.
    EXPECT_EQ(Use(type, {1, 0}, true), 0);
    EXPECT_FALSE(Hits.empty());
  }
}

// The upper lamps of the panel still shine.
TEST_F(SpecialsSuperPowerTest, ALampThatIsOutAcceptsNoPower) {
  const std::pair<Vec2Int, int> cases[] = {{{0, 0}, 0}, {{0, 1}, 1}};
  for (const SuperPowerType type : {SuperPowerType::TileBreaker, SuperPowerType::RowBreaker})
    for (const auto& [lamp, cost] : cases) {
      // The lamp at {0, 0} is out and the one above it is lit, so the first target costs nothing
      // and the second costs one.
      Build(LevelJson::DeserializeLevelFromLevelJson(
          LevelFromRows({"N N", R"(OLP@{"LightPanelInfoDictionary":{"TopLeft":2,"TopRight":2}} N)"}, "1_OLP")));
      EXPECT_EQ(Use(type, lamp), cost);
    }
}

TEST_F(SpecialsSuperPowerTest, SelectionIsRefusedWhilePiecesFallOrAnotherPowerIsForced) {
  Build({"GGG", "GG."});
  SuperPowerSelection& selection = Board().SuperPowers;
  // Sets the upper right piece falling into the gap below it, and the selection is tried before it
  // lands.
  Board().Shift();
  EXPECT_FALSE(selection.SuperPowerSelected(SuperPowerType::TileBreaker));
  ASSERT_TRUE(Settle());
  selection.ForceOnlySuperPowerSelection(SuperPowerType::RowBreaker);
  // While a power is forced, links are blocked until that very power is selected; choosing another
  // neither works nor lifts the block.
  EXPECT_FALSE(Board().Input.CanUserMakeLink(true));
  EXPECT_FALSE(selection.SuperPowerSelected(SuperPowerType::TileBreaker));
  EXPECT_TRUE(selection.SuperPowerSelected(SuperPowerType::RowBreaker));
  EXPECT_TRUE(Board().Input.CanUserMakeLink(true));
}

class WinStreakGiftTest : public SpecialsTest {
 protected:
  WinStreakGiftTest() {
    Object::New("constants").Add<ConstantsManager>();
    Engine::Templates::Find("board/parts/WinStreakGifts")->Copy();
  }

  // The special pieces on the board afterwards, sorted, with both rockets as "v".
  std::string PlaceGifts() {
    // Counts the calls because the completion must come exactly once, also when no gift is placed.
    int completions = 0;
    WinStreakAnimationManager::Instance()->Play({this, [&completions] { ++completions; }});
    World->RunUntil([] { return false; }, 4);
    EXPECT_EQ(completions, 1);
    std::string gifts = Rows()[0];
    // Ordinary pieces and boxes have upper-case letters, so the gifts remain. Both rockets become
    // "v" because either may be placed, and sorting removes the influence of the chosen cells; "*"
    // sorts before the letters.
    std::erase_if(gifts, [](char letter) { return std::isupper(letter); });
    std::replace(gifts.begin(), gifts.end(), 'h', 'v');
    std::sort(gifts.begin(), gifts.end());
    return gifts;
  }
};

TEST_F(WinStreakGiftTest, TheStreakAndTheRemoteListsChooseTheGifts) {
  // The gifts add up with the streak: a rocket at 1, a bomb at 2, and from 3 on a third one, which
  // a streak of 7 does not extend.
  for (const auto& [streak, gifts] : {std::pair(1, "v"), {2, "bv"}, {7, "*bv"}}) {
    GlobalSaveData::_boosterWinStreakCount = streak;
    Build({"GGGGGGG"});
    EXPECT_EQ(PlaceGifts(), gifts);
  }
  using List = std::vector<int>;
  // The streak is still 7, so the lists apply. Type 9 gives nothing, and type 3 without a count is
  // dropped in the third case. In the last, 4 + 4 gifts are asked for but five are placed, four of
  // the first type and one of the second, although seven cells are free.
  const std::tuple<List, List, const char*> lists[] = {
      {{}, {}, ""}, {{9}, {2}, ""}, {{1, 3}, {2}, "pp"}, {{3, 1}, {4, 4}, "bbbbp"}};
  for (const auto& [types, counts, gifts] : lists) {
    RemoteConfigs::WinStreak3RewardTypes = types;
    RemoteConfigs::WinStreak3RewardCounts = counts;
    Build({"GGGGGGG"});
    EXPECT_EQ(PlaceGifts(), gifts);
  }
}

TEST_F(WinStreakGiftTest, WithTooFewCellsTheGiftsArePostponedAndThenTheLastOnesAreKept) {
  GlobalSaveData::_boosterWinStreakCount = 3;
  // Three gifts do not fit into two cells, so the first attempt places none. The second keeps the
  // last two, the bomb and "*", and drops the rocket. Without a free cell nothing is placed, but
  // the delay still ends.
  for (const auto& [row, gifts] : {std::pair("GXG", "*b"), {"XXX", ""}}) {
    Build({row});
    EXPECT_EQ(PlaceGifts(), "");
    EXPECT_TRUE(Board().Boosters.AreAnyDelayed());
    EXPECT_EQ(PlaceGifts(), gifts);
    EXPECT_FALSE(Board().Boosters.AreAnyDelayed());
  }
}

}  // namespace
