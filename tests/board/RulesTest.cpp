/*
 * Checks the board's rules in BoardUtils one by one: geometry, scans, searches, what a link or a
 * pair of special pieces makes, and where boosters and rockets go. Each test builds a small board
 * from rows of letters and compares the answers with results worked out by hand, or by brute force
 * for the link search. The first row given to Build is the top one, while y counts up from the
 * bottom, so the last row is y = 0. Many expectations fix the order of the results too, because
 * callers that take the first match depend on it.
 */
#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardLooks.h"
#include "board/grid/BoardScans.h"
#include "board/grid/BoardSearches.h"
#include "board/grid/LinkRules.h"
#include "board/level/Level.h"
#include "board/specials/BoardCellExplosionMeta.h"
#include "board/specials/propeller/PropellerAnimationType.h"
#include "engine/base/Random.h"
#include "foundation/config/RemoteConfigs.h"
#include "support/BoardTest.h"

using namespace Game::Common;
using Game::SpecialPiece::SpecialComboPieceType;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using V = Vec2Int;

class RulesTest : public BoardTest {
 protected:
  // A link of the given length, starting in the lower left corner.
  static BoardUtils::Pieces Link(int length) {
    BoardUtils::Pieces pieces;
    // Fills rows of six from the left, so index 7 is (1, 1). The board must be six wide once the
    // link is longer than its width. The step from (5, 0) to (0, 1) joins no neighbours, so this
    // suits rules that look at length and pieces, not at the path.
    for (int i = 0; i < length; ++i) pieces.emplace_back(PieceAt(i % 6, i / 6));
    return pieces;
  }
};

TEST_F(RulesTest, WorldPositionsMapToCells) {
  Build({"GYB", "RGY"});
  const auto cellAt = [](float x, float y, LinkCheckCoverageMode mode = LinkCheckCoverageMode::Normal) {
    return BoardUtils::WorldPositionToBoardCellLocation({x, y}, mode);
  };
  EXPECT_EQ(cellAt(0, 0), Vec2Int(0, 0));
  EXPECT_EQ(cellAt(0.511f, -0.511f), Vec2Int(0, 0));
  EXPECT_EQ(cellAt(0.512f, 0.512f), Vec2Int(1, 1));  // the border belongs to the cell on its right
  // The result has to be rounded down: cutting off the fraction would turn a point just left of
  // the board into column 0.
  EXPECT_EQ(cellAt(-0.6f, 0), Vec2Int(-1, 0));
  // Unlinking uses a smaller area around the middle of a cell, so 0.2 to the side already misses
  // and gives (-1, -1). The first piece of a link keeps a larger area, and the same point still
  // hits it.
  EXPECT_EQ(cellAt(0.2f, 0, LinkCheckCoverageMode::ForUnLinking), Vec2Int(-1, -1));
  EXPECT_EQ(cellAt(0.2f, 0, LinkCheckCoverageMode::ForUnLinkingFirstPiece), Vec2Int(0, 0));
  EXPECT_FALSE(BoardUtils::TryGetBoardCellFromWorldPosition({0.2f, 0}, true, LinkCheckCoverageMode::ForUnLinking));
  // Going to world space and back gives the same cell, even for y = 5 on a board of two rows: the
  // conversion does not depend on the board's height.
  for (int x = 0; x < 3; ++x) {
    const Vec3 middle = BoardUtils::GetWorldPositionFromLocation({x, 5});
    EXPECT_EQ(BoardUtils::WorldPositionToBoardCellLocation(middle), Vec2Int(x, 5));
  }
  EXPECT_FALSE(BoardUtils::TryGetBoardCellFromLocation({0, 2}));
  // The flag lets the lookup reach the row above the two visible ones. Columns outside the board
  // are refused with it as well.
  EXPECT_TRUE(BoardUtils::TryGetBoardCellFromLocation({0, 2}, true));
  EXPECT_FALSE(BoardUtils::TryGetBoardCellFromLocation({-1, 0}, true));
  EXPECT_FALSE(BoardUtils::TryGetBoardCellFromLocation({3, 0}, true));
}

