/*
 * Plays colour blasters on boards written as text rows, top row first, and checks which colour
 * they choose, which cells they hit and when. A typical test builds a board, taps a blaster, lets
 * everything settle and compares the recorded hits with cells it gathered beforehand. Beam and end
 * signals are stored as times since the tap, so a whole run can be held against one schedule. Two
 * tests skip the run and ask the targeting helpers directly.
 */
#include "SpecialsTest.h"
#include "board/grid/BoardScans.h"
#include "board/level/LevelManager.h"
#include "board/level/LevelMission.h"
#include "board/specials/ColorBlasterController.h"
#include "board/specials/ColorBlasterUtils.h"
#include "events/boosts/DoubleColorBlasterEventManager.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/signals/SpecialPieceSignals.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class SpecialsBlasterTest : public SpecialsTest {
 protected:
  SpecialsBlasterTest() {
    Signals::Get<ColorBlasterHitCountIncreased>().AddListener(this, [this](int, int, bool isFirst, Vec3) {
      Beams.push_back(SinceTap());
      FirstBeams += isFirst;
    });
    Signals::Get<ColorBlasterActionFinished>().AddListener(this, [this](int) { Ends.push_back(SinceTap()); });
  }

  // Reads the live board, so it must be called after Build and before the tap, while the targets
  // are still there.
  static Cells CellsOf(std::initializer_list<PieceType> colors) {
    Cells cells;
    for (int x = 0; x < BoardUtils::GetColumnCount(); ++x)
      for (int y = 0; y < BoardUtils::GetRowCount(); ++y)
        if (At(x, y).Piece() && std::count(colors.begin(), colors.end(), PieceAt(x, y).GetPieceType()))
          cells.emplace_back(x, y);
    return cells;
  }
  static void MakeRedBlaster(int x, int y) {
    RemoteConfigs::RainbowBlasterIsActive = false;  // or all blasters are rainbows
    PieceAt(x, y).ChangePieceType(PieceType::ColorBlasterRed, false, true);
  }
  // Direct hits only. Damage to neighbours has its own type, NearbyRed, and is left out here.
  Cells Blasted() const { return HitsOf(DamageType::SpecialPieceColorBlaster); }

  // Nothing empties these when another board is built, so their sizes and indexes count from the
  // first run of a test.
  std::vector<double> Beams, Ends;
  int FirstBeams = 0;
};

TEST_F(SpecialsBlasterTest, BeamsSpeedUpAndAllTargetsAreHitTogether) {
  // Ninety reds give 89 gaps between beams. The delay reaches its floor at the 80th, where 0.15 *
  // 0.98^80 is just under 0.03, so the last ten gaps test the floor itself.
  std::vector<std::string> rows(10, "RRRRRRRRRR");  // enough to reach the shortest delay
  rows.back() = "GY*BPGYBPG";
  Build(rows, {PieceType::Purple});
  const Cells reds = CellsOf({PieceType::Red});
  const int lastId = Level::DamageID;
  Tap(2, 0);
  EXPECT_TRUE(Board().ShouldWaitStabilizationAfterSpecialPieceAction);
  EXPECT_THAT(ColorBlasterController::CurrentlyUsedPieceTypes, ElementsAre(PieceType::Red));
  // Frames of 2 ms keep rounding to whole frames well below the smallest delay, which is 30 ms.
  constexpr float step = 0.002f;
  while (Hits.empty() && SinceTap() < 20) World->Step(step);
  ASSERT_TRUE(Settle());

  ASSERT_EQ(Beams.size(), reds.size());
  EXPECT_EQ(FirstBeams, 1);
  EXPECT_NEAR(Beams[0], 1.15, 2 * step);
  double delay = 0.15;
  for (std::size_t i = 1; i < Beams.size(); ++i) {
    // The shortening comes before the first gap: 0.147, then 0.144, then 0.141, down to 0.03.
    delay = std::max(delay * 0.98, 0.03);
    EXPECT_NEAR(Beams[i] - Beams[i - 1], delay + step / 2, step) << i;
  }
  EXPECT_EQ(Blasted(), reds);
  // The whole run uses one damage id, the first one handed out after the tap.
  EXPECT_EQ(HitsUnder(lastId + 1), reds);
  for (const Hit& hit : Hits) EXPECT_NEAR(hit.Time, Beams.back() + 0.5, 2 * step);
  ASSERT_EQ(Ends.size(), 1u);
  EXPECT_NEAR(Ends[0], Hits[0].Time, 3 * step);
  EXPECT_THAT(ColorBlasterController::CurrentlyUsedPieceTypes, IsEmpty());
}

