/*
 * Builds tiny boards from rows of letters and checks how single cells count reservations, pass
 * hits through shields to their item, rate themselves as propeller targets and decide whether they
 * may join a link. Each test builds a board, acts on its cells and then compares counters, health
 * or the item that is left. Hits that need an answer go through one helper, which lets game time
 * pass before it reports. Errors that a test provokes are collected with TakeErrors and counted or
 * matched there.
 */
#include "board/grid/BoardCell.h"
#include "board/grid/BoardGeometry.h"
#include "board/items/GenericShield.h"
#include "board/items/MetaManager.h"
#include "board/level/Level.h"
#include "board/specials/propeller/PropellerUtils.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/PropellerAIConstants.h"
#include "foundation/signals/BoardSignals.h"
#include "support/BoardTest.h"

namespace {

class BoardCellTest : public BoardTest {
 protected:
  // Records how often a hit was completed, and its last result.
  struct Answer {
    int Count = 0;
    bool Frees = false, Destroys = false;
    bool operator==(const Answer&) const = default;
  };
  // The callback writes to a local by reference, so the hit has to be completed before this
  // returns; half a second of game time is meant for that. Count is added to instead of set, so a
  // hit that is answered twice gives 2 and one that is never answered gives 0.
  Answer Hit(BoardCell& cell, DamageType type, int damageId = -1) {
    Answer answer;
    Tracked owner;
    const auto onHit = [&answer](bool frees, bool destroys) { answer = {answer.Count + 1, frees, destroys}; };
    cell.TakeDamage(type, -1, damageId, {&owner, onHit});
    World->Run(0.5);
    return answer;
  }
};

TEST_F(BoardCellTest, ReservationsAndTurns) {
  Build({"R", "."});
  std::vector<int> finished;
  Tracked owner;
  Signals::Get<OnTurnFinished>().AddListener(&owner, [&](int turn) { finished.push_back(turn); });
  BoardCell& cell = At(0, 1);
  Piece& piece = PieceAt(0, 1);

  cell.OccupyBoardCell(7);
  cell.OccupyBoardCell(8);
  // The piece holds one reservation itself, and turns 7 and 8 add one each.
  EXPECT_EQ(cell.OccupiedCount, 3);
  EXPECT_FALSE(cell.CanBeShiftedDown());
  cell.FreeBoardCellForTurn(8);
  // Turn 8 held no other cell, so it ends here although turn 7 still keeps this one reserved.
  EXPECT_EQ(finished, std::vector<int>{8});
  cell.FreeBoardCellForTurn(7);
  cell.OccupyBoardCell(8);  // a reopened turn does not finish again
  cell.FreeBoardCellForTurn(8);
  EXPECT_EQ(finished, (std::vector<int>{8, 7}));
  EXPECT_EQ(cell.Cell, &piece);

  // The count is back at 1, the piece's own reservation. With no health left, freeing that one
  // sends the piece to its pool and empties the cell.
  piece.CurrentHealth = 0;
  cell.FreeBoardCell();
  EXPECT_TRUE(piece.IsInPool);
  EXPECT_TRUE(cell.IsEmpty());

  // The extra call is reported as an error, and the count stays at 0 instead of going negative.
  cell.FreeBoardCell();  // freed once too often
  EXPECT_EQ(TakeErrors().size(), 1u);
  EXPECT_EQ(cell.OccupiedCount, 0);
}

TEST_F(BoardCellTest, ATakenPlaceIsRefusedAndReportedOnce) {
  Build({"R", "G"});
  Piece& piece = PieceAt(0, 1);
  // Three refused attempts give one error in total, and the piece keeps its old cell. Both counts
  // stay at 1, so a refusal leaves no reservation behind.
  for (int i = 0; i < 3; ++i) EXPECT_FALSE(piece.PlaceToBoardCell(At(0, 0)));
  EXPECT_EQ(TakeErrors().size(), 1u);
  EXPECT_EQ(piece.CurrentBoardCell, &At(0, 1));
  EXPECT_EQ(At(0, 1).OccupiedCount, 1);
  EXPECT_EQ(At(0, 0).OccupiedCount, 1);
}

TEST_F(BoardCellTest, ShieldsTakeAHitBeforeTheItem) {
  using enum DamageType;
  struct Case {
    const char* Name;
    char Item;
    ShieldType Shield;
    DamageType Type;
    // Tells holds the number of answers, then whether the hit frees the cell and whether it
    // destroys the item. A box that loses one health but survives therefore answers {1, false,
    // false}, just like a hit without effect.
    int ItemHealthLost;
    bool IsShieldGone;
    Answer Tells;
  };
  // A cloud uses up the hit, so the item below keeps its health. A bubble goes together with the
  // piece in one hit, while grass lets a bomb through to the box and stays. A combined type must
  // be accepted as a whole: a piece takes Link but not Tap, so Link | Tap does nothing.
  const Case cases[] = {
      {"a piece", 'R', ShieldType::None, Link, 1, false, {1, true, true}},
      {"a piece that the hit does not concern", 'R', ShieldType::None, Tap, 0, false, {1, false, false}},
      {"a piece that takes only one of the bits", 'R', ShieldType::None, Link | Tap, 0, false, {1, false, false}},
      {"nothing", '.', ShieldType::None, SpecialPieceBomb, 0, false, {1, false, false}},
      {"a box", 'X', ShieldType::None, NearbyRed, 1, false, {1, false, false}},
      {"a box under grass", 'X', ShieldType::Grass, SpecialPieceBomb, 1, false, {1, false, false}},
      {"a piece and its bubble", 'R', ShieldType::Bubble, Link, 1, true, {1, true, true}},
      {"a cloud over a piece", 'R', ShieldType::Cloud, NearbyRed, 0, true, {1, false, false}},
      {"a cloud over nothing", '.', ShieldType::Cloud, NearbyRed, 0, true, {1, false, false}},
      {"grass alone, by a link", '.', ShieldType::Grass, Link, 0, false, {1, false, false}},
      {"grass alone, by a super power", '.', ShieldType::Grass, SuperPowerRowBreaker, 0, true, {1, false, false}},
  };
  // Each case gets an id of its own, 1 to 11, so no hit can pass for a repeat of an earlier one.
  int damageId = 0;
  for (const Case& c : cases) {
    SCOPED_TRACE(c.Name);
    Build({std::string(1, c.Item)});
    BoardCell& cell = At(0, 0);
    if (c.Shield != ShieldType::None) cell.AddShieldToBoardCell(c.Shield, {}, false);
    // The reference is taken before the hit, because the cell may let go of its item and the
    // health must still be readable afterwards.
    const Ref<Cell> item = cell.Cell;
    const int health = item ? item->CurrentHealth : 0;
    const Answer answer = Hit(cell, c.Type, ++damageId);
    EXPECT_EQ(answer, c.Tells) << answer.Count << answer.Frees << answer.Destroys;
    EXPECT_EQ(health - (item ? item->CurrentHealth : 0), c.ItemHealthLost);
    // The left side is false without a shield, so such cases expect false here.
    EXPECT_EQ(c.Shield != ShieldType::None && !cell.IsShielded(), c.IsShieldGone);
  }
}

TEST_F(BoardCellTest, OneActionHitsOnce) {
  Build({"X"});
  BoardCell& cell = At(0, 0);
  const int health = cell.Cell->CurrentHealth;
  // The second hit has another type but the same id 5, so it is ignored and one health is lost.
  // The two hits after it use the default id -1, which does not mark them as one action, and both
  // count: three lost in all.
  Hit(cell, DamageType::SpecialPieceBomb, 5);
  Hit(cell, DamageType::SpecialPieceRocketVertical, 5);
  EXPECT_EQ(cell.Cell->CurrentHealth, health - 1);
  Hit(cell, DamageType::SpecialPieceBomb);
  Hit(cell, DamageType::SpecialPieceBomb);
  EXPECT_EQ(cell.Cell->CurrentHealth, health - 3);
}

TEST_F(BoardCellTest, ALargeShieldLeavesAllItsCellsWhicheverIsHit) {
  for (const Vec2Int hit : {Vec2Int(0, 0), Vec2Int(1, 1), Vec2Int(1, 0)}) {
    Build({"RG", "BY"});
    // The shield is placed through one cell but hides all four. Hitting its own corner, the
    // opposite one or a side cell has to clear every cell.
    At(0, 0).PlaceShield({ShieldType::LargeCloud, 1, nullptr}, {});
    for (const auto& cell : BoardUtils::AllBoardCells) EXPECT_TRUE(cell->HasAnyHidingShield());
    Hit(At(hit.x, hit.y), DamageType::SpecialPieceBomb, 3);
    for (const auto& cell : BoardUtils::AllBoardCells) {
      EXPECT_FALSE(cell->IsShielded());
      EXPECT_TRUE(cell->Cell->DoesHaveDamageId(3));  // the same bomb does not reach the item below
    }
  }
}

TEST_F(BoardCellTest, AnOlderTurnThatFreesASharedCellLeavesTheNewerTurnOpen) {
  std::vector<int> finished;
  Tracked owner;
  Signals::Get<OnTurnFinished>().AddListener(&owner, [&](int turn) { finished.push_back(turn); });
  // The same order of frees is run with an item that survives and with one that is destroyed. In
  // both, freeing turn 1 must not end turn 2, and the cell is empty at the end just when the item
  // was destroyed.
  for (const bool destroysItem : {false, true}) {
    Build({"R"});
    finished.clear();
    BoardCell& cell = At(0, 0);
    cell.OccupyBoardCell(1);
    cell.OccupyBoardCell(2);
    if (destroysItem) cell.Hit(DamageType::SpecialPieceBomb, 1, -1, {});
    cell.FreeBoardCellForTurn(1);
    EXPECT_EQ(finished, std::vector<int>{1});
    cell.FreeBoardCellForTurn(2);
    EXPECT_EQ(finished, (std::vector<int>{1, 2}));
    EXPECT_EQ(cell.CellIsNull(), destroysItem);
  }
}

TEST_F(BoardCellTest, ReplacingAnItemKeepsTheReservationsOfRunningActions) {
  Build({"X"});
  BoardCell& cell = At(0, 0);
  cell.OccupyBoardCell(4);
  const Ref<Cell> box = cell.Cell;
  Piece* piece = cell.MakePiece(PieceType::Green, {DamageType::SpecialPieceBomb, {}, 9, {}}, {});
  ASSERT_TRUE(piece);
  EXPECT_EQ(cell.Piece(), piece);
  EXPECT_TRUE(box->IsInPool);
  // One reservation belongs to the new piece and one to turn 4, which was taken while the box was
  // still there. If the swap reset the count, freeing turn 4 would take away the piece's own
  // reservation.
  EXPECT_EQ(cell.OccupiedCount, 2);
  // The new piece carries the id of the action that made it, so that same action cannot hit it.
  EXPECT_TRUE(piece->DoesHaveDamageId(9));
  cell.FreeBoardCellForTurn(4);
  EXPECT_TRUE(Board().TurnIdDict.empty());
  EXPECT_TRUE(cell.IsStabilized());
}

TEST_F(BoardCellTest, PropellersSpreadOverTheBoard) {
  Build({"X", "X"});
  BoardCell& cell = At(0, 0);
  const int health = cell.Cell->CurrentHealth;
  EXPECT_GT(cell.GetPriorityValue(), 0);
  // A cell counts as targeted once as many propellers are on their way as its item has health.
  // Until then further propellers may still choose it; after that its priority is 0 until one of
  // them is withdrawn.
  for (int i = 0; i < health; ++i) {
    EXPECT_FALSE(cell.IsTargetedFromPropeller());
    cell.SetTargetedFromPropeller(true, ProjectileEffectType::Neighbour);
  }
  EXPECT_TRUE(cell.IsTargetedFromPropeller());
  EXPECT_TRUE(At(0, 1).IsTargetedFromPropeller());
  EXPECT_EQ(cell.GetPriorityValue(), 0);
  cell.SetTargetedFromPropeller(false, ProjectileEffectType::Neighbour);
  EXPECT_GT(cell.GetPriorityValue(), 0);
}

TEST_F(BoardCellTest, PropellerPriorityDependsOnTheCellsContent) {
  // The last string is row 0, so the birds are in row 2 above the boxes. The large bird is written
  // in column 2 but also raises the box in column 3.
  Build({"XwW.", "XX..", "XXXX"});
  const auto& points = ConstantsManager::PropellerAIConstants();
  const int box = At(0, 0).GetPriorityValue();
  EXPECT_EQ(At(1, 0).GetPriorityValue(), box + points.propellerPriorityMovementTarget);
  EXPECT_EQ(At(3, 0).GetPriorityValue(), box + points.propellerPriorityLargeMovementTarget);
  EXPECT_EQ(At(1, 2).GetPriorityValue(), 0);  // the bird itself cannot be hit

  At(0, 1).AddShieldToBoardCell(ShieldType::Cloud, {}, false);
  // A covered cell is worth what its shield is worth, not what the box below would give.
  EXPECT_EQ(At(0, 1).GetPriorityValue(), At(0, 1).Shields[0]->GetPropellerPriorityPoint(0, 1));

  RemoteConfigs::AboveObstacleHasHigherPriority = true;
  // The cell is told to work out its value again after the setting has changed. The box in row 2
  // is then worth two points more than the one in row 0 was with the setting off.
  At(0, 2).PriorityCalculationNeeded();
  EXPECT_EQ(At(0, 2).GetPriorityValue(), box + 2);
}

TEST_F(BoardCellTest, OnlyMatchingUncoveredPiecesCanBeLinked) {
  // CanBegin asks whether the piece at (0, 0) may join a link at all, and CanGoOn whether the link
  // may run from there to Next. Two coins may be joined, while two vases or two birds may not even
  // begin.
  const struct {
    const char* Name;
    std::vector<std::string> Rows;
    Vec2Int Next;
    bool AreSpecialsLinkable, CanBegin, CanGoOn;
  } cases[] = {
      {"one colour, across a corner", {".R", "R."}, {1, 1}, false, true, true},
      {"two colours", {"RG"}, {1, 0}, false, true, false},
      {"over a gap", {"R.R"}, {2, 0}, false, true, false},
      {"coins", {"cc"}, {1, 0}, false, true, true},
      {"vases", {"VV"}, {1, 0}, false, false, false},
      {"birds", {"ww"}, {1, 0}, false, false, false},
      {"special pieces", {"bv"}, {1, 0}, false, false, false},
      {"special pieces, where that is allowed", {"bv"}, {1, 0}, true, true, true},
      {"a special piece and a colour", {"bR"}, {1, 0}, true, true, false},
  };
  for (const auto& c : cases) {
    RemoteConfigs::AreSpecialPiecesLinkable = c.AreSpecialsLinkable;
    Build(c.Rows);
    EXPECT_EQ(At(0, 0).CanBeAddedToLink(), c.CanBegin) << c.Name;
    EXPECT_EQ(At(0, 0).IsLinkable(At(c.Next.x, c.Next.y)), c.CanGoOn) << c.Name;
  }

  Build({"RRR"});
  // A bubble leaves its piece linkable. A cloud blocks it, and so does a reservation, even one
  // made with the id -1.
  At(0, 0).AddShieldToBoardCell(ShieldType::Bubble, {}, false);
  At(1, 0).AddShieldToBoardCell(ShieldType::Cloud, {}, false);
  At(2, 0).OccupyBoardCell(-1);
  EXPECT_TRUE(At(0, 0).CanBeAddedToLink());
  EXPECT_FALSE(At(1, 0).CanBeAddedToLink());
  EXPECT_FALSE(At(2, 0).CanBeAddedToLink());
}

TEST_F(BoardCellTest, ASurvivingItemWakesWhenTheLastReservationIsFreed) {
  Build({"R"});
  At(0, 0).OccupyBoardCell(1);
  At(0, 0).OccupyBoardCell(2);
  PieceAt(0, 0).UpdatePieceState(PieceState::Exploding);
  // Two reservations are left, the piece's own and that of turn 2, so the piece must keep its
  // state until turn 2 is freed as well.
  At(0, 0).FreeBoardCellForTurn(1);
  EXPECT_EQ(PieceAt(0, 0).PieceState, PieceState::Exploding);
  At(0, 0).FreeBoardCellForTurn(2);
  EXPECT_TRUE(At(0, 0).IsStabilized());
}

TEST_F(BoardCellTest, APieceThatReachesBeyondTheBoardIsLeftOut) {
  // The large bird stands in the right column and would need a third one. It is dropped with an
  // error, and the rest of the board is built without it.
  Build({"..", ".W", ".."});
  EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("reaches beyond the board")));
  EXPECT_THAT(Rows(), testing::Each(".."));
}

TEST_F(BoardCellTest, TheEndOfALargeBoxMayLeadStraightToAShuffle) {
  auto level = MakeLevel({"..RG", "X.BY"});
  // The first meta belongs to the lower left cell, the X. The large box spreads from there over
  // the dots, so the hit on (1, 1) reaches it, and with one health it is destroyed.
  level->boardCellMetas[0]->obstacleId = static_cast<int>(ObstacleType::LargeBox);
  level->boardCellMetas[0]->health = 1;
  Build(level);
  // The callback shifts the board while the box is being removed. The four pieces left all differ
  // in colour, so no link is possible and the board has to shuffle.
  At(1, 1).Hit(DamageType::SuperPowerTileBreaker, -1, 1, Action<bool>(&Board(), [] { Board().Shift(); }));
  EXPECT_TRUE(World->RunUntil([] { return Board().BoardState == BoardState::Shuffle; }, 1));
  EXPECT_THAT(TakeErrors(), testing::IsEmpty());
}

}  // namespace