TEST_F(RulesTest, NeighboursComeInAFixedOrder) {
  Build({"GYB", "RGY", "BRG"});
  // Left, right, up and down come first, then the diagonals: left with up and down, right with up
  // and down. At a corner the missing ones drop out and the rest keep this order.
  EXPECT_THAT(Places(BoardUtils::GetNeighbours(At(1, 1))),
              ElementsAre(V(0, 1), V(2, 1), V(1, 2), V(1, 0), V(0, 2), V(0, 0), V(2, 2), V(2, 0)));
  EXPECT_THAT(Places(BoardUtils::GetNeighbours(At(0, 0))), ElementsAre(V(1, 0), V(0, 1), V(1, 1)));
  // Lists what an item of this size covers besides its own cell, column by column from the left,
  // so a 1 x 1 item gives nothing.
  EXPECT_THAT(Places(BoardUtils::GetOtherBoarCellsForGivenSize(At(0, 0), {2, 2})),
              ElementsAre(V(0, 1), V(1, 0), V(1, 1)));
  EXPECT_THAT(BoardUtils::GetOtherBoarCellsForGivenSize(At(0, 0), {1, 1}), IsEmpty());
  EXPECT_THAT(Places(BoardUtils::GetNeighborsForBigCell(At(0, 0), {2, 2}, false)),
              ElementsAre(V(0, 2), V(1, 2), V(2, 0), V(2, 1), V(2, 2)));
  // Equal places have no direction, and up is the answer for them. Otherwise each axis is cut to
  // one step: (0, 3) to (2, 1) differs by (2, -2) and gives (1, -1).
  EXPECT_EQ(BoardUtils::GetRelativeDirection({1, 1}, {1, 1}), Vec2Int(0, 1));
  EXPECT_EQ(BoardUtils::GetRelativeDirection({0, 3}, {2, 1}), Vec2Int(1, -1));
  EXPECT_EQ(BoardUtils::GetXRotation(PieceAt(1, 1), PieceAt(0, 0)), -45);
  EXPECT_EQ(BoardUtils::GetXRotation(PieceAt(0, 1), PieceAt(1, 1)), -180);
}

TEST_F(RulesTest, ScansWalkFromTheTopLeftAndLeaveHolesOut) {
  Build({"#GY", "RGB", "R#B"});
  EXPECT_THAT(Places(BoardUtils::AllBoardCells),
              ElementsAre(V(1, 2), V(2, 2), V(0, 1), V(1, 1), V(2, 1), V(0, 0), V(2, 0)));
  // The top cell of column 0 is a hole, so the highest real cell is in row 1, not 2.
  EXPECT_EQ(BoardUtils::GetTopCellYLocationOnColumn(0), 1);
  EXPECT_EQ(BoardUtils::GetMostOccurringPieceType({}), PieceType::Green);  // the first one found wins a tie
  // The argument lists types to leave out. Green, red and blue occur twice each; without green,
  // red wins because the scan meets it at (0, 1) before blue at (2, 1).
  EXPECT_EQ(BoardUtils::GetMostOccurringPieceType({PieceType::Green}), PieceType::Red);
  EXPECT_EQ(BoardUtils::GetItemCountByItemId(static_cast<int>(PieceType::Blue)), 2);
  EXPECT_TRUE(BoardUtils::IsMousePositionOnBoardWithOffset({-1, -1}, true));
  EXPECT_FALSE(BoardUtils::IsMousePositionOnBoardWithOffset({-1.1f, 0}, true));
}

