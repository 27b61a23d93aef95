/*
 * Builds boards from letters, the top row first, and checks the link search behind the hints from
 * its parts up to the finished list. The early tests fix which lengths make a special piece, which
 * links are reported and in what order. A later one compares the quick search with a plain
 * exhaustive one on random boards. The last test lets HintItems rank pairs and links and then
 * changes the remote settings it reads.
 */
#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardScans.h"
#include "board/grid/BoardSearches.h"
#include "board/hints/HintItems.h"
#include "board/hints/HintManager.h"
#include "board/hints/HintSystemRemoteSettings.h"
#include "board/hints/HintUtils.h"
#include "engine/base/Random.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/utils/Lists.h"
#include "support/BoardTest.h"

using namespace Game::HintSystem;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;
using testing::UnorderedElementsAreArray;

namespace {

class HintSearchTest : public BoardTest {
 protected:
  static BoardCells Basics() { return BoardUtils::GetAllBasicPieceBoardCellsWithoutAnyHidingShield(); }
  static std::vector<SpecialTypedLink> Longest(BoardCells candidates, const BoardCells* controlGroup = nullptr) {
    return HintUtils::FindUniqueLongestLinkablesList(candidates, true, controlGroup);
  }
  static std::vector<BoardCells> Hints(int maxLength, int minLength, BoardCells candidates, bool countsCandidates) {
    return HintUtils::GetHinkLinkListBoardCellsUsingCandidateBoardCells(maxLength, minLength, candidates,
                                                                        countsCandidates);
  }