// Each row isolates one rule of the score. One blue beside a box beats two greens, and missions of
// 10 and 10 for purple beat one of 15 for green. In the tie, green stands first in the row and red
// still wins, so position does not decide.
TEST_F(SpecialsBlasterTest, RainbowChoosesTheColourWithTheHighestScore) {
  using enum PieceType;
  const struct {
    const char* What;
    std::string Row;
    std::vector<std::pair<PieceType, int>> Missions;
    std::vector<PieceType> InUse;
    PieceType Color;
  } cases[] = {
      {"the most", "RGGB", {}, {}, Green},
      {"of equals the earlier", "PGBRGR", {}, {}, Red},
      {"beside a box", "GGRBX", {}, {}, Blue},
      {"a mission's", "GGGP", {{Purple, 20}}, {}, Purple},
      {"two missions add up", "GP", {{Purple, 10}, {Green, 15}, {Purple, 10}}, {}, Purple},
      {"not a mission's that is not there", "GGR", {{Purple, 20}}, {}, Green},
      {"not one in use", "GGR", {}, {Green}, Red},
      {"one in use when there is no other", "GG", {}, {Green}, Green},
      {"none", "X", {}, {}, None},
  };
  for (const auto& test : cases) {
    SCOPED_TRACE(test.What);
    const auto level = MakeLevel({test.Row});
    for (const auto& [color, count] : test.Missions)
      level->missions.push_back(std::make_shared<LevelMission>(count, static_cast<int>(color)));
    Build(level);
    std::vector<PieceType> inUse = test.InUse;
    EXPECT_EQ(ColorBlasterUtils::FindMostValuablePiece(-1, inUse), test.Color);
    // The choice is appended to the list in every case, even if it is None or a colour that the
    // list already holds.
    EXPECT_EQ(inUse.size(), test.InUse.size() + 1);
    EXPECT_EQ(inUse.back(), test.Color);
  }
}

TEST_F(SpecialsBlasterTest, StationaryPiecesAreTargetedFirstAndHiddenOrTargetedOnesNever) {
  Build({"RRRRR"});
  At(0, 0).AddShieldToBoardCell(ShieldType::Cloud, {}, false);
  PieceAt(1, 0).UpdatePieceState(PieceState::Moving);
  PieceAt(2, 0).UpdatePieceState(PieceState::Exploding);
  EXPECT_EQ(ColorBlasterUtils::GetAffectedBoardCellCount(PieceType::Red, -1, false), 3);
  Cells order;
  while (BoardCell* cell = ColorBlasterUtils::GetAffectedBoardCell(PieceType::Red, -1, true)) {
    order.push_back(cell->Location());
    // The mark is what makes the next call move on to another cell. Without it the loop would not
    // run out of targets.
    cell->SetIsTargetedFromColorBlaster(true);
  }
  EXPECT_EQ(order, (Cells{{3, 0}, {4, 0}, {1, 0}}));
}

// There are four reds and three greens. The second tap comes long before the first beam, which is
// due at 1.15 s, so red must already count as in use from the first tap on.
TEST_F(SpecialsBlasterTest, TwoRainbowsAtATimeTakeTwoColours) {
  Build({"RGRGR", "*RYG*"}, {PieceType::Purple});
  const Cells reds = CellsOf({PieceType::Red}), greens = CellsOf({PieceType::Green});
  const int lastId = Level::DamageID;
  Tap(0, 0);
  World->Run(0.2);
  TapToo(4, 0);
  ASSERT_TRUE(Settle());
  EXPECT_EQ(HitsUnder(lastId + 1), reds);
  EXPECT_EQ(HitsUnder(lastId + 2), greens);
  EXPECT_EQ(Ends.size(), 2u);
  EXPECT_THAT(ColorBlasterController::CurrentlyUsedPieceTypes, IsEmpty());
}