TEST_F(RulesTest, AnExplosionReachesFartherCellsLater) {
  Build({"GYB", "RGY", "BRG"});
  std::vector<std::pair<Vec2Int, int>> hits;
  for (const auto& hit : BoardUtils::GetBombBoardCellExplosionMetas({0, 0}, 2))
    hits.emplace_back(hit.BoardCell->Location(), hit.ExplosionIndex);
  using Hit = std::pair<Vec2Int, int>;
  // The index is the distance in rings minus one, with diagonals counting as one step: (1, 1) is
  // hit at 0 and (1, 2) at 1. The centre itself is not in the list, and cells outside the board
  // are left out.
  EXPECT_THAT(hits, ElementsAre(Hit{{0, 1}, 0}, Hit{{0, 2}, 1}, Hit{{1, 0}, 0}, Hit{{1, 1}, 0}, Hit{{1, 2}, 1},
                                Hit{{2, 0}, 1}, Hit{{2, 1}, 1}, Hit{{2, 2}, 1}));
}

TEST_F(RulesTest, LargePiecesAreFoundOnceAndFromBelow) {
  Build({"GYB.", "RG..", "..RG", "W.RG"});
  EXPECT_THAT(BoardUtils::GetBigPiecesOnBoard(), ElementsAre(ElementsAre(0, 1)));
  // The count goes by covered cells, so the single 2 x 2 bird in the lower left corner counts as
  // 4, although the search above finds it once.
  EXPECT_EQ(BoardUtils::GetItemCountByItemId(static_cast<int>(PieceType::LargeBird)), 4);
  Build({"W.", "..", "GG"});
  // The bird covers rows 1 and 2 of both columns. The cell beneath it gets 2, while a cell that
  // the bird itself covers gets 0.
  EXPECT_EQ(BoardUtils::HasColumnMovementTargetAndCellIsBelowOfIt({1, 0}), 2);
  EXPECT_EQ(BoardUtils::HasColumnMovementTargetAndCellIsBelowOfIt({1, 2}), 0);
}

TEST_F(RulesTest, TheLengthOfALinkDecidesWhatItMakes) {
  Build({"RRRRRR", "RRRRRR", "RRRRRR"});
  struct Case {
    int propeller, rocket, bomb, blaster, length;
    PieceType expected;  // a horizontal rocket stands for both
  };
  const PieceType rocket = PieceType::RocketHorizontal;
  // The highest requirement that the length reaches decides. A requirement of -1, or 0 for the
  // propeller, switches that piece off: without bombs a link of 9 still makes a rocket. With the
  // propeller at 6 and the rocket at 5, a link of 5 makes a rocket and one of 7 a propeller.
  for (const Case& c : std::vector<Case>{{0, 5, 8, 11, 4, PieceType::None},
                                         {0, 5, 8, 11, 5, rocket},
                                         {0, 5, 8, 11, 7, rocket},
                                         {0, 5, 8, 11, 8, PieceType::Bomb},
                                         {0, 5, 8, 11, 11, PieceType::RainbowBlaster},
                                         {0, 5, -1, 11, 9, rocket},
                                         {6, 5, 8, 11, 5, rocket},
                                         {6, 5, 8, 11, 7, PieceType::Propeller},
                                         {0, -1, -1, -1, 12, PieceType::None}}) {
    RemoteConfigs::PropellerSpawnLinkCount = c.propeller;
    RemoteConfigs::RocketMinRequirement = c.rocket;
    RemoteConfigs::BombMinRequirement = c.bomb;
    RemoteConfigs::BlasterMinRequirement = c.blaster;
    // Has to follow each change of the requirements, so that the link rules work with the new
    // values.
    BoardUtils::Initialize();
    PieceType made = BoardUtils::GetSpecialPieceTypeForCurrentLinkCount(Link(c.length));
    // Which way the rocket points depends on the link and is tested separately, so both directions
    // are treated as one here.
    if (made == PieceType::RocketVertical) made = rocket;
    EXPECT_EQ(made, c.expected) << c.length;
  }
  EXPECT_EQ(BoardUtils::GetMinimumSpecialPieceRequirement(), -1);
  // All requirements are still switched off by the last case and the length is only 3, so this
  // bomb cannot come from the length of the link.
  EXPECT_EQ(BoardUtils::GetSpecialPieceTypeForCurrentLinkCount(3, PieceAt(0, 0), 1009, {}), PieceType::Bomb);

  RemoteConfigs::BlasterMinRequirement = 11;
  RemoteConfigs::RainbowBlasterIsActive = false;
  BoardUtils::Initialize();
  // With rainbow blasters turned off, the same length makes a blaster in the colour of the link,
  // red here.
  EXPECT_EQ(BoardUtils::GetSpecialPieceTypeForCurrentLinkCount(Link(11)), PieceType::ColorBlasterRed);
}

