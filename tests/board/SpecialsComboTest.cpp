/*
 * Taps pairs of neighbouring special pieces and checks the combo that results: its kind, the cells
 * it hits, the pieces it converts and the time of each step. Signal handlers collect combos,
 * created specials, fired specials and turn ends while the world runs, and the tests compare these
 * lists with fixed expectations. Boards of boxes make the hit areas visible, and boards with few
 * basic pieces make the conversions countable. The last fixture plays a real level instead and
 * sends link signals by hand to see what the indicator shows.
 */
#include "SpecialsTest.h"
#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardScans.h"
#include "board/items/DamageType.h"
#include "board/items/ItemMeta.h"
#include "board/items/MetaManager.h"
#include "board/items/Shield.h"
#include "board/level/LevelManager.h"
#include "board/pieces/Piece.h"
#include "board/specials/SpecialPieceManager.h"
#include "board/specials/combos/ColorBlasterWithColorBlasterController.h"
#include "board/specials/combos/ComboColorBlasterController.h"
#include "board/specials/combos/ComboIndicatorOnBoard.h"
#include "engine/objects/Routine.h"
#include "events/boosts/DoubleColorBlasterEventManager.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/enums/ItemTypes.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/ObstacleSignals.h"
#include "foundation/signals/SpecialPieceSignals.h"
#include "support/PlayTest.h"

using Game::SpecialPiece::SpecialComboPieceType;
using testing::ElementsAre;

namespace {

class SpecialsComboTest : public SpecialsTest {
 protected:
  // The lists grow in the order in which the signals arrive, so they record sequence as well as
  // content. A test that builds several boards has to clear the lists it checks, because Build
  // leaves them alone.
  SpecialsComboTest() {
    Signals::Get<SpecialComboPiecesConsumed>().AddListener(
        this, [this](const auto&, SpecialComboPieceType type, Vec3) { Combos.push_back(type); });
    Signals::Get<SpecialPieceCreated>().AddListener(
        this, [this](PieceType type, const Ref<Piece>&) { Created.push_back(type); });
    Signals::Get<SpecialPieceConsumed>().AddListener(this, [this](const Ref<Piece>& piece, Vec3) {
      Fired.push_back({piece->Location, SinceTap()});
    });
    Signals::Get<OnTurnFinished>().AddListener(this, [this](int) { TurnEnds.push_back(SinceTap()); });
  }

  // Boxes do not fall, so each hit is seen where it was dealt. The pair lies at (4, 4) and (5, 4).
  void BuildPairAmongBoxes(const std::string& pair) {
    // Row 4 is the middle one of nine, so it is at y = 4 whether counted from the top or from the
    // bottom.
    std::vector<std::string> rows(9, "XXXXXXXXX");
    rows[4].replace(4, 2, pair);
    Build(rows, {PieceType::Purple});
  }