  // The hint link of a colour group, found by the exhaustive search from each of its cells.
  static BoardCells ExhaustiveHint(BoardCell& first, int maxLength, const BoardCells& candidates,
                                   bool countsCandidates) {
    // The group begins with the given cell and gathers the touching cells of its type. Starting
    // from each of them matters because a path from one cell may miss part of the group.
    BoardCells group{first}, best;
    BoardUtils::FindAllNeighboursRecursivelyWithSamePieceTypeBoardCells(first, first, {}, group);
    const auto held = [&](const BoardCells& link) {
      return HintUtils::GetOccurrenceCountInOtherList(link, &candidates);
    };
    for (const auto& cell : group) {
      std::deque<BoardCells> found;
      BoardCells blob;
      bool isStopped = false;
      HintUtils::FindLongestLinkableBoardCellList(0, maxLength, *cell, {}, found, blob, false, isStopped, nullptr);
      // The search keeps its best link at the front. Fewer than three cells are no link.
      const BoardCells& link = found.front();
      if (link.size() < 3) continue;
      // Such a link cannot be beaten: it is as long as allowed or spans the group, and it holds
      // all candidates of the group. With a limit of 4, a group of six with two candidates is done
      // at the first link of four that holds both.
      if ((std::ssize(link) >= maxLength || link.size() == group.size()) && held(link) == held(group)) return link;
      // The condition before the question mark is the whole "and": candidates decide only if they
      // count and differ, otherwise length does. Both comparisons are strict, so the first of
      // equal links stays.
      if (countsCandidates && held(link) != held(best) ? held(link) > held(best) : link.size() > best.size())
        best = link;
    }
    return best;
  }
};

TEST_F(HintSearchTest, TheLengthDecidesTheSpecialPieceUnlessThatIsSwitchedOff) {
  const auto types = [] {
    std::vector<int> ids;
    // The lengths lie at the edges of the steps: 4 makes nothing, 5 to 7 make 1008, 8 to 10 make
    // 1009 and 11 makes 1013.
    for (const int length : {4, 5, 7, 8, 10, 11})
      ids.push_back(static_cast<int>(HintUtils::GetSpecialPieceTypeForLength(length)));
    return ids;
  };
  EXPECT_THAT(types(), ElementsAre(0, 1008, 1008, 1009, 1009, 1013));
  // A minimum of -1 switches a kind off. Length 11 then falls back to 1009, while 5 and 7 make
  // nothing.
  RemoteConfigs::BlasterMinRequirement = RemoteConfigs::RocketMinRequirement = -1;
  EXPECT_THAT(types(), ElementsAre(0, 0, 0, 1009, 1009, 1009));

  // Twelve greens would be enough for a blaster but now give a bomb, and the five reds give no
  // rocket and so no entry.
  Build({"GGGGGG", "GGGGGG", "RRRRRB"});
  const auto links = Longest(Basics());
  ASSERT_THAT(links, SizeIs(1));
  EXPECT_EQ(links[0].SpecialPieceType, PieceType::Bomb);
  EXPECT_THAT(links[0].Cells, SizeIs(12));
}

TEST_F(HintSearchTest, AGroupReportsItsLinksOfTheBestSpecialPieceInSearchOrder) {
  Build({"GGGGGG", "RRRRBY"});
  EXPECT_THAT(Longest({At(0, 1)}), SizeIs(1)) << "the search from an end covers the group";
  EXPECT_THAT(Longest({At(0, 0)}), IsEmpty()) << "four pieces make nothing";
  // A hint needs only three pieces, so the four reds that make no special piece are found here.
  EXPECT_THAT(Hints(13, 3, {At(0, 0)}, false), ElementsAre(SizeIs(4)));

  // From the second cell the path to the right takes five pieces and cannot come back for the
  // sixth. The link of six has to start at an end. Both make a rocket, so both are kept in the
  // order found, not by length.
  const auto links = Longest({At(1, 1)});
  ASSERT_THAT(links, SizeIs(2));
  EXPECT_THAT(Places(links[0].Cells),
              ElementsAre(Vec2Int(1, 1), Vec2Int(2, 1), Vec2Int(3, 1), Vec2Int(4, 1), Vec2Int(5, 1)));
  EXPECT_THAT(links[1].Cells, SizeIs(6));
  EXPECT_EQ(links[1].SpecialPieceType, PieceType::RocketHorizontal);
}

TEST_F(HintSearchTest, OfTwoEqualLinksTheOneFoundLastComesFirst) {
  Build({"GGGGG"});
  std::deque<BoardCells> best;
  BoardCells blob;
  bool isStopped = false;
  // From the middle of five, a path reaches three cells either to the left or to the right, which
  // gives the tie.
  HintUtils::FindLongestLinkableBoardCellList(0, 11, At(2, 0), {}, best, blob, true, isStopped, nullptr);
  ASSERT_THAT(best, SizeIs(2));
  EXPECT_EQ(best[0].back()->Location().x, 4);
  EXPECT_EQ(best[1].back()->Location().x, 0);

  // The first argument is a count that grows during the search; started at 998, it leads to one
  // error that ends in 999.
  HintUtils::FindLongestLinkableBoardCellList(998, 11, At(0, 0), {}, best, blob, true, isStopped, nullptr);
  EXPECT_THAT(TakeErrors(), ElementsAre(testing::EndsWith(": 999")));
}

TEST_F(HintSearchTest, AColourBlasterLinkIsReportedAsItsWholeBlob) {
  Build(std::vector<std::string>(11, "GGGGGGGG"));
  const auto links = Longest(Basics());
  ASSERT_THAT(links, SizeIs(1));
  EXPECT_THAT(links[0].Cells, SizeIs(88));
  EXPECT_EQ(links[0].SpecialPieceType, PieceType::ColorBlasterRed);
  // The hint search obeys its maximum of 13 on the same board, where the other search reports all
  // 88 cells.
  EXPECT_THAT(Hints(13, 3, Basics(), false), ElementsAre(SizeIs(13)));
}

TEST_F(HintSearchTest, ALinkStaysInsideTheControlGroup) {
  Build({"GGGGGGG", "RBRBRBR"});
  const BoardCells rightFive{At(2, 1), At(3, 1), At(4, 1), At(5, 1), At(6, 1)};
  // With true the link stays within the five cells given; with false it may run on through all
  // seven greens.
  EXPECT_EQ(HintManager::GetLongestLinkCountForGivenBoardCells(rightFive, true), 5);
  EXPECT_EQ(HintManager::GetLongestLinkCountForGivenBoardCells(rightFive, false), 7);
  EXPECT_THAT(HintManager::GetLongestLink(true), SizeIs(7));

  Build({"GGGGG", "GGGGG"});  // pieces of the same colour touch the whole group
  const BoardCells upperRow{At(0, 1), At(1, 1), At(2, 1), At(3, 1), At(4, 1)};
  // The upper row is passed twice, as the cells to start from and as the limit; the limit keeps
  // the five greens below out of the link.
  const auto links = Longest(upperRow, &upperRow);
  ASSERT_THAT(links, testing::Not(IsEmpty()));
  EXPECT_THAT(links[0].Cells, UnorderedElementsAreArray(upperRow));
}

TEST_F(HintSearchTest, TheShortcutsFindTheSameHintsAsTheExhaustiveSearch) {
  // The fixed seed repeats the same boards in each run, so a failure can be reproduced from the
  // traced rows.
  Engine::RandomSource random(3);
  for (int board = 0; board < 24; ++board) {
    std::vector<std::string> rows(6, std::string(6, ' '));
    // The bound changes with board % 3: fewer letters give larger groups, more letters give
    // smaller ones.
    for (std::string& row : rows)
      for (char& letter : row) letter = "GRBY"[random.Range(0, 2 + board % 3)];
    SCOPED_TRACE(testing::PrintToString(rows));
    Build(rows);
    const bool countsCandidates = board % 2 == 0;
    BoardCells candidates = Basics();
    // Even boards keep about three cells in ten as candidates and rank links by them; odd boards
    // keep all cells.
    if (countsCandidates) std::erase_if(candidates, [&random](const auto&) { return random.Chance(0.7f); });
    for (const int maxLength : {4, 13})
      for (const BoardCells& hint : Hints(maxLength, 3, candidates, countsCandidates)) {
        BoardCells group{hint[0]};
        BoardUtils::FindAllNeighboursRecursivelyWithSamePieceTypeBoardCells(*hint[0], *hint[0], {}, group);
        // Equal links are settled by which is found first, so the exhaustive search must begin at
        // the group's first cell in candidate order. Both dereferences rely on the group holding a
        // candidate, without which it would give no hint.
        BoardCell& first = **std::find_first_of(candidates.begin(), candidates.end(), group.begin(), group.end());
        EXPECT_EQ(Places(hint), Places(ExhaustiveHint(first, maxLength, candidates, countsCandidates)));
      }
  }
}

TEST_F(HintSearchTest, SmartHintsPreferPairsThenLongLinksThenLinksBesideObstacles) {
  // The top row holds two pairs of special pieces, the middle row five greens, and the three reds
  // at the bottom lie beside an obstacle.
  Build({"vhYPbp", "YPYBYP", "GGGGGB", "PYBYBP", "RRRXPY"});
  HintItems items;
  items.UpdateHintData();
  ASSERT_THAT(items.Pairs, SizeIs(2));
  EXPECT_EQ(items.Pairs[0].first->GetPieceType(), PieceType::Bomb) << "the stronger pair comes first";
  ASSERT_GE(items.Links.size(), 2u);
  EXPECT_THAT(items.Links[0], SizeIs(5));
  EXPECT_THAT(Places(items.Links[1]), testing::Contains(Vec2Int(2, 0)));

  // The two pairs already use up a limit of 2, which leaves no room for links.
  HintSystemRemoteSettings::MaxDifferentTargetLinkCount = 2;
  items.UpdateHintData();
  EXPECT_THAT(items.Links, IsEmpty());

  // Without smart hints pairs are ignored, and a link has at most four cells although five greens
  // touch.
  HintSystemRemoteSettings::UseSmartHint = 0;
  items.UpdateHintData();
  EXPECT_THAT(items.Pairs, IsEmpty());
  EXPECT_THAT(items.Links, ElementsAre(SizeIs(4), SizeIs(testing::Le(4))));
}

}  // namespace