TEST_F(RulesTest, TheSameLinkAlwaysMakesTheSameRocket) {
  Build({"RRRRRR", "RRRRRR"});
  int horizontal = 0, draws = 0;
  for (int length = 1; length <= 12; ++length) {
    BoardUtils::Pieces link = Link(length);
    // Taken before the link is reversed, since back() is another piece afterwards.
    const Vec2Int end = link.back()->Location;
    const PieceType first = BoardUtils::GetBestRocketType(end, &link);
    std::reverse(link.begin(), link.end());
    Engine::Random().Seed(static_cast<std::uint64_t>(length));
    // Neither the order of the pieces nor the state of the random generator may change the
    // direction. Otherwise a rocket shown while linking could differ from the one that is made.
    EXPECT_EQ(BoardUtils::GetBestRocketType(end, &link), first);
    horizontal += first == PieceType::RocketHorizontal;
    ++draws;
  }
  // Both directions have to occur among the 12 lengths, otherwise a function that gives one fixed
  // answer would pass the loop above.
  EXPECT_GT(horizontal, 0);
  EXPECT_LT(horizontal, draws);
}

TEST_F(RulesTest, TwoSpecialPiecesMakeACombo) {
  using enum SpecialComboPieceType;
  struct Case {
    PieceType first, second;
    SpecialComboPieceType combo;
  };
  // Pairs without a rule of their own end up as BombWithBomb, as the last two rows show. A blaster
  // in first place with a plain piece does have a rule, but a bird followed by a blaster does not.
  for (const auto& [first, second, combo] :
       std::vector<Case>{{PieceType::Bomb, PieceType::Propeller, PropellerWithBomb},
                         {PieceType::RocketVertical, PieceType::Propeller, PropellerWithVerticalRocket},
                         {PieceType::Propeller, PieceType::RainbowBlaster, PropellerWithColorBlaster},
                         {PieceType::RocketVertical, PieceType::RocketHorizontal, RocketWithRocket},
                         {PieceType::Bomb, PieceType::RocketHorizontal, RocketWithBomb},
                         {PieceType::ColorBlasterRed, PieceType::RocketVertical, RocketWithColorBlaster},
                         {PieceType::ColorBlasterRed, PieceType::Bomb, BombWithColorBlaster},
                         {PieceType::ColorBlasterRed, PieceType::ColorBlasterCoin, ColorBlasterWithColorBlaster},
                         {PieceType::ColorBlasterRed, PieceType::Yellow, RainbowBlasterWithNonSpecialPiece},
                         {PieceType::Propeller, PieceType::Green, BombWithBomb},
                         {PieceType::Bird, PieceType::ColorBlasterRed, BombWithBomb}})
    EXPECT_EQ(BoardUtils::GetSpecialPieceTypeFromTwoPieceType(first, second), combo)
        << static_cast<int>(first) << " " << static_cast<int>(second);

  // A combo without an animation of its own logs an error and still gets a usable value,
  // SinglePropeller.
  EXPECT_EQ(BoardUtils::GetPropellerAnimationTypeFromSpecialComboType(PropellerWithColorBlaster),
            PropellerAnimationType::SinglePropeller);
  EXPECT_THAT(TakeErrors(),
              ElementsAre("Unmapped SpecialComboPieceType in GetPropellerAnimationTypeFromSpecialComboType "
                          "with value : PropellerWithColorBlaster"));
}