  // Location is read when the signal arrives, so it is the cell in which the piece fired.
  struct Firing {
    Vec2Int Location;
    double Time;
  };
  std::vector<SpecialComboPieceType> Combos;
  std::vector<PieceType> Created;
  std::vector<Firing> Fired;
  std::vector<double> TurnEnds;
};

TEST_F(SpecialsComboTest, EveryPairFiresItsOwnComboAndFinishesItsTurnOnceAfterTheLastHit) {
  using enum SpecialComboPieceType;
  const std::string kinds = "vhb*p";
  // Rows are the tapped piece and columns the other one, both in the order of kinds. The table is
  // symmetric: which of the two is tapped must not change the kind of combo.
  const SpecialComboPieceType expected[5][5] = {
      {RocketWithRocket, RocketWithRocket, RocketWithBomb, RocketWithColorBlaster, PropellerWithVerticalRocket},
      {RocketWithRocket, RocketWithRocket, RocketWithBomb, RocketWithColorBlaster, PropellerWithHorizontalRocket},
      {RocketWithBomb, RocketWithBomb, BombWithBomb, BombWithColorBlaster, PropellerWithBomb},
      {RocketWithColorBlaster, RocketWithColorBlaster, BombWithColorBlaster, ColorBlasterWithColorBlaster,
       PropellerWithColorBlaster},
      {PropellerWithVerticalRocket, PropellerWithHorizontalRocket, PropellerWithBomb, PropellerWithColorBlaster,
       PropellerWithPropeller}};
  for (std::size_t tapped = 0; tapped < kinds.size(); ++tapped)
    for (std::size_t other = 0; other < kinds.size(); ++other) {
      const std::string pair{kinds[tapped], kinds[other]};
      SCOPED_TRACE(pair);
      Build({"GRYBGR", "RB#YRG", "YR" + pair + "BX", "XGRBVY", "RYBGRB"}, AllColors);
      Combos.clear();
      TurnEnds.clear();
      Tap(2, 2);
      ExpectCleanBoard();
      EXPECT_THAT(Combos, ElementsAre(expected[tapped][other]));
      EXPECT_EQ(BoardUtils::GetAllSpecialPieceCountInBoard(), 0);
      ASSERT_EQ(TurnEnds.size(), 1u);
      // Makes sure that there is a last hit to compare with, and that the combo reached more than
      // a few cells.
      ASSERT_GE(Hits.size(), 5u);
      EXPECT_GE(TurnEnds[0], Hits.back().Time);
    }
}

// Each case lists the covered offsets from the tapped cell at (4, 4), not from the middle of the
// pair. Because the board ends four cells away in every direction, a shape that covers everything
// has four rings.
TEST_F(SpecialsComboTest, AreaCombosHitTheirShapeRingByRingUnderOneDamageId) {
  struct Case {
    const char* Pair;
    bool IsNerfed;
    DamageType Type;
    // A plain function pointer, so the lambdas in the table must not capture anything.
    bool (*Covers)(int dx, int dy);
    double Start;               // of the blast, since the tap
    std::vector<double> Rings;  // the delay of each ring
  };
  const auto square3 = [](int dx, int dy) { return dx <= 3 && dy <= 3; };
  const auto square2 = [](int dx, int dy) { return dx <= 2 && dy <= 2; };
  const Case cases[] = {{"vv",
                         false,
                         DamageType::SpecialPieceRocketHorizontal,
                         [](int dx, int dy) { return dx == 0 || dy == 0; },
                         0.5,
                         {0, 0.1, 0.2, 0.3}},
                        {"bh",
                         false,
                         DamageType::SpecialPieceRocketVertical,
                         [](int dx, int dy) { return dx <= 1 || dy <= 1; },
                         1.15,
                         {0, 0.1, 0.2, 0.3}},
                        {"bb", false, DamageType::SpecialPieceBomb, square3, 1.75, {0.08, 0.18, 0.2}},
                        {"bb", true, DamageType::SpecialPieceBomb, square2, 1.75, {0.1, 0.18}},
                        {"**",
                         false,
                         DamageType::SpecialPieceDoubleColorBlaster,
                         [](int, int) { return true; },
                         3,
                         {0.07, 0.14, 0.21, 0.28}}};
  for (const Case& c : cases) {
    SCOPED_TRACE(Format("{} {}", c.Pair, c.IsNerfed ? "nerfed" : ""));
    RemoteConfigs::BombExplosionNerfActive = c.IsNerfed;
    BuildPairAmongBoxes(c.Pair);
    Cells expected;
    for (int x = 0; x < 9; ++x)
      for (int y = 0; y < 9; ++y)
        if (At(x, y).IsObstacle() && c.Covers(std::abs(x - 4), std::abs(y - 4))) {
          // Only boxes inside the shape are weakened to one hit. The rest keep their health, and a
          // box hit by mistake would show up as an extra entry if it broke.
          At(x, y).Cell->UpdateHealth(1);
          expected.emplace_back(x, y);
        }
    // Read before the tap, because the double blaster breaks this box too.
    const float breakTime = At(0, 0).Cell->ItemMeta->animationOnCompleteTime;  // a box counts when it has broken
    Tap(4, 4);
    // (4, 6) lies inside the shape of every case. It must be closed to links at once, before the
    // blast has started.
    EXPECT_FALSE(At(4, 6).IsBoardCellLinkable);
    while (Hits.size() < expected.size() && SinceTap() < 5) World->Step(0.002f);
    ExpectCleanBoard();

    EXPECT_EQ(HitsOf(c.Type), expected);
    // The id is read after the run, so this also shows that the combo took no further id after the
    // one for its hits.
    EXPECT_EQ(HitsUnder(Level::DamageID), expected);
    for (const Hit& hit : Hits) {
      // Rings are squares around the tapped cell. The box at (4, 7) is three away and gets index
      // 2, so in the full double bomb it is due at 1.75 + 0.2 s. A hit outside the listed rings
      // makes at() throw and fails the test.
      const int ring = std::max(std::abs(hit.Location.x - 4), std::abs(hit.Location.y - 4)) - 1;
      EXPECT_NEAR(hit.Time - breakTime, c.Start + c.Rings.at(static_cast<std::size_t>(ring)), 0.009);
    }
  }
}

TEST_F(SpecialsComboTest, TheMergeTakesOneShieldLayerFromEachPiece) {
  Build({"Gvv"}, {PieceType::Purple});
  for (const int x : {1, 2}) At(x, 0).PlaceShield({ShieldType::Grass, 2, nullptr}, {});
  Tap(1, 0);
  // Checked straight after the tap, before the board settles, so the missing layer is the work of
  // the merge and not of the rockets.
  for (const int x : {1, 2}) EXPECT_EQ(At(x, 0).GetShieldHighestPriority()->CurrentHealth, 1);
  ExpectCleanBoard();
}

// Four reds lie on a diagonal, one per row, so the firing order from top to bottom is unambiguous.
// The fifth rocket takes the place of the tapped blaster at (4, 0) and fires last.
TEST_F(SpecialsComboTest, ConvertedRocketsAlternateFromVerticalAndFireFromTheTopAtASteadyPace) {
  Build({"RXXXX", "XRXXX", "XXRXX", "XXXRX", "XXXXh", "XXXX*"}, {PieceType::Purple});
  Tap(4, 0);
  ExpectCleanBoard();
  using enum PieceType;
  EXPECT_THAT(Created, ElementsAre(RocketVertical, RocketHorizontal, RocketVertical, RocketHorizontal, RocketVertical));
  EXPECT_THAT(Places(Fired), ElementsAre(Vec2Int(0, 5), Vec2Int(1, 4), Vec2Int(2, 3), Vec2Int(3, 2), Vec2Int(4, 0)));
  // Covers the three gaps between the converted reds. The last rocket, at the tapped cell, is not
  // held to this pace.
  for (std::size_t i = 1; i < 4; ++i) EXPECT_NEAR(Fired.at(i).Time - Fired.at(i - 1).Time, 0.5, 0.03);
}

TEST_F(SpecialsComboTest, ConvertedBombsShareOneDamageIdUnlessThatIsSwitchedOff) {
  for (const bool isSingleHit : {true, false}) {
    RemoteConfigs::SingleHitBlasterBombCombo = isSingleHit;
    Build({"RXR#####", "######b*"}, {PieceType::Purple});
    // The box lies between two reds that both become bombs, so it is reached twice. With a shared
    // damage id the second blast does not count and 3 becomes 2; with separate ids it becomes 1.
    At(1, 1).Cell->UpdateHealth(3);
    Tap(7, 0);
    ExpectCleanBoard();
    EXPECT_EQ(At(1, 1).Cell->CurrentHealth, isSingleHit ? 2 : 1);
  }
}

// Yellow, red and green have two pieces each and green wins. FindMostValuablePiece settles a tie
// between red and green the other way, so the two are not interchangeable. Among given blasters
// the colour with more pieces wins: two reds against one blue.
TEST_F(SpecialsComboTest, TiesGoToTheLaterColourAndRainbowsFallBackToTheMostNumerous) {
  using Controller = ComboColorBlasterController;
  Build({"YYRRGGB"});
  EXPECT_EQ(Controller::DecideMostOccurringPiece(-1), PieceType::Green);
  EXPECT_EQ(Controller::FindMostCommonBasicPieceOnBoardForColorBlaster(
                {PieceType::ColorBlasterBlue, PieceType::ColorBlasterRed}, -1),
            PieceType::ColorBlasterRed);
  EXPECT_EQ(Controller::FindMostCommonBasicPieceOnBoardForColorBlaster({PieceType::RainbowBlaster}, -1),
            PieceType::ColorBlasterGreen);
}

// There is no basic piece on these boards, so one special is created and one fires. A tapped
// rocket keeps its direction, while a tapped blaster beside a horizontal rocket becomes a vertical
// one, the first kind in the alternation.
TEST_F(SpecialsComboTest, WithoutTargetsTheBlasterAloneBecomesTheOtherSpecial) {
  const std::pair<const char*, PieceType> cases[] = {{"Xh*X", PieceType::RocketHorizontal},
                                                     {"X*hX", PieceType::RocketVertical},
                                                     {"X*bX", PieceType::Bomb},
                                                     {"X*pX", PieceType::Propeller}};
  for (const auto& [row, type] : cases) {
    SCOPED_TRACE(row);
    Build({"XXXX", row});
    Created.clear();
    Fired.clear();
    Tap(1, 0);
    ExpectCleanBoard();
    EXPECT_THAT(Created, ElementsAre(type));
    ASSERT_EQ(Fired.size(), 1u);
    EXPECT_NEAR(Fired[0].Time, 1.5, 0.04);
  }
}

TEST_F(SpecialsComboTest, ABlasterThatFiresInALongFrameIsGone) {
  for (const char* other : {"h", "b", "p"}) {
    SCOPED_TRACE(other);
    Build({"XXXX", std::string("X*") + other + "X"});
    Tap(1, 0);
    // One frame swallows most of the 1.5 s that such a combo waits before it fires. Neither the
    // blaster nor its partner may be left on the board afterwards.
    World->Step(1.1f);
    ExpectCleanBoard();
    EXPECT_THAT(BoardUtils::GetAllSpecialPiecesInBoard(), testing::IsEmpty());
  }
}

TEST_F(SpecialsComboTest, NoCloudCoversTheCellOfABlasterComboThatIsStillFiring) {
  for (const char* other : {"h", "b", "p"}) {
    SCOPED_TRACE(other);
    Build({"RXXXX", "XXRXX", std::string("XXXX") + other, "XXXX*"}, {PieceType::Purple});
    Fired.clear();
    Tap(4, 0);
    while (Fired.size() < 3 && SinceTap() < 10) {
      World->Step(0.05f);
      // The request is repeated in every frame in which the cell is marked, so that no moment of
      // the combo goes untested. All three specials must still fire: two from the reds and one at
      // the tapped cell.
      if (At(4, 0).IsComboCbExplodingBoardCell)
        Signals::Get<CloudMakerActionRequested>().Dispatch({}, BoardCells{At(4, 0)}, {});
    }
    ExpectCleanBoard();
    EXPECT_EQ(Fired.size(), 3u);
  }
}

TEST_F(SpecialsComboTest, TwoBlasterCombosAtOnceKeepTheirOwnColourAndCount) {
  RemoteConfigs::RainbowBlasterIsActive = false;
  Build({"RRRRR#GG", "########", "########", "########", "*v####*v"});
  PieceAt(0, 0).ChangePieceType(PieceType::ColorBlasterRed, false, true);
  PieceAt(6, 0).ChangePieceType(PieceType::ColorBlasterGreen, false, true);
  Tap(0, 0);
  TapToo(6, 0);
  ExpectCleanBoard();
  // Five reds and two greens are converted, and each combo adds one special at its own cell: 5 + 1
  // + 2 + 1 = 9. A mixed-up colour or a shared counter would change the sum.
  EXPECT_EQ(Created.size(), 9u);
  EXPECT_EQ(Fired.size(), 9u);
}

// The three reds go off in the same frame, the two greens 0.66 s later and the bomb at the tapped
// cell last.
TEST_F(SpecialsComboTest, DuringTheEventBombsFireColourByColourAndTwoBlastersHitTwice) {
  Object::New("event").Add<DoubleColorBlasterEventManager>().HasLevelStartedWithActiveEvent = true;
  Build({"G###R###G", "XXXXXXXXX", "XXXXXXXXX", "R###R###X", "X###X###X", "X###X###b", "X###X###*"});
  Tap(8, 0);
  ExpectCleanBoard();
  ASSERT_THAT(Places(Fired),
              ElementsAre(Vec2Int(4, 6), Vec2Int(0, 3), Vec2Int(4, 3), Vec2Int(0, 6), Vec2Int(8, 6), Vec2Int(8, 0)));
  EXPECT_EQ(Fired[0].Time, Fired[2].Time);
  EXPECT_NEAR(Fired[3].Time - Fired[2].Time, 0.66, 0.03);

  Build({"X**"});
  // Two hits take the box from 3 to 1, so it survives to show how often it was struck.
  At(0, 0).Cell->UpdateHealth(3);
  Tap(1, 0);
  EXPECT_TRUE(ColorBlasterWithColorBlasterController::IsColorBlasterWithColorBlasterActive);
  ExpectCleanBoard();
  EXPECT_EQ(At(0, 0).Cell->CurrentHealth, 1);
  EXPECT_FALSE(ColorBlasterWithColorBlasterController::IsColorBlasterWithColorBlasterActive);
}

TEST_F(SpecialsComboTest, DuringTheEventAPieceThatFallsIsHeldAsSoonAsItIsATarget) {
  Object::New("event").Add<DoubleColorBlasterEventManager>().HasLevelStartedWithActiveEvent = true;
  bool wasCaughtInTheAir = false;
  // The green starts to fall at different moments of the combo, so at least one run should catch
  // it between two cells.
  for (const double fallStart : {1.2, 1.35, 1.5, 1.65}) {
    SCOPED_TRACE(fallStart);
    Fired.clear();
    Build({"G###", "X###", "X###", "X###", "X###", "X##b", "XRR*"});
    const Piece& falling = PieceAt(0, 6);
    Tap(3, 0);
    World->Run(fallStart);
    // Clears the six boxes under the green, which opens the whole column down to y = 0.
    for (int y = 0; y < 6; ++y) Remove(0, y);
    Board().Shift();
    while (falling.PieceState != PieceState::Merging && SinceTap() < 3) World->Step(0.01f);
    // Height 6 means that it has not left its place and 0 that it has landed. Anything between
    // counts as caught in the air.
    wasCaughtInTheAir = wasCaughtInTheAir || (falling.Location.y > 0 && falling.Location.y < 6);
    ExpectCleanBoard();
    // Two reds, the green and the special at the tapped cell.
    EXPECT_EQ(Fired.size(), 4u);
  }
  EXPECT_TRUE(wasCaughtInTheAir);
}

// Green has three pieces in both rows, yet the linked red decides, even where it is the only one.
// Purple fills the gaps, so the final row shows exactly which cells were emptied.
TEST_F(SpecialsComboTest, ARainbowLinkedWithABasicPieceDestroysAndCountsThatColourFromEitherEnd) {
  int reds = 0;
  Signals::Get<ItemExploded>().AddListener(
      this, [&reds](int item, int, DamageType, Vec3) { reds += item == static_cast<int>(PieceType::Red); });
  for (const bool hasSideDamage : {true, false})
    for (const int last : {0, 1})
      for (const auto& [row, count] : {std::pair("*RGGGRR", 3), std::pair("*RGGGBB", 1)}) {
        SCOPED_TRACE(Format("{} ending on {}", row, last));
        RemoteConfigs::ColorBlasterBasicSideDamage = hasSideDamage;
        Build({row}, {PieceType::Purple});
        reds = 0;
        SpecialPieceManager::ActivateWithSpecificList(PieceAt(last, 0), {PieceAt(1 - last, 0)}, 1);
        ExpectCleanBoard();
        EXPECT_EQ(reds, count);
        EXPECT_EQ(Rows()[0], count == 3 ? "PPGGGPP" : "PPGGGBB");
      }
}

class ComboIndicatorTest : public PlayTest {};

TEST_F(ComboIndicatorTest, ShowsTheSpecialPieceOrTheComboThatTheLinkWouldMake) {
  Start("DL5");
  ASSERT_TRUE(Wait());
  const auto& badge = *Board().GetObject().GetInChildren<ComboIndicatorOnBoard>();
  std::vector<Ref<Piece>> pieces;
  for (const auto& cell : BoardUtils::AllBoardCells)
    if (cell->Piece() && cell->Piece()->IsBasic) pieces.emplace_back(cell->Piece());
  // Sends the signal directly, so the pieces need not be neighbours or share a colour. Only the
  // length and the types matter.
  const auto link = [&](int count) {
    Signals::Get<LinkStackChanged>().Dispatch({pieces.begin(), pieces.begin() + count}, false);
  };

  // The length goes up to 11 and then back down, so layers that were switched on must also go out
  // again.
  for (const auto& [count, layers] : {std::pair(5, 1), {8, 2}, {11, 3}, {7, 1}, {4, 0}}) {
    link(count);
    EXPECT_EQ(badge.container->IsActive(), layers > 0) << count;
    EXPECT_EQ(badge.fx->IsEnabled() + badge.fx_2->IsEnabled() + badge.fx_3->IsEnabled(), layers) << count;
  }
  link(8);
  EXPECT_EQ(badge.specialComboSpriteRenderer->sprite, MetaManager::TryGetPieceMeta(PieceType::Bomb)->sprites[0]);

  using enum PieceType;
  const std::pair<std::vector<PieceType>, Engine::Sprite> cases[] = {
      {{RocketVertical, Bomb, Propeller}, badge.bomb_propeller_comboSprite},
      {{RainbowBlaster, Propeller, RainbowBlaster}, badge.rainbowBlaster_propeller_comboSprite},
      {{RocketVertical, RocketHorizontal, Bomb}, badge.bomb_rocket_comboSprite}};
  for (const auto& [types, icon] : cases) {
    // Each case overwrites the first three pieces, so nothing of the previous case remains in the
    // link.
    for (std::size_t i = 0; i < types.size(); ++i) pieces[i]->ChangePieceType(types[i], false, true);
    link(2);
    // Two linked specials do not show a badge yet. It takes the third piece, and two rainbows with
    // a propeller still give the rainbow and propeller icon.
    EXPECT_FALSE(badge.container->IsActive());
    link(3);
    EXPECT_EQ(badge.specialComboSpriteRenderer->sprite, icon);
    EXPECT_EQ(badge.specialComboBgSpriteRenderer->sprite, badge.specialComboBgGoldSprite);
  }
  Signals::Get<LinkFinished>().Dispatch();
  EXPECT_FALSE(badge.container->IsActive());
}

}  // namespace