// The setting governs only the damage around the blaster itself: with it off, the box beside the
// red target still breaks. The box at x = 5 touches neither and must stay whole.
TEST_F(SpecialsBlasterTest, DamagesTheNeighboursOfItsTargetsAndOfItself) {
  const struct {
    const char* What;
    std::string Row;  // the second is a red blaster
    bool HasSideDamage;
    Cells Broken;
  } cases[] = {
      {"both", "X*GRXX", true, {{0, 0}, {4, 0}}},
      {"switched off", "X*GRXX", false, {{4, 0}}},
      {"without a target", "X*GGXX", true, {{0, 0}}},
      {"neither", "X*GGXX", false, {}},
  };
  for (const auto& test : cases) {
    SCOPED_TRACE(test.What);
    RemoteConfigs::ColorBlasterBasicSideDamage = test.HasSideDamage;
    Build({test.Row}, {PieceType::Purple});
    // With a health of 1, a single hit is enough to break a box.
    for (const int x : {0, 4, 5}) At(x, 0).Cell->CurrentHealth = 1;
    MakeRedBlaster(1, 0);
    Tap(1, 0);
    ASSERT_TRUE(Settle());
    EXPECT_EQ(HitsOf(DamageType::NearbyRed), test.Broken);
    EXPECT_THAT(BoardUtils::GetAllSpecialPiecesInBoard(), IsEmpty());
  }
}

TEST_F(SpecialsBlasterTest, ATargetThatIsGoneGetsNoBeam) {
  Build({"GYG", "*RY"}, {PieceType::Purple});
  MakeRedBlaster(0, 0);
  Tap(0, 0);
  Remove(1, 0);
  ASSERT_TRUE(Settle());
  EXPECT_THAT(Beams, IsEmpty());
  EXPECT_EQ(Ends.size(), 1u);
  // A mark left behind would hide this cell from later blasters, because marked cells are not
  // offered as targets.
  EXPECT_FALSE(At(1, 0).IsTargetedFromColorBlaster());
}

// The vertical rocket stands right above the only red, so its path crosses a cell that the blaster
// has already claimed. The single hit must be the blaster's.
TEST_F(SpecialsBlasterTest, ARocketLeavesATargetToTheBlaster) {
  Build({"GvG", "*RY"}, {PieceType::Purple});
  MakeRedBlaster(0, 0);
  Tap(0, 0);
  TapToo(1, 1);
  ASSERT_TRUE(Settle());
  EXPECT_EQ(Hits.size(), 1u);
  EXPECT_EQ(Blasted(), (Cells{{1, 0}}));
}

// Red, green and blue have three pieces each, so either second colour gives six beams. Both
// colours belong to one run: one damage id, one first beam, one end.
TEST_F(SpecialsBlasterTest, DoubledBlasterContinuesWithASecondColour) {
  Object::New("event").Add<DoubleColorBlasterEventManager>().HasLevelStartedWithActiveEvent = true;
  Build({"RGBGB", "RR*BG"}, {PieceType::Purple});
  MakeRedBlaster(2, 0);
  const Cells withGreen = CellsOf({PieceType::Red, PieceType::Green});
  const Cells withBlue = CellsOf({PieceType::Red, PieceType::Blue});
  const int lastId = Level::DamageID;
  Tap(2, 0);
  ASSERT_TRUE(Settle());
  EXPECT_THAT(Blasted(), testing::AnyOf(withGreen, withBlue));
  EXPECT_EQ(HitsUnder(lastId + 1), Blasted());
  ASSERT_EQ(Beams.size(), 6u);
  EXPECT_EQ(FirstBeams, 1);
  // The change of colour costs 0.6 s on top of the usual delay, which is 0.15 * 0.98^2 = 0.144
  // here.
  EXPECT_NEAR(Beams[3] - Beams[2], 0.6 + 0.144, 0.04) << "it changes its colour";
  for (const Hit& hit : Hits) EXPECT_NEAR(hit.Time, Beams.back() + 0.5, 0.035);
  ASSERT_EQ(Ends.size(), 1u);
  EXPECT_NEAR(Ends[0], Hits[0].Time, 0.035);

  Build({"R*R"}, {PieceType::Purple});
  Tap(1, 0);
  ASSERT_TRUE(Settle());
  EXPECT_EQ(Blasted(), (Cells{{0, 0}, {2, 0}})) << "there is no other colour";
}

// In such a frame the next step and the end that it replaces are both due.
TEST_F(SpecialsBlasterTest, ARunEndsOnceInVeryLongFrames) {
  // Three greens would get beams at about 1.15, 1.30 and 1.44 s and be hit at 1.94 s, all within
  // the second of these one-second frames.
  Build({"*GGG"});
  Tap(0, 0);
  World->Run(10, 1);
  ExpectCleanBoard();
  EXPECT_EQ(Ends.size(), 1u);
}

}  // namespace