TEST_F(RulesTest, TouchingSpecialPiecesAreCollectedDepthFirst) {
  Build({"vbG", "Gph", "GGv"});
  // The list starts with the piece itself, which keeps the search from adding it again when a
  // neighbour looks back at it.
  std::vector<Ref<Piece>> found{PieceAt(1, 1)};
  BoardUtils::FindAllNeighbourSpecialPiecesAndAddToResult(PieceAt(1, 1), true, false, found);
  // The rocket at (2, 1) is followed down to (2, 0) before the bomb at (1, 2) gets its turn, which
  // then leads to (0, 2). A search by distance would put (2, 0) after (1, 2).
  EXPECT_THAT(Places(found), ElementsAre(V(1, 1), V(2, 1), V(2, 0), V(1, 2), V(0, 2)));
}

TEST_F(RulesTest, ALinkOfAGivenLengthIsFoundWheneverThereIsOne) {
  Build({"GGGG", "YYYY"});
  EXPECT_THAT(Places(BoardUtils::TryGetFirstAvailableLinkWithStartingBoardCell(At(3, 1), 4)),
              ElementsAre(V(3, 1), V(2, 1), V(1, 1), V(0, 1)));
  // A length that cannot be reached gives an empty result, not the longest link there is.
  EXPECT_THAT(BoardUtils::TryGetFirstAvailableLinkWithStartingBoardCell(At(3, 1), 5), IsEmpty());
  EXPECT_THAT(Places(BoardUtils::TryGetFirstAvailableLinkWithStartingBoardCell(At(3, 1), 1)), ElementsAre(V(3, 1)));

  // On small random boards, the search finds every link that a brute-force search finds.
  const std::function<int(std::vector<Vec2Int>&)> longest = [&](std::vector<Vec2Int>& path) {
    // Tries each way to extend the path and takes the last cell off again afterwards, so the path
    // is unchanged when the call returns. It must hold at least the starting cell, whose colour
    // decides which neighbours count.
    int best = static_cast<int>(path.size());
    for (const auto& next : BoardUtils::GetNeighbours(At(path.back().x, path.back().y))) {
      if (next->Piece()->GetPieceType() != PieceAt(path[0].x, path[0].y).GetPieceType()) continue;
      if (std::find(path.begin(), path.end(), next->Location()) != path.end()) continue;
      path.push_back(next->Location());
      best = std::max(best, longest(path));
      path.pop_back();
    }
    return best;
  };
  for (int seed = 0; seed < 40; ++seed) {
    Engine::Random().Seed(static_cast<std::uint64_t>(seed));
    std::vector<std::string> rows(4, "GGGG");
    for (std::string& row : rows)
      for (char& letter : row) letter = Engine::Random().Chance(0.4f) ? 'Y' : 'G';
    Build(rows);
    std::vector<Vec2Int> path{{1, 1}};
    const int length = longest(path);
    // The brute force gives the exact maximum, so a link of this length must be found, and one
    // that is longer by one must not.
    const BoardCells link = BoardUtils::TryGetFirstAvailableLinkWithStartingBoardCell(At(1, 1), length);
    ASSERT_EQ(link.size(), static_cast<std::size_t>(length)) << seed;
    for (std::size_t i = 1; i < link.size(); ++i) {
      // The right size alone proves little: consecutive cells also have to touch, and no cell may
      // be used twice.
      EXPECT_TRUE(BoardUtils::AreBoardCellsNeighbour8D(*link[i - 1], *link[i]));
      EXPECT_EQ(std::count(link.begin(), link.end(), link[i]), 1);
    }
    EXPECT_THAT(BoardUtils::TryGetFirstAvailableLinkWithStartingBoardCell(At(1, 1), length + 1), IsEmpty()) << seed;
  }
}

