/*
 * Tests what special pieces destroy, when, and under which damage id, from single rockets and
 * bombs to combos and random chain reactions. A tap starts the clock of the fixture, the effect
 * runs, and the recorded hits are compared with cells and times. Other tests watch the
 * reservations on the cells and the signals for finished turns, destroyed cells and consumed
 * combos. A final run over seeded random boards checks that any mixture comes to rest.
 */
#include "SpecialsTest.h"

#include "board/grid/BoardAudit.h"
#include "board/grid/BoardScans.h"
#include "board/level/LevelManager.h"
#include "board/specials/propeller/PropellerConfiguration.h"
#include "engine/base/Random.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/signals/SpecialPieceSignals.h"

using Game::SpecialPiece::SpecialComboPieceType;
using testing::DoubleNear;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAreArray;

namespace {

TEST_F(SpecialsTest, EachHitsItsCellsInTimeUnderOneDamageId) {
  const struct {
    const char* What;
    std::vector<std::string> Rows;
    Vec2Int Tapped;
    DamageType Type;
    std::vector<std::pair<double, Cells>> Steps;
  } cases[] = {
      {"a row, past a hole",
       {"GRGRGR", "RGhG#G", "GRGRGR"},
       {2, 1},
       DamageType::SpecialPieceRocketHorizontal,
       {{0, {{1, 1}, {3, 1}}}, {0.1, {{0, 1}}}, {0.2, {{5, 1}}}}},
      {"a column from below",
       {"GR", "RG", "GR", "vG"},
       {0, 0},
       DamageType::SpecialPieceRocketVertical,
       {{0, {{0, 1}}}, {0.1, {{0, 2}}}, {0.2, {{0, 3}}}}},
      {"a corner",
       {"GRGR", "RGRG", "GRGR", "bGRG"},
       {0, 0},
       DamageType::SpecialPieceBomb,
       {{0.1, {{0, 1}, {1, 0}, {1, 1}}}, {0.18, {{0, 2}, {1, 2}, {2, 0}, {2, 1}, {2, 2}}}}},
  };
  for (const auto& test : cases) {
    SCOPED_TRACE(test.What);
    Build(test.Rows, AllColors);
    // Taken before the tap, so that lastId + 1 is the one id that all hits of the effect must
    // share.
    const int lastId = Level::DamageID;
    Tap(test.Tapped.x, test.Tapped.y);
    World->Run(0.5);
    std::size_t next = 0;
    for (const auto& [time, cells] : test.Steps) {
      Cells hit;
      // Collects the hits of one step and goes on where the previous step stopped. The steps lie
      // at least 0.08 apart, so a window of 0.05 cannot reach into the next one.
      for (; next < Hits.size() && Hits[next].Time < time + 0.05; ++next) {
        hit.push_back(Hits[next].Location);
        EXPECT_NEAR(Hits[next].Time, time, 0.035);
        EXPECT_EQ(Hits[next].Type, test.Type);
        EXPECT_EQ(Hits[next].Id, lastId + 1);
      }
      EXPECT_THAT(hit, UnorderedElementsAreArray(cells)) << time;
    }
    // Hits that come after the last expected step would be left over here.
    EXPECT_EQ(next, Hits.size());
    EXPECT_TRUE(Settle());
  }
}

TEST_F(SpecialsTest, ARocketWithNothingToHitHoldsItsCellForAWhile) {
  Build({"G#G", "#h#", "GGG"}, AllColors);
  Tap(1, 1);
  // The cell counts as free when it is empty, but also when a new ordinary piece has already taken
  // the place of the rocket.
  ASSERT_TRUE(World->RunUntil([] { return !At(1, 1).Cell || !PieceAt(1, 1).IsSpecial; }, 2));
  EXPECT_NEAR(SinceTap(), 3 * 0.35, 0.035);
  EXPECT_THAT(Hits, IsEmpty());
  EXPECT_TRUE(Settle());
}

TEST_F(SpecialsTest, CellsAreReservedUntilTheLastHitAndTheTurnEndsOnce) {
  std::vector<double> turnEnds;
  Signals::Get<OnTurnFinished>().AddListener(this, [&](int) { turnEnds.push_back(SinceTap()); });
  Build({"GR", "RG", "GR", "vG"}, AllColors);
  Tap(0, 0);
  // Lies between the hit at 0.1 and the last one at 0.2, so the column is caught half done.
  World->Run(0.15);
  // Each piece holds one reservation; the rocket's cell has two more, for its line and for its firing.
  EXPECT_EQ(At(0, 0).OccupiedCount, 2);
  EXPECT_EQ(At(0, 1).OccupiedCount, 1) << "it is empty, and nothing falls into it yet";
  // Still to be hit: its piece is there and the line holds the cell too, hence two. The neighbour
  // at {1, 0} is outside the line and has just the one of its piece.
  EXPECT_EQ(At(0, 3).OccupiedCount, 2);
  EXPECT_EQ(PieceAt(0, 3).PieceState, PieceState::Exploding);
  EXPECT_EQ(At(1, 0).OccupiedCount, 1);
  ASSERT_TRUE(Settle());
  // One entry, at the time of the last hit: the turn ends neither with an earlier hit nor twice.
  EXPECT_THAT(turnEnds, ElementsAre(DoubleNear(0.2, 0.035)));
}

TEST_F(SpecialsTest, ASpecialPieceThatIsHitFiresUnderItsOwnDamageId) {
  Build({"GRGR", "hGRv", "GRGR"}, AllColors);
  const int lastId = Level::DamageID;
  Tap(0, 1);
  ASSERT_TRUE(Settle());
  EXPECT_EQ(HitsUnder(lastId + 1), (Cells{{1, 1}, {2, 1}, {3, 1}}));
  // The vertical rocket's own cell belongs to the hit that set it off; its own id covers what it
  // destroys itself.
  EXPECT_EQ(HitsUnder(lastId + 2), (Cells{{3, 0}, {3, 2}}));
  EXPECT_EQ(HitsOf(DamageType::SpecialPieceRocketVertical), HitsUnder(lastId + 2));
  // The first rocket reaches the third cell at 0.2, and the second hits its neighbours at once, so
  // nothing comes later.
  EXPECT_NEAR(Hits.back().Time, 0.2, 0.05);
}

TEST_F(SpecialsTest, TwoBombsAtATimeKeepTheirOwnCounts) {
  std::vector<Cells> destroyed;
  Signals::Get<SpecialPieceDestroyedCell>().AddListener(this, [&](int type, Vec3, const BoardCells& cells) {
    EXPECT_EQ(type, static_cast<int>(PieceType::Bomb));
    destroyed.push_back(Places(cells));
  });
  Build({"bGRGb"}, AllColors);
  At(3, 0).AddShieldToBoardCell(ShieldType::Cloud, {}, false);
  const int lastId = Level::DamageID;
  Tap(0, 0);
  World->Run(0.05);
  // TapToo leaves the clock and the recorded hits alone. At 0.05 the first bomb has not yet
  // reached its first ring, so both are under way together.
  TapToo(4, 0);
  ASSERT_TRUE(Settle());
  EXPECT_EQ(HitsUnder(lastId + 1), (Cells{{1, 0}, {2, 0}}));
  // The second bomb finds the middle piece gone, and only removes the cloud from the piece beside it.
  EXPECT_THAT(destroyed, ElementsAre(Cells{{1, 0}, {2, 0}}, IsEmpty()));
  EXPECT_FALSE(At(3, 0).HasAnyHidingShield());
  EXPECT_EQ(Rows()[0][3], 'G');
}

TEST_F(SpecialsTest, TouchingPiecesFireAsOneCombo) {
  Build({"GvR", "GhR", "GRG"}, AllColors);
  Tap(1, 1);
  ASSERT_TRUE(Settle());
  // A single id for the row and the column shows that the two rockets did not fire separately. The
  // cell of the second rocket is missing because the combo consumed it.
  EXPECT_EQ(HitsUnder(Level::DamageID), (Cells{{0, 1}, {1, 0}, {2, 1}}));
}

TEST_F(SpecialsTest, AHiddenOrFallingNeighbourDoesNotJoinTheCombo) {
  Build({"GRG", "bhb", "GRG"}, AllColors);
  // One bomb is covered by a cloud and the other is already exploding, so the rocket has two
  // neighbours that cannot take part.
  At(0, 1).AddShieldToBoardCell(ShieldType::Cloud, {}, false);
  PieceAt(2, 1).UpdatePieceState(PieceState::Exploding);
  EXPECT_TRUE(SpecialPieceManager::Activate(PieceAt(1, 1), true, true, 1, -1));
  EXPECT_TRUE(Settle());
}

TEST_F(SpecialsTest, TheTwoStrongestTouchingPiecesDecideTheCombo) {
  const struct {
    std::vector<std::string> Rows;  // the middle one is tapped
    bool ConsumesAll;
    SpecialComboPieceType Type;
    Cells Pieces;
  } cases[] = {
      {{"GRGRG", "RhbRG", "GRpRG"}, false, SpecialComboPieceType::PropellerWithBomb, {{2, 1}, {1, 1}, {2, 0}}},
      {{"GRGRG", "GbvbG", "GRGRG"}, false, SpecialComboPieceType::BombWithBomb, {{2, 1}, {1, 1}, {3, 1}}},
      {{"GRGRG", "GRhhb", "GRGRG"}, false, SpecialComboPieceType::RocketWithRocket, {{2, 1}, {3, 1}}},
      {{"GRGRG", "GRhhb", "GRGRG"}, true, SpecialComboPieceType::RocketWithBomb, {{2, 1}, {3, 1}, {4, 1}}},
  };
  SpecialComboPieceType told = {};
  Cells pieces;
  Signals::Get<SpecialComboPiecesConsumed>().AddListener(
      this, [&](const std::vector<Ref<Piece>>& list, SpecialComboPieceType type, Vec3) {
        told = type;
        pieces = Places(list);
      });
  for (const auto& test : cases) {
    SCOPED_TRACE(test.Rows[1]);
    RemoteConfigs::ComboConsumesAllSpecials = test.ConsumesAll;
    Build(test.Rows, AllColors);
    // The signal is sent during the tap, so both results can be compared before the board runs on.
    Tap(2, 1);
    EXPECT_EQ(told, test.Type);
    EXPECT_EQ(pieces, test.Pieces);
    EXPECT_TRUE(Settle());
    EXPECT_TRUE(BoardUtils::GetAllSpecialPiecesInBoard().empty());
  }
}

TEST_F(SpecialsTest, AWeakBombReachesOneRingUnlessAPropellerBringsItsOwnRadius) {
  // The configuration is static and shared with other tests, so the old one is kept and put back
  // at the end.
  const auto usual = std::exchange(PropellerConfiguration::ComboWithBombConfigurationMeta, {1, false, 2});
  RemoteConfigs::BombExplosionNerfActive = true;
  // The tapped bomb comes last on purpose: the time checked after the loop is read from the hits
  // of the last round.
  for (const bool isFromPropeller : {true, false}) {
    SCOPED_TRACE(isFromPropeller);
    Build({"GRG", "RGR", isFromPropeller ? "GRG" : "bRG"}, AllColors);
    if (isFromPropeller)
      SpecialPieceManager::Activate(PieceType::Bomb, {0, 0}, true, 1, -1);
    else
      Tap(0, 0);
    ASSERT_TRUE(Settle());
    // Radius 2 from the corner covers the whole 3 x 3 board except its own cell, 9 - 1 = 8. One
    // ring gives 3.
    EXPECT_EQ(Hits.size(), isFromPropeller ? 8u : 3u);
    for (const Hit& hit : Hits) EXPECT_EQ(hit.Time, Hits[0].Time) << "the table has one ring";
  }
  EXPECT_NEAR(Hits.at(0).Time, 0.14, 0.02);
  PropellerConfiguration::ComboWithBombConfigurationMeta = usual;
}

TEST_F(SpecialsTest, ABombWithoutNeighboursFreesItsCellAtOnceButIsWaitedFor) {
  Build({"b##G", "###G", "###G"}, AllColors);
  Tap(0, 2);
  // Checked without any time passing after the tap. The wait shows up in the next step, where the
  // board must not settle before about 0.6.
  EXPECT_FALSE(At(0, 2).Cell && PieceAt(0, 2).IsSpecial);
  ASSERT_TRUE(Settle());
  EXPECT_GE(SinceTap(), 0.59);
}

TEST_F(SpecialsTest, AnUnknownPieceTypeIsFiredAsABomb) {
  Build({"GRG"}, AllColors);
  // The green type has no effect of its own. The error names it, and the bomb takes over with its
  // usual reach of two cells. Other calls pass -1 to get a new id.
  SpecialPieceManager::Activate(PieceType::Green, {0, 0}, false, 1, 77);
  EXPECT_THAT(TakeErrors(), ElementsAre("Unmapped BoosterController in Factory for : Green"));
  ASSERT_TRUE(Settle());
  EXPECT_EQ(HitsOf(DamageType::SpecialPieceBomb), (Cells{{1, 0}, {2, 0}}));
  EXPECT_EQ(HitsUnder(77).size(), 2u) << "an id that is given is kept";
}

// Whatever chain reaction happens, the reservations are consistent afterwards.
TEST_F(SpecialsTest, AnyMixOfSpecialPiecesSettles) {
  for (int seed = 1; seed <= 25; ++seed) {
    SCOPED_TRACE(seed);
    // A fixed seed makes a failing board repeatable, and the trace names the seed.
    Engine::Random().Seed(static_cast<std::uint64_t>(seed));
    std::vector<std::string> rows(7, std::string(7, ' '));
    for (std::string& row : rows)
      for (char& cell : row) cell = "GYBRPGYBRPGYBRPGYBRPvhb*pX#W"[Engine::Random().Range(0, 27)];
    Build(rows, AllColors);
    // Compared at the end to make sure that the consistency check really ran while the board
    // settled.
    const int audits = BoardAudit::Count();
    ASSERT_TRUE(Settle());
    for (int taps = 0; taps < 20; ++taps) {
      const auto specials = BoardUtils::GetAllSpecialPiecesInBoard();
      if (specials.empty()) break;
      Tap(specials.front()->Location.x, specials.front()->Location.y);
      // Activates the last special piece found while the first effect may still run. Pieces that
      // are moving or exploding are left out. The turn numbers from 1000 on keep clear of those
      // from Tap, which reach 25 * 20 = 500 at most.
      World->Run(0.3);  // a second one in the middle of the first
      if (const auto others = BoardUtils::GetAllSpecialPiecesInBoard(); !others.empty())
        if (const Piece& other = *others.back(); other.PieceState == PieceState::Stationary)
          SpecialPieceManager::Activate(*others.back(), true, true, 1000 + taps, -1);
      ASSERT_TRUE(Settle()) << taps;
    }
    EXPECT_GT(BoardAudit::Count(), audits);
    // Stops at the first failing seed, so its trace is not buried under later ones.
    if (HasFailure()) return;
  }
}

}  // namespace