TEST_F(RulesTest, APropellerLeavesTheLongestLinkAlone) {
  Build({"RRRR", "RRRR", "GGGG"});
  BoardCells link;
  // Collects the 8 red cells in the upper two rows, which form the longest link and leave only the
  // green row for the propeller.
  for (const auto& cell : BoardUtils::AllBoardCells)
    if (cell->Location().y > 0) link.push_back(cell);
  // Repeated because the choice may be random; one good draw would not show that the link is
  // spared.
  for (int i = 0; i < 20; ++i) {
    std::vector<Vec2Int> ignored;
    const BoardCell* cell = BoardUtils::GetBoardCellForPropellerGeneration(link, ignored);
    EXPECT_EQ(cell->Location().y, 0);
    EXPECT_EQ(link.size(), 8u);
  }
  Build({"RRRR", "RRRR"});  // there is no other piece
  link = BoardUtils::AllBoardCells;
  std::vector<Vec2Int> ignored;
  // When the link covers the whole board, a cell of it is used rather than none.
  EXPECT_TRUE(BoardUtils::GetBoardCellForPropellerGeneration(link, ignored));
}

TEST_F(RulesTest, BoostersGoToThePlacesThatTheLevelGivesThem) {
  Build({"GYB", "RGY"});
  std::vector<PieceType> types{PieceType::Bomb, PieceType::RocketHorizontal};
  BoardCells cells{At(0, 0), At(1, 0), At(2, 1)};
  BoardUtils::UpdatePossibleBoardCellsForForcedWinStreakAndBoosters(
      types, cells, {{PieceType::RocketVertical, {0, 1}}, {PieceType::RocketVertical, {2, 1}}});
  // Types and cells belong together by index. (0, 1) is not among the possible cells, so the first
  // wish is dropped. (2, 1) is, so the horizontal rocket becomes a vertical one and (2, 1) changes
  // places with (1, 0) to stand at the same index.
  EXPECT_THAT(types, ElementsAre(PieceType::Bomb, PieceType::RocketVertical));
  EXPECT_THAT(Places(cells), ElementsAre(V(0, 0), V(2, 1), V(1, 0)));
}

TEST_F(RulesTest, ABlastersParticleArrivesInTime) {
  Build({"GG"});
  int arrived = 0;
  const auto count = [&arrived] { ++arrived; };
  BoardUtils::FireColorBlasterParticleToTarget(PieceType::ColorBlasterRed, {}, {}, Action<>(&Board(), count));
  World->Run(0.2);
  EXPECT_EQ(arrived, 0);
  World->Run(2);
  EXPECT_EQ(arrived, 1);
}

// One box is just not enough to decide; then the rocket takes the longer way.
TEST_F(RulesTest, ARocketPicksTheMoreValuableDirection) {
  // The rocket starts at (0, 0). One box above it on a 4 x 3 board still gives the longer row,
  // while two boxes give the column. Two against two goes back to the longer way. On the 3 x 4
  // boards the column is the longer way, and it takes two boxes in the row to outweigh one in the
  // column.
  const struct {
    std::vector<std::string> Rows;
    PieceType Rocket;
  } cases[] = {
      {{"....", "X...", "...."}, PieceType::RocketHorizontal},
      {{"X...", "X...", "...."}, PieceType::RocketVertical},
      {{"X...", "X...", ".XX."}, PieceType::RocketHorizontal},
      {{"...", "...", "...", ".X."}, PieceType::RocketVertical},
      {{"...", "...", "X..", ".XX"}, PieceType::RocketHorizontal},
  };
  for (const auto& c : cases) {
    Build(c.Rows);
    EXPECT_EQ(BoardUtils::GetBestRocketType({0, 0}), c.Rocket) << testing::PrintToString(c.Rows);
  }
}

TEST_F(RulesTest, ABoosterBlastsTheColourThatFallsMost) {
  Level& level = Build({"c"});
  level.defaultPieceWeights = {{1035, 9}, {1001, 2}, {1004, 5}, {1003, 5}};
  // While rainbow blasters are active, the weights play no part.
  EXPECT_EQ(BoardUtils::GetColorBlasterTypeWithMaxPieceWeight(), PieceType::RainbowBlaster);
  RemoteConfigs::RainbowBlasterIsActive = false;
  Board().PlacedBoosterColorBlasterTypes = {PieceType::ColorBlasterRed};
  EXPECT_EQ(BoardUtils::GetColorBlasterTypeWithMaxPieceWeight(), PieceType::ColorBlasterRed);
  // Red has already been placed as a booster. The plain call picks it all the same, but with true
  // it is passed over and blue comes next.
  EXPECT_EQ(BoardUtils::GetColorBlasterTypeWithMaxPieceWeight(true), PieceType::ColorBlasterBlue);
  level.defaultPieceWeights.clear();
  // Without weights there is nothing to compare and a fixed type is used, which depends on the
  // difficulty of the level.
  EXPECT_EQ(BoardUtils::GetColorBlasterTypeWithMaxPieceWeight(), PieceType::ColorBlasterYellow);
  level.difficulty = LevelDifficulty::B;
  EXPECT_EQ(BoardUtils::GetColorBlasterTypeWithMaxPieceWeight(), PieceType::ColorBlasterCoin);
}

TEST_F(RulesTest, AGroupEndsAtCoveredPieces) {
  Build({"RGR", "RRG", "GRR"});
  At(2, 2).AddShieldToBoardCell(ShieldType::Cloud, {}, false);
  BoardCells group;
  BoardUtils::FindAllNeighboursRecursivelyWithSamePieceTypeBoardCells(At(1, 1), At(1, 1), {}, group);
  // The red piece at (2, 2) touches the start diagonally but lies under a cloud, so it is not part
  // of the group. The starting cell is not in the result either.
  EXPECT_THAT(Places(group), ElementsAre(V(0, 1), V(0, 2), V(1, 0), V(2, 0)));
  EXPECT_THAT(Places(At(1, 0).NeighbourMergeablePiecesBoardCells), ElementsAre(V(2, 0), V(1, 1), V(0, 1)));
}

TEST_F(RulesTest, BubblesCanBePlacedOnSmallItemsAndEmptyCells) {
  Build({"G#..", ".GW.", "XRGG"});
  At(1, 0).AddShieldToBoardCell(ShieldType::Bubble, {}, false);
  At(2, 0).SetIsBoardCellHavingBubbleSpawned(true);
  Board().Shift();  // a piece is falling into the empty cell
  // Of the eight neighbours of (1, 1), the hole at (1, 2) and the large bird at (2, 1) and (2, 2)
  // are no places for a bubble. (1, 0) has one already, and (2, 0) is marked as getting one. The
  // empty cell, the piece and the box on the left remain.
  EXPECT_THAT(Places(BoardUtils::GetNeighbourBoardCellsForBubbleSpawner({1, 1})),
              ElementsAre(V(0, 1), V(0, 2), V(0, 0)));
}

TEST_F(RulesTest, RemainingItemsAreCountedAsGold) {
  Build({"cGc", "hcb", "Gcc"});
  // The rocket counts 1 and the bomb 3; the other letters add nothing.
  EXPECT_EQ(BoardUtils::GetRemainingSpecialsGoldAmount(), 1 + 3);
  // Moves and pieces both limit the sum: one move pays for only one of two bombs, and five moves
  // with two pieces pay for just those two.
  EXPECT_EQ(BoardUtils::GetRemainingMovesGoldAmount(1, {PieceType::Bomb, PieceType::Bomb}), 3);
  EXPECT_EQ(BoardUtils::GetRemainingMovesGoldAmount(5, {PieceType::Bomb, PieceType::RocketVertical}), 3 + 1);
  Build({"cc", "hv", "cc"});
  EXPECT_EQ(BoardUtils::SimulateExtraGoldForBonusLevelSkip(), 2);
}

}  // namespace
